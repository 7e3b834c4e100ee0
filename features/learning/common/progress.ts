// What learning adds up to: points and levels, days in a row, and the log behind the year in review.

import { isNumber, isRecord, recordOf, type UnknownRecord } from '#base/common/records.ts';
import {
  BUILD_FLAGS,
  daysBetweenDateKeys,
  emptyStreaks,
  emptyXpState,
  XP_RULES,
  xpForLevel,
} from './rules.ts';

const KEPT_AWARDS = 50;

export interface XpState extends Omit<ReturnType<typeof emptyXpState>, 'history'> {
  /** Oldest first. */
  history: unknown[];
}

export type StreakState = ReturnType<typeof emptyStreaks>;

export function soundXpState(stored: unknown): XpState {
  const { total, level, levelXp, nextLevelXp, history } = recordOf(stored);
  if (!isNumber(total)) return emptyXpState();
  const known = Math.max(1, wholeOf(level));
  return {
    total: Math.trunc(total),
    level: known,
    levelXp: wholeOf(levelXp),
    nextLevelXp: wholeOf(nextLevelXp) || xpForLevel(known),
    history: Array.isArray(history) ? history.slice(-KEPT_AWARDS) : [],
  };
}

export interface Award {
  reason: string;
  /** Defaults to what the reason is worth. */
  amount?: number | undefined;
  note?: string | undefined;
}

/** The same state when there is nothing to add. */
export function withAward(
  state: XpState,
  { reason, amount, note }: Award,
  now: number,
  isOn: boolean = BUILD_FLAGS.cognitiveXp,
): XpState {
  const rules: Readonly<Record<string, number>> = XP_RULES;
  const added = amount ?? (Object.hasOwn(rules, reason) ? rules[reason]! : 0);
  if (!isOn || !(added > 0)) return state;
  let { level, levelXp, nextLevelXp } = state;
  for (levelXp += added; levelXp >= nextLevelXp; nextLevelXp = xpForLevel(level)) {
    levelXp -= nextLevelXp;
    level++;
  }
  const entry = { ts: now, reason, amount: added, note };
  const history = [...state.history, entry].slice(-KEPT_AWARDS);
  return { total: state.total + added, level, levelXp, nextLevelXp, history };
}

export function soundStreaks(stored: unknown): StreakState {
  if (!isRecord(stored)) return emptyStreaks();
  const { current, longest, totalDays, lastDate } = stored;
  return {
    current: wholeOf(current),
    longest: wholeOf(longest),
    totalDays: wholeOf(totalDays),
    lastDate: typeof lastDate === 'string' ? lastDate : null,
  };
}

/** The same streak when the day counts already, or the clock went back. */
export function withActiveDay(streak: StreakState, today: string): StreakState {
  const { lastDate, current } = streak;
  const days = lastDate === null ? 0 : daysBetweenDateKeys(lastDate, today);
  if (lastDate !== null && !(days > 0)) return streak;
  const running = days === 1 ? current + 1 : 1;
  return {
    current: running,
    longest: Math.max(streak.longest, running),
    lastDate: today,
    totalDays: streak.totalDays + 1,
  };
}

/** A day without learning ends it. */
export function withBrokenStreak(streak: StreakState, today: string): StreakState {
  const isBroken = streak.lastDate !== null && daysBetweenDateKeys(streak.lastDate, today) > 1;
  return isBroken && streak.current > 0 ? { ...streak, current: 0 } : streak;
}

/** Points for the thinking that the year in review tells of. */
export const COGNITIVE_XP_RULES = {
  CONNECT_NOTES: 10,
  DISCOVER_CONNECTION: 15,
  RESOLVE_TENSION: 20,
  MEMORIZE_CARD: 5,
  COMPLETE_RESURFACE: 50,
  ATOMIZE_SOURCE: 30,
  OPEN_APP: 0,
  /** Such an event carries its own amount. */
  RESURFACE_BONUS: 0,
} as const;

export type CognitiveAction = keyof typeof COGNITIVE_XP_RULES;

export interface CognitiveXpEvent {
  action: CognitiveAction;
  xp: number;
  /** Milliseconds since the epoch. */
  at: number;
  meta?: UnknownRecord;
}

export interface CognitiveXpState {
  /** Oldest first. */
  readonly events: readonly CognitiveXpEvent[];
  readonly totalXp: number;
}

export const EMPTY_COGNITIVE_XP: CognitiveXpState = Object.freeze({ events: [], totalXp: 0 });

/** The state with one more event; the same state in a build that earns no points. */
export function addCognitiveXp(
  state: CognitiveXpState,
  action: CognitiveAction,
  meta?: UnknownRecord,
  now = Date.now(),
  isOn: boolean = BUILD_FLAGS.cognitiveXp,
): CognitiveXpState {
  return isOn ? withEvent(state, action, COGNITIVE_XP_RULES[action], meta, now) : state;
}

export function addResurfaceBonusXp(
  state: CognitiveXpState,
  xp: number,
  meta?: UnknownRecord,
  now = Date.now(),
  isOn: boolean = BUILD_FLAGS.cognitiveXp,
): CognitiveXpState {
  const counts = isOn && Number.isFinite(xp) && xp > 0;
  return counts ? withEvent(state, 'RESURFACE_BONUS', xp, meta, now) : state;
}

function withEvent(
  { events, totalXp }: CognitiveXpState,
  action: CognitiveAction,
  xp: number,
  meta: UnknownRecord | undefined,
  at: number,
): CognitiveXpState {
  const event = { action, xp, at, ...(meta && { meta }) };
  return { events: [...events, event], totalXp: totalXp + xp };
}

function wholeOf(value: unknown): number {
  return isNumber(value) ? Math.max(0, Math.trunc(value)) : 0;
}
