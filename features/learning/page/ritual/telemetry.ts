// A short log of what happened in the ritual, from which its profile learns. It never leaves the machine,
// and holds names of events and kinds of cards alone.

import { isNumber, isRecord, listOf } from '#base/common/records.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import type { RitualEvent } from '../../common/profile/learning.ts';
import { RITUAL_PHASES } from '../../common/resurface/briefing.ts';
import { RITUAL_CARD_KINDS } from '../../common/resurface/ritual-cards.ts';

const MAX_EVENTS = 500;
const MAX_KINDS = 20;
const ACTIONS = ['act', 'skip', 'skip-all', 'open', 'reveal', 'remembered', 'again'] as const;

export type RitualAction = (typeof ACTIONS)[number];

const isKind = (value: unknown) => RITUAL_CARD_KINDS.some((kind) => kind === value);

/** Undefined for a value that is not kept. */
const RULES: Readonly<Record<string, (value: unknown) => unknown>> = {
  phase: (value) => RITUAL_PHASES.find((phase) => phase === value),
  kind: (value) => (isKind(value) ? value : undefined),
  action: (value) => ACTIONS.find((action) => action === value),
  kinds: (value) => (Array.isArray(value) ? value.filter(isKind).slice(0, MAX_KINDS) : undefined),
  completed: (value) => (typeof value === 'boolean' ? value : undefined),
  n_cards: countOf,
  at_index: countOf,
};

const FIELDS = {
  ritual_open: ['phase', 'n_cards', 'kinds'],
  card_view: ['kind'],
  card_action: ['kind', 'action'],
  ritual_close: ['at_index', 'n_cards', 'completed'],
} as const;

function countOf(value: unknown): number | undefined {
  return isNumber(value) && value >= 0 && value <= 10_000 ? Math.floor(value) : undefined;
}

export function logRitualEvent(
  event: keyof typeof FIELDS,
  props: Readonly<Record<string, unknown>> = {},
  at = Date.now(),
): void {
  const kept = FIELDS[event]
    .map((name) => [name, RULES[name]!(props[name])] as const)
    .filter(([, value]) => value !== undefined);
  const events = [...readRitualEvents(), { e: event, at, p: Object.fromEntries(kept) }];
  writeStoredJson('RESURFACE_ANALYTICS_LOG', events.slice(-MAX_EVENTS));
  if (event === 'card_view') reportFirstValue('ritual');
}

export function readRitualEvents(): RitualEvent[] {
  return listOf(readStoredJson<unknown>('RESURFACE_ANALYTICS_LOG', [])).filter(
    (event): event is RitualEvent & Record<string, unknown> =>
      isRecord(event) && isNumber(event.at) && isRecord(event.p),
  );
}

let isReported = false;
let isDemo = false;

/** What the demo universe shows first is no work of the user's. */
export function markDemoRitual(): void {
  isDemo = true;
}

/** The first moment at which Orvane was worth something: told once, to those who agreed to it. */
export function reportFirstValue(path: 'ritual' | 'dump'): void {
  if (isReported) return;
  isReported = true;
  const props = { path: path === 'ritual' && isDemo ? 'demo' : path } as const;
  void getOrvane()
    ?.onboarding?.analytics?.({ event: 'first_value', props })
    .catch(() => {});
}
