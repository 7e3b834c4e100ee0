// What a model is asked once a day about the user's figures, and what is taken from its answer.

import { clipText } from '#base/common/prose/cuts.ts';
import { isRecord, listOf, recordOf } from '#base/common/records.ts';
import type { Language } from '#contract/texts/languages.ts';
import { LASTING_FIGURES, type MetricId } from '#features/cockpit/common/metrics/ids.ts';
import { fenceVaultData } from '#features/models/common/fences.ts';
import { extractJsonLenient } from '#features/models/common/json-lenient.ts';
import { outputLanguageDirective } from '#features/models/common/output-language.ts';
import { type AlertFacts, type BusinessAlert, recentTotal } from './alerts.ts';

/**
 * The type lets both anchors be absent. parseBusinessReport keeps the rule by dropping an entry
 * that has neither.
 */
export interface BusinessInsight {
  text: string;
  /** One of the two at least. */
  metricId?: string;
  notePath?: string;
}

/**
 * parseBusinessReport gives everything here but `day`, which is left to its caller.
 */
export interface BusinessReport {
  day: string;
  insights: BusinessInsight[];
  opportunities: { text: string }[];
  /** Other words for alerts that fired, by rule. */
  alertTexts: Record<string, string>;
}

export interface ReportFacts extends Pick<AlertFacts, 'series' | 'today'> {
  language: Language;
  sections: readonly { id: string; items: readonly { text: string; done: boolean }[] }[];
  recentNotes: readonly { path: string; title: string }[];
  alerts: readonly BusinessAlert[];
}

/** What the answer may speak of. */
export interface ReportBounds {
  metricIds: readonly string[];
  notePaths: readonly string[];
  alertRules: readonly string[];
}

/**
 * Here it only appears in the prompt's heading. No date is checked, so `recentNotes` has to come
 * already limited to these days.
 */
export const RECENT_DAYS = 14;
const TEXT_LENGTH = 240;
/**
 * The prompt spells out the 3, and the 2 of the next constant, as plain text, so a change here has
 * to be made there too.
 */
const INSIGHTS = 3;
const OPPORTUNITIES = 2;
/**
 * Held in cents, so 123456 is written as "1234.56 EUR". A figure not named here is rounded to a
 * whole number and gets no unit.
 */
const AMOUNTS = new Set(['revenue', 'mrr', 'expenses', 'profit', 'cash', 'ai_costs']);
const NONE = '(aucun)';

/**
 * The system text holds the rules and the permitted anchors, the user text holds the data. The
 * JSON keys asked for are the ones parseBusinessReport reads, so the two have to change together.
 */
export function businessReportPrompt(facts: ReportFacts): { system: string; user: string } {
  const { series, today, sections, recentNotes, alerts, language } = facts;
  // A metric without points gets no line among the figures below, so it is not offered as an
  // anchor either.
  const ids = series.flatMap(({ metricId, points }) => (points.length > 0 ? [metricId] : []));
  const system = `Tu es l'analyste d'activité d'ORVANE. Tu croises les métriques des 30 derniers jours avec les objectifs de l'utilisateur et l'activité récente de son vault.
Réponds STRICTEMENT en JSON, sans aucun texte autour :
{"insights":[{"text":"…","metricId":"…","notePath":"…"}],"opportunities":[{"text":"…"}],"alertTexts":{"<règle>":"…"}}

RÈGLES DURES :
- 3 insights au plus, chacun ancré soit sur un metricId parmi : ${ids.join(', ') || 'aucune'}, soit sur un notePath copié exactement de la liste des notes récentes. Un insight sans ancre valide est écarté.
- 2 opportunités au plus, concrètes et fondées sur les données.
- alertTexts reformule seulement les alertes listées comme déclenchées, sous leur règle exacte. Tu ne décides jamais d'une alerte : ni ajout, ni retrait, ni minimisation. Réponds {} quand aucune n'est listée.
- Chaque texte tient en 2 phrases au plus.
- Les clés JSON restent en anglais.
${outputLanguageDirective(language)}`;

  const figures = series.flatMap(({ metricId, points }) => {
    // Takes the end of the list without comparing dates, so points have to run from old to new.
    const last = points.at(-1);
    if (!last) return [];
    const write = (value: number) =>
      AMOUNTS.has(metricId) ? `${(value / 100).toFixed(2)} EUR` : String(Math.round(value));
    const told = `${metricId}: dernier=${write(last.value)} (${last.date})`;
    // A sum over the days would count the same customer once per day, so such a metric is told by
    // its last value alone.
    if (LASTING_FIGURES[metricId as MetricId] === 'week') return told; // customers of each day are the same ones
    return `${told}, somme 30j=${write(recentTotal(series, metricId, today))}`;
  });
  // An empty section still gives a line, so NONE shows only when there are no sections at all.
  const objectives = sections.map(({ id, items }) => {
    const rows = items.map(({ text, done }) => `  - [${done ? 'x' : ' '}] ${text}`);
    return rows.length > 0 ? [`${id}:`, ...rows].join('\n') : `${id}: (vide)`;
  });
  const notes = recentNotes.map(({ path, title }) => `- ${path} (${title})`);
  // JSON.stringify escapes line breaks inside the data.
  const fired = alerts.map(({ rule, data }) => `- rule=${rule} data=${JSON.stringify(data)}`);
  // For an empty list the bare marker is returned, without a fence around it.
  const fenced = (lines: readonly string[], none: string) =>
    lines.length > 0 ? fenceVaultData(lines.join('\n')) : none;
  const user = [
    `DATE : ${today}`,
    `MÉTRIQUES 30 JOURS (monétaire en EUR ; source stockée en centimes) :\n${figures.join('\n') || '(aucune métrique renseignée)'}`,
    `OBJECTIFS CEO (tasks/objectives.md — posés par l'utilisateur, jamais par toi) :\n${fenced(objectives, NONE)}`,
    `NOTES RÉCENTES (${RECENT_DAYS} derniers jours) :\n${fenced(notes, '(aucune)')}`,
    `ALERTES DÉCLENCHÉES (règles-code, à reformuler seulement) :\n${fenced(fired, '(aucune)')}`,
  ].join('\n\n');
  return { system, user };
}

/** Null for an answer that says nothing. */
export function parseBusinessReport(
  answer: string,
  { metricIds, notePaths, alertRules }: ReportBounds,
): Omit<BusinessReport, 'day'> | null {
  const reply = extractJsonLenient(answer, 'object');
  if (!reply) return null;
  // Anything but a string becomes '', and so does blank text. The steps below take '' as the sign
  // to drop an entry.
  const textOf = (value: unknown) =>
    typeof value === 'string' ? clipText(value.trim(), TEXT_LENGTH) : '';
  const insights = listOf(reply.insights).flatMap((entry): BusinessInsight[] => {
    const { text, metricId, notePath } = recordOf(entry);
    // `find` hands back the known id, so an unknown or non-text value turns into undefined and
    // never reaches the report.
    const metric = metricIds.find((id) => id === metricId);
    const note = notePaths.find((path) => path === notePath);
    // One valid anchor is enough: an entry with a known metric and an invented path stays, but
    // loses the path.
    if (!textOf(text) || !(metric || note)) return [];
    return [
      { text: textOf(text), ...(metric && { metricId: metric }), ...(note && { notePath: note }) },
    ];
  });
  const opportunities = listOf(reply.opportunities).flatMap((entry) => {
    const text = textOf(recordOf(entry).text);
    return text ? [{ text }] : [];
  });
  // Rules outside `alertRules` are dropped, so an answer can reword an alert that fired but cannot
  // add one.
  const alertTexts = Object.entries(recordOf(reply.alertTexts)).flatMap(([rule, text]) =>
    alertRules.includes(rule) && textOf(text) ? [[rule, textOf(text)]] : [],
  );
  // Cut only after filtering, so dropped entries take no place: of five insights whose first has
  // no anchor, the second to the fourth stay. When no entry passes, the result has empty lists and
  // is not null.
  return {
    insights: insights.slice(0, INSIGHTS),
    opportunities: opportunities.slice(0, OPPORTUNITIES),
    alertTexts: Object.fromEntries(alertTexts),
  };
}

/**
 * Looks at the three containers only; `day` and the single entries are not examined.
 */
export function isBusinessReport(value: unknown): value is BusinessReport {
  return (
    isRecord(value) &&
    Array.isArray(value.insights) &&
    Array.isArray(value.opportunities) &&
    isRecord(value.alertTexts)
  );
}
