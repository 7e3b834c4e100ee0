// The alerts of now, and the report that a model writes once a day. Nobody waits for the model: the card
// hears when it is done.

import { utcDateIso } from '#base/common/local-date.ts';
import { recordOf } from '#base/common/records.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { LlmError, llmFailureMessage } from '#features/models/page/client.ts';
import { completeAsked } from '#features/models/page/complete.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { type BusinessAlert, evaluateBusinessAlerts } from '../../../common/business/alerts.ts';
import {
  type BusinessReport,
  businessReportPrompt,
  isBusinessReport,
  parseBusinessReport,
  RECENT_DAYS,
  type ReportBounds,
  type ReportFacts,
} from '../../../common/business/report.ts';
import type { HubOptions } from '../../options.ts';
import { sourceTitleOfPath } from '../kit/formats.ts';
import { readSeries } from './figures.ts';
import { readPriorities } from './priorities-file.ts';

export interface BusinessSignals {
  hasFigures: boolean;
  alerts: BusinessAlert[];
  report: BusinessReport | null;
  isGenerating: boolean;
}

/** Two months, since some figures are totals of the month so far. */
const DAYS = 62;
const RECENT_NOTES = 300;
const NOTES_TOLD = 15;

let running: { day: string } | undefined;
let alertedOn = '';

/** `day` is the user's own; `anew` asks for another report in place of today's. */
export async function loadSignals(
  { nodes }: HubOptions,
  day: string,
  anew = false,
): Promise<BusinessSignals> {
  const series = await readSeries(DAYS).catch(() => null);
  if (!series) return { hasFigures: false, alerts: [], report: null, isGenerating: false };
  const sections = (await readPriorities())?.sections ?? [];
  const since = Date.parse(`${day}T23:59:59Z`) / 1000 - RECENT_DAYS * 86_400;
  const notePaths = nodes
    .filter(({ id, mtime = 0 }) => mtime >= since && isMd(id) && !isStarterOrTemplatePath(id))
    .sort((a, b) => b.mtime! - a.mtime!)
    .slice(0, RECENT_NOTES)
    .map(({ id }) => id);
  const today = utcDateIso(); // as figures are dated: in America those of this evening are of tomorrow
  const alerts = evaluateBusinessAlerts({
    series,
    today,
    recentNotePaths: notePaths,
    monthObjectives: sections.find(({ id }) => id === 'month')?.items ?? [],
  });
  if (alerts.length > 0 && (anew || alertedOn !== day)) {
    alertedOn = day;
    eventBus.emit('intelligence:alert', { alerts });
  }
  const hasFigures = series.some(({ points }) => points.length > 0);
  const state = { hasFigures, alerts };
  if (anew) running = undefined;
  if (running?.day === day) return { ...state, report: null, isGenerating: true };
  const kept = recordOf(readStoredJson<unknown>('INTELLIGENCE_DAILY', null));
  const report = kept.day === day && isBusinessReport(kept.report) ? kept.report : null;
  const isDone = kept.day === day && !anew;
  if (isDone || !hasFigures || !getOrvane()?.llm?.complete) {
    return { ...state, report, isGenerating: false };
  }
  const facts: ReportFacts = {
    series,
    alerts,
    sections,
    today,
    language: readProfilePreferences().outputLanguage,
    recentNotes: notePaths.slice(0, NOTES_TOLD).map((path) => {
      return { path, title: sourceTitleOfPath(path) };
    }),
  };
  const bounds: ReportBounds = {
    metricIds: series.flatMap(({ metricId, points }) => (points.length > 0 ? [metricId] : [])),
    notePaths,
    alertRules: alerts.map(({ rule }) => rule),
  };
  void generate(day, facts, bounds, report, anew);
  return { ...state, report: null, isGenerating: true };
}

/** Where no new report comes of it, the `former` one of today stays. */
async function generate(
  day: string,
  facts: ReportFacts,
  bounds: ReportBounds,
  former: BusinessReport | null,
  anew: boolean,
): Promise<void> {
  const run = (running = { day });
  writeStoredJson('INTELLIGENCE_DAILY', { day, report: former }); // asked once a day, whatever comes of it
  let report = former;
  try {
    const origin = anew ? 'user' : 'background';
    const request = {
      ...businessReportPrompt(facts),
      tier: 'synthesis',
      temperature: 0.4,
    } as const;
    const answer = await completeAsked({ ...request, origin });
    if (!answer.ok) throw new LlmError(answer);
    const parsed = parseBusinessReport(answer.text, bounds);
    if (parsed) report = { day, ...parsed };
  } catch (error) {
    console.warn('[metrics-intelligence] génération :', error);
    if (anew) {
      const message = translate('dashgrid.w.bizIntelligence.failed');
      eventBus.emit('toast:error', { message, sub: llmFailureMessage(error as Error) });
    }
  }
  if (running !== run) return; // a newer one was asked for
  running = undefined;
  writeStoredJson('INTELLIGENCE_DAILY', { day, report });
  eventBus.emit('widget:refresh', { id: 'biz-intelligence' });
}
