// When a turn thinks harder than it was going to.

import { EFFORT_LEVELS, type EffortLevel, effortIndex } from '../plan/levels.ts';

export type EscalationSignal =
  | 'empty-search'
  | 'unresolved-target'
  | 'read-failed'
  | 'no-material'
  | 'write-failed'
  | 'check-failed';

export interface Escalation {
  from: EffortLevel;
  to: EffortLevel;
  signal: EscalationSignal;
}

const MOST_ESCALATIONS = 2;
const NOTHING_FOUND: readonly EscalationSignal[] = ['empty-search', 'no-material'];

/** Null when the turn has to do with what it has. */
export function escalationTarget(
  level: EffortLevel,
  signal: EscalationSignal,
  ceiling: EffortLevel,
  earlier: readonly Escalation[],
): EffortLevel | null {
  const isKnown = earlier.some((escalation) => NOTHING_FOUND.includes(escalation.signal));
  if (earlier.length >= MOST_ESCALATIONS || (isKnown && NOTHING_FOUND.includes(signal)))
    return null;
  const target = signal === 'check-failed' ? 'E4' : EFFORT_LEVELS[effortIndex(level) + 1];
  const isReached = target && effortIndex(target) > effortIndex(level);
  return isReached && effortIndex(target) <= effortIndex(ceiling) ? target : null;
}
