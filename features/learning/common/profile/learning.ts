// How the profile learns: what somebody did with the cards of a day changes the weights on a later day.

import type { CardKind } from '../resurface/ritual-cards.ts';
import {
  type PendingRitualDay,
  type RitualProfile,
  ritualVerbOfKind,
  type VerbDayStats,
} from './profile.ts';
import { clampWeight, mapVerbs, RITUAL_VERBS, type VerbWeights } from './verbs.ts';

/**
 * Share of the trend that goes into the log of a weight for each applied day on which the verb was
 * seen.
 */
const ETA = 0.15;
const TREND_ALPHA = 0.3;
/**
 * With fewer views the signal counts in part: one view gives half confidence, two or more give
 * full.
 */
const CONFIDENT_VIEWS = 2;
const PRIOR_PULL = 0.03;
const MAX_DAILY_STEP = 0.1;
const MAX_PENDING_DAYS = 7;
const DWELL_READ_MS = 8000;
const DWELL_GLANCE_MS = 1500;
const DWELL_IDLE_MS = 600_000;
/** Half of what is known is forgotten in two weeks. */
const STATS_DECAY = 0.5 ** (1 / 14);

/**
 * Actions in neither list leave the card without a verdict, and the time spent on it decides.
 */
const ENGAGED = ['act', 'open', 'reveal', 'remembered', 'again'];
const DISMISSED = ['skip', 'skip-all'];

export interface RitualEvent {
  /** `ritual_open`, `card_view`, `card_action` or `ritual_close`. */
  e: string;
  /**
   * In milliseconds, as the differences are compared with the dwell limits.
   */
  at: number;
  p: Readonly<Record<string, unknown>>;
}

type DayStats = PendingRitualDay['perVerb'];

/** The same profile when no day is over. */
export function applyPendingDays(profile: RitualProfile, today: string): RitualProfile {
  const { pending, lastAppliedDay } = profile;
  // Days are compared as text, which follows the calendar because the keys are year, month, day at
  // fixed width.
  const left = pending.filter(({ day }) => day >= today);
  // A day at or before the last applied one is left out of both lists. It is dropped without being
  // counted a second time.
  const due = pending.filter(
    ({ day }) => day < today && (lastAppliedDay === null || day > lastAppliedDay),
  );
  // Handing back the same object lets a caller see by identity that nothing changed.
  if (due.length === 0)
    return left.length === pending.length ? profile : { ...profile, pending: left };
  let { trend, stats } = profile;
  let { auto } = profile.weights;
  // Days are applied in list order, each building on the one before, and the last becomes
  // lastAppliedDay. This relies on the oldest coming first, as recordRitualDay sorts them.
  for (const { perVerb } of due) {
    ({ weights: auto, trend } = learnFromDay(auto, trend, profile.prior, perVerb));
    const before = stats;
    stats = mapVerbs((verb) => {
      // The old counts shrink once for each applied day, so they become fractions: 10 shown turn
      // into about 9.52 before the new views are added.
      const { shown, engaged, dismissed } = before[verb];
      const day = perVerb[verb];
      return {
        shown: shown * STATS_DECAY + (day?.views ?? 0),
        engaged: engaged * STATS_DECAY + (day?.engaged ?? 0),
        dismissed: dismissed * STATS_DECAY + (day?.dismissed ?? 0),
      };
    });
  }
  // Learning moves the automatic weights even while the user's own are in force; the manual ones
  // stay as they were.
  return {
    ...profile,
    trend,
    stats,
    pending: left,
    lastAppliedDay: due.at(-1)!.day,
    weights: { ...profile.weights, auto },
  };
}

/**
 * One engaged view on a neutral profile gives liking 1 and confidence 0.5, so the trend rises from
 * 0 to 0.3 * 0.5 = 0.15. The step is then 0.15 * 0.15 = 0.0225, and the weight becomes
 * exp(0.0225), about 1.023.
 */
export function learnFromDay(
  weights: VerbWeights,
  trend: RitualProfile['trend'],
  prior: VerbWeights,
  perVerb: DayStats,
): { weights: VerbWeights; trend: RitualProfile['trend'] } {
  const next = mapVerbs((verb) => {
    const day = perVerb[verb];
    // A verb that was not seen gets no verdict; its trend fades by 30 percent. This also keeps the
    // division below away from zero views.
    if (!day?.views) return trend[verb] * (1 - TREND_ALPHA);
    const liking = Math.min(1, Math.max(-1, day.signal / day.views));
    const confidence = Math.min(1, day.views / CONFIDENT_VIEWS);
    return trend[verb] + TREND_ALPHA * (liking * confidence - trend[verb]);
  });
  const learnt = mapVerbs((verb) => {
    // Steps are taken on logs, so a step up and an equal step down cancel out. Clamping first
    // keeps the logarithm away from zero and negative weights.
    const log = Math.log(clampWeight(weights[verb]));
    const pull = PRIOR_PULL * (Math.log(clampWeight(prior[verb])) - log);
    // Without views the trend is left out, and the weight just drifts 3 percent of the log
    // distance back to the prior.
    const step = perVerb[verb]?.views ? ETA * next[verb] + pull : pull;
    // The trend alone could ask for 0.15, so the limit does bite: a day moves a weight by at most
    // about 10.5 percent up or 9.5 percent down.
    const bounded = Math.min(MAX_DAILY_STEP, Math.max(-MAX_DAILY_STEP, step));
    return clampWeight(Math.exp(log + bounded));
  });
  return { weights: learnt, trend: next };
}

/** What was done with each card, by verb. */
export function summarizeRitualEvents(
  events: readonly RitualEvent[],
  end: number | null,
): DayStats {
  const perVerb: DayStats = {};
  // The card on screen, not yet counted. It is undefined before the first view and after each
  // close.
  let view: { kind: string; at: number; action?: 'engaged' | 'dismissed' } | undefined;

  // Counts the open view and clears it. A card whose kind has no verb adds nothing, yet its view
  // still ends the one before.
  function close(at: number | null): void {
    const verb = view && ritualVerbOfKind(view.kind as CardKind);
    if (view && verb) {
      const { action } = view;
      // A clear action outweighs the time spent; dwell decides just when there was none.
      const signal = action ? { engaged: 1, dismissed: -1 }[action] : dwellSignal(view.at, at);
      const known = perVerb[verb] ?? { views: 0, signal: 0, engaged: 0, dismissed: 0 };
      perVerb[verb] = {
        views: known.views + 1,
        signal: known.signal + signal,
        engaged: known.engaged + Number(action === 'engaged'),
        dismissed: known.dismissed + Number(action === 'dismissed'),
      };
    }
    view = undefined;
  }

  // Each view is ended by a later event, so the events must be in order of time. The given list is
  // not changed.
  for (const { e, at, p } of events.toSorted((a, b) => a.at - b.at)) {
    if (e === 'card_view') {
      if (view?.kind === p.kind && !view?.action) continue; // the same card, drawn again
      close(at);
      view = { kind: String(p.kind), at };
    } else if (e === 'card_action') {
      // An action that names another kind than the open card is ignored; one that names no kind is
      // taken to belong to the open card.
      if (!view || (p.kind !== undefined && p.kind !== view.kind)) continue;
      // Engagement wins in either order: it replaces an earlier skip, while a skip after it
      // changes nothing.
      if (ENGAGED.includes(String(p.action))) view.action = 'engaged';
      else if (DISMISSED.includes(String(p.action))) view.action ??= 'dismissed';
    } else close(at);
  }
  // Ends a card that was still open after the last event. With a null end its time is unknown and
  // gives signal 0.
  close(end);
  return perVerb;
}

function dwellSignal(from: number, to: number | null): number {
  const ms = to === null ? -1 : to - from;
  // The negated test also catches NaN. An unknown end, a clock that went back, or more than ten
  // minutes say nothing about liking.
  if (!(ms >= 0) || ms > DWELL_IDLE_MS) return 0;
  if (ms >= DWELL_READ_MS) return 0.3;
  return ms < DWELL_GLANCE_MS ? -0.3 : 0;
}

/** Several rituals of a day add up. */
export function recordRitualDay(
  profile: RitualProfile,
  day: string,
  perVerb: DayStats,
  time: number,
): RitualProfile {
  // The day's entry is taken out and put back with the sum, so a day has one entry after this.
  const known = profile.pending.find((entry) => entry.day === day)?.perVerb ?? {};
  const sum: DayStats = { ...known };
  for (const verb of RITUAL_VERBS) {
    const added = perVerb[verb];
    if (added) sum[verb] = addedStats(known[verb], added);
  }
  const pending = [...profile.pending.filter((entry) => entry.day !== day), { day, perVerb: sum }]
    .sort((a, b) => (a.day < b.day ? -1 : 1))
    .slice(-MAX_PENDING_DAYS);
  // A late record with an older time cannot move the mark back.
  return { ...profile, pending, lastConsumedAt: Math.max(profile.lastConsumedAt, time) };
}

function addedStats(known: VerbDayStats | undefined, added: VerbDayStats): VerbDayStats {
  if (!known) return added;
  return {
    views: known.views + added.views,
    signal: known.signal + added.signal,
    engaged: known.engaged + added.engaged,
    dismissed: known.dismissed + added.dismissed,
  };
}
