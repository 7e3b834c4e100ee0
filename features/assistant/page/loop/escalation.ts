// When a turn thinks harder than it was going to.

import type { EffortChoice } from '../plan/effort.ts';
import {
  EFFORT_LEVEL_CAPS,
  EFFORT_LEVELS,
  type EffortLevel,
  effortIndex,
  planForLevel,
} from '../plan/levels.ts';
import type { EffortEvent } from './events.ts';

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
function escalationTarget(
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

export interface ClimbLimits {
  shouldStop(): boolean;
  /** False once no more may be spent. */
  budgetOk(): boolean;
  onEffort?(event: EffortEvent): void;
  /** In milliseconds. */
  now(): number;
}

/** The level at which a turn thinks, and the time that it has there. */
export function createClimb(
  { ceiling, ...choice }: EffortChoice,
  { shouldStop, budgetOk, onEffort, now }: ClimbLimits,
) {
  const escalations: Escalation[] = [];
  let { level, plan } = choice;
  let startedAt = now();
  let isLate = false;

  function canSpend(): boolean {
    isLate ||= now() - startedAt > EFFORT_LEVEL_CAPS[level].timeoutMs;
    return !isLate && budgetOk();
  }

  function canGoOn(): boolean {
    return !shouldStop() && canSpend();
  }

  return {
    canSpend,
    canGoOn,
    /** The time of the level begins anew. */
    start(): void {
      startedAt = now();
    },
    state: () => ({ level, plan, escalations, timedOut: isLate }),
    couldClimb: (signal: EscalationSignal) =>
      escalationTarget(level, signal, ceiling, escalations) !== null,
    /** False when the turn has to do with what it has. */
    climb(signal: EscalationSignal): boolean {
      const to = escalationTarget(level, signal, ceiling, escalations);
      if (to === null || !canGoOn()) return false;
      escalations.push({ from: level, to, signal });
      onEffort?.({ type: 'escalate' });
      level = to;
      plan = planForLevel(to);
      return true;
    },
  };
}
