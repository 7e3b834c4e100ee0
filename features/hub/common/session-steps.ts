// The one next step that would help most now, of all that waits.

import type { UiIcon } from '#base/common/icons.ts';

export interface SessionState {
  /** Reviews that are due. */
  due: number;
  streak: { current: number; longest: number };
  /** Notes that wait to be sorted. */
  inbox: number;
  /** Of today, not done. */
  objectives: number;
  /** Open boxes in the file of priorities; asked for only when today has no objectives left. */
  priorities: number;
}

export type SessionStepId = keyof typeof STEPS;

export interface SessionStep {
  id: SessionStepId;
  icon: UiIcon;
  /** The text's key, and the number in it. */
  label: string;
  n: number;
  /** Empty where the label says it all. */
  hint: string;
  leadsTo: 'reviews' | 'inbox' | 'objectives';
}

const STEPS = {
  'streak-revival': ['bolt', 'pill.streak', 'pill.streak.hint', 'reviews'],
  'sr-urgent': ['cards', 'pill.sr', 'pill.sr.urgent.hint', 'reviews'],
  'sr-daily': ['cards', 'pill.sr', '', 'reviews'],
  'inbox-pile': ['inbox', 'pill.inbox', 'pill.inbox.pile.hint', 'inbox'],
  inbox: ['inbox', 'pill.inbox', '', 'inbox'],
  'daily-objectives': ['target', 'pill.objectives', '', 'objectives'],
  focus: ['target', 'pill.objectives', '', 'objectives'],
} as const satisfies Record<string, readonly [UiIcon, string, string, SessionStep['leadsTo']]>;

const MANY_REVIEWS = 10;
const MANY_NOTES = 5;

/** Undefined when nothing waits. */
export function nextSessionStep(state: SessionState): SessionStep | undefined {
  const { due, streak, inbox, objectives, priorities } = state;
  const isBroken = streak.current === 0 && streak.longest > 0;
  if (due > 0 && isBroken) return step('streak-revival', due);
  if (due > 0) return step(due >= MANY_REVIEWS ? 'sr-urgent' : 'sr-daily', due);
  if (inbox > 0) return step(inbox >= MANY_NOTES ? 'inbox-pile' : 'inbox', inbox);
  if (objectives > 0) return step('daily-objectives', objectives);
  return priorities > 0 ? step('focus', priorities) : undefined;
}

export function countOpenBoxes(text: string): number {
  return text.match(/-\s*\[\s\]\s+\S/g)?.length ?? 0;
}

function step(id: SessionStepId, n: number): SessionStep {
  const [icon, stem, hint, leadsTo] = STEPS[id];
  const label =
    id === 'streak-revival' ? 'pill.streak.label' : `${stem}.${n === 1 ? 'one' : 'many'}`;
  return { id, icon, label, n, hint, leadsTo };
}
