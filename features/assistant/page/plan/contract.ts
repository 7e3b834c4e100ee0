// What a complete answer is, settled before it is written: its points, its form, its length.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import { kivoText } from '../kivo-text.ts';
import { asksBrevity } from '../request/lexicon.ts';
import type { ScopeItem } from '../request/scope-item.ts';
import type { TurnSignals } from '../request/signals.ts';
import {
  type ClarifyContext,
  type ClarifyRequest,
  clarifyNote,
  clarifyPerimeter,
} from './clarify.ts';
import type { EffortChoice } from './effort.ts';
import { EFFORT_LEVEL_CAPS, type EffortLevel, effortIndex } from './levels.ts';
import { isBigRequest } from './route-plan.ts';
import { type AnswerIntent, buildAnswerScope } from './scope.ts';

export interface AnswerContract {
  intent: AnswerIntent;
  lang: Language;
  scope: readonly ScopeItem[];
  /** The sections of the answer in their order; null when it may have any. */
  template: readonly TemplateSection[] | null;
  /** The model is told the template. */
  templateInPrompt: boolean;
  /** In words; 0 for none. */
  lengthFloor: number;
  /** Words of each section at least; 0 for none. */
  sectionFloor: number;
  /** A short answer is wanted. */
  brevity: boolean;
  clarify?: ClarifyRequest;
}

export interface TemplateSection {
  heading: string;
  /** Of the point that it treats. Without one, a section that such answers always have. */
  itemId?: string;
}

export interface ContractInput extends ClarifyContext {
  choice: EffortChoice;
}

const SECTION_FLOOR = 25;
/** Of a length that was asked for, how much will do. */
const REQUESTED_SHARE = 0.6;
const LENGTHS: Partial<Record<AnswerIntent, { base: number; perItem: number }>> = {
  report: { base: 40, perItem: 40 },
  synthesis: { base: 30, perItem: 25 },
  compare: { base: 40, perItem: 30 },
};

/** Null for an order to the application and for research. */
export function buildAnswerContract(input: ContractInput): AnswerContract | null {
  const { signals, question, lang, titles } = input;
  const intent = intentOf(input.choice, signals);
  if (intent === null) return null;
  const scope = buildAnswerScope(intent, signals, question, titles);
  const points = scope.filter(({ kind }) => kind !== 'domain');
  const { template, inPrompt } = contractTemplate(intent, scope, lang);
  const brevity = asksBrevity(foldForMatch(question));
  const hasSections = inPrompt && (intent === 'report' || intent === 'synthesis');
  const clarify = clarifyIntent(intent, input);
  return {
    intent,
    lang,
    scope,
    template,
    brevity,
    templateInPrompt: inPrompt,
    lengthFloor: brevity ? 0 : lengthFloor(intent, points.length, signals.requestedWords),
    sectionFloor: hasSections && !brevity ? SECTION_FLOOR : 0,
    ...(clarify && { clarify }),
  };
}

/** What notes are read for. */
export function readingFocus(question: string, contract?: AnswerContract): string {
  return [question, ...(contract?.scope.map(({ label }) => label) ?? [])].join('\n');
}

/** How many calls a turn may have made when its answer is completed. */
export function completionBudget(level: EffortLevel): number {
  return effortIndex(level) <= effortIndex('E2') ? 2 : EFFORT_LEVEL_CAPS[level].llmCalls;
}

/** How long an answer takes, in seconds; undefined when it is not worth saying. */
export function announcedSeconds(
  { scope }: AnswerContract,
  level: EffortLevel,
): number | undefined {
  if (effortIndex(level) < effortIndex('E3')) return undefined;
  const base = level === 'E3' ? 15 : 45;
  return base + 5 * Math.max(0, scope.length - 3);
}

export function contractTemplateBlock(
  template: readonly TemplateSection[],
  lang: Language,
): string {
  return [
    kivoText(lang, 'kivoContract.template.intro'),
    ...template.map(({ heading }) => `## ${heading}`),
    kivoText(lang, 'kivoContract.template.ground'),
  ].join('\n');
}

function intentOf({ plan, reason }: EffortChoice, signals: TurnSignals): AnswerIntent | null {
  const isFor = (...reasons: string[]) => reasons.some((start) => reason.startsWith(start));
  if (plan === 'web-research') return null;
  if (signals.appRequest || isFor('app-request')) return isBigRequest(signals) ? 'report' : null;
  if (plan === 'write-one' || isFor('write', 'edit', 'identity')) return 'create';
  if (plan === 'compare' || isFor('compare')) return 'compare';
  if (plan === 'definition') return 'definition';
  if (plan === 'summarize') return 'summarise';
  if (plan === 'lookup' || plan === 'recent') return 'lookup';
  if (plan === 'direct') return 'general';
  if (isFor('big-request', 'wide-scope', 'sub-requests', 'slash-profond')) return 'report';
  const isSynthesis = isFor(
    'synthesis',
    'relation-ideas',
    'cross-note',
    'notes-cited',
    'attachments',
  );
  return plan === 'full-loop' && !isSynthesis ? 'report' : 'synthesis';
}

function clarifyIntent(intent: AnswerIntent, input: ContractInput): ClarifyRequest | undefined {
  if (intent === 'report') return clarifyPerimeter(input);
  const isChange = intent === 'create' && input.signals.editIntent;
  return isChange || intent === 'summarise' || intent === 'definition'
    ? clarifyNote(input)
    : undefined;
}

function contractTemplate(
  intent: AnswerIntent,
  scope: readonly ScopeItem[],
  lang: Language,
): { template: TemplateSection[] | null; inPrompt: boolean } {
  const always = (...names: string[]) =>
    names.map((name) => ({ heading: translateIn(lang, `kivoPlan.compare.${name}`) }));
  if (intent === 'compare' && scope.length <= 2) {
    return { template: always('common', 'differ', 'tension', 'use'), inPrompt: false };
  }
  const sections = scope
    .filter(({ kind }) => kind !== 'domain')
    .map(({ id, label }) => ({ heading: label, itemId: id }));
  if (intent === 'compare')
    return { template: [...sections, ...always('tension')], inPrompt: true };
  const isLong = intent === 'report' || intent === 'synthesis';
  return isLong && sections.length >= 2
    ? { template: sections, inPrompt: true }
    : { template: null, inPrompt: false };
}

function lengthFloor(intent: AnswerIntent, points: number, requested: number | null): number {
  if (requested !== null) return Math.round(requested * REQUESTED_SHARE);
  const length = LENGTHS[intent];
  if (!length || (intent === 'compare' && points < 3)) return 0;
  return length.base + length.perItem * points;
}
