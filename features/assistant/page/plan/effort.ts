// How hard a turn thinks, decided before any model is asked.

import type { TurnSignals } from '../request/signals.ts';
import {
  DEFAULT_EFFORT_CEILING,
  type EffortLevel,
  effortIndex,
  PLAN_EFFORT,
  planForLevel,
} from './levels.ts';
import { decideRoutePlan, type RouteDecision } from './route-plan.ts';

export interface EffortChoice extends RouteDecision {
  level: EffortLevel;
  /** What the plan asks for, whatever the ceiling. */
  floor: EffortLevel;
  ceiling: EffortLevel;
}

export function chooseEffort(
  signals: TurnSignals,
  { ceiling: wanted = DEFAULT_EFFORT_CEILING } = {},
): EffortChoice {
  const isLower = effortIndex(wanted) < effortIndex(DEFAULT_EFFORT_CEILING);
  const ceiling = isLower ? wanted : DEFAULT_EFFORT_CEILING;
  const { plan, reason } = decideRoutePlan(signals);
  const floor = PLAN_EFFORT[plan];
  return effortIndex(floor) <= effortIndex(ceiling)
    ? { level: floor, floor, ceiling, plan, reason }
    : { level: ceiling, floor, ceiling, plan: planForLevel(ceiling), reason: `${reason}:capped` };
}
