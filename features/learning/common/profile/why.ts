// Why a card is there: for what it is, and for what the profile knows.

import { baseName, isSameOrUnder } from '#vault/common/paths/entries.ts';
import { type ResurfaceCard, ritualCardPaths } from '../resurface/ritual-cards.ts';
import { isRitualGoal, type RitualInterview } from './interview.ts';
import { type RitualProfile, ritualVerbOfKind } from './profile.ts';
import { type RitualVerb, relativeWeight, type VerbWeights, verbsByWeight } from './verbs.ts';

/** A text and what goes into it. */
export interface RitualWhy {
  /**
   * Names a text; the caller has to look it up and fill in the params.
   */
  key: string;
  params?: { days?: number; n?: number; domain?: string; verb?: RitualVerb; goal?: string };
}

export interface WhyContext {
  weights: VerbWeights;
  weightsMode: 'auto' | 'manual';
  prior: VerbWeights;
  interview: RitualInterview | null;
  stats: RitualProfile['stats'];
  /** Folders that go first. */
  prefer: readonly string[];
}

/**
 * Both ratios are compared with the weight relative to the geometric mean, so a neutral profile
 * stands at 1 and gets neither reason.
 */
const BOOST_RATIO = 1.15;
const RARE_RATIO = 0.75;
/**
 * Compared with the faded count, so three views in one day fall just below it once another day
 * without views is applied.
 */
const MIN_VIEWS = 3;
const MOSTLY = 0.6;

/**
 * Looks at the card alone, whatever the profile says. Empty cards and kinds not listed give null.
 */
export function ritualCardWhy(card: ResurfaceCard): RitualWhy | null {
  if (card.empty) return null;
  const why = (name: string, params?: RitualWhy['params']): RitualWhy => ({
    key: `ritual.why.card.${name}`,
    ...(params && { params }),
  });
  switch (card.kind) {
    case 'past-self':
      return why('pastSelf', { days: card.ageDays });
    case 'tension':
      return why('tension');
    case 'srs-due':
      // Less than a full day overdue still reads as today, so 0.5 does not show up as a late card.
      return card.daysOverdue >= 1 ? why('srsLate', { days: card.daysOverdue }) : why('srsToday');
    case 'recall':
      return card.scheduled ? why('recallScheduled') : why('recallMilestone', { n: card.target });
    case 'new-connection':
      return why('link');
    case 'blindspot':
      return why('blindspot', { days: card.daysSince });
    case 'review-due':
      return card.daysOverdue > 0
        ? why('reviewLate', { days: card.daysOverdue })
        : why('reviewToday');
    case 'briefing':
      return why('briefing', { days: card.windowDays });
    case 'ext-task':
      return why('extTask', { n: card.task.deferredCount });
    case 'memory-rule':
      return why('memoryRule', { n: card.fromCorrections });
    case 'action-queue':
      return why('actionQueue', { n: card.actions.length });
    case 'identity':
      return why('identity');
    case 'model-lens':
      return why('modelLens');
    default:
      return null;
  }
}

/**
 * The first reason that fits wins: the user's own weight, then a preferred folder, then what was
 * learnt, then the goal, and last that the verb is rare.
 */
export function ritualProfileWhy(card: ResurfaceCard, context: WhyContext): RitualWhy | null {
  const verb = card.empty ? undefined : ritualVerbOfKind(card.kind);
  // A card without a verb stops here, even when it lies in a preferred folder.
  if (!verb) return null;
  const { weights, weightsMode, prior, interview, prefer } = context;
  const ratio = relativeWeight(weights, verb);
  const why = (name: string, params: RitualWhy['params'] = { verb }): RitualWhy => ({
    key: `ritual.why.profile.${name}`,
    params,
  });
  const isMore = ratio >= BOOST_RATIO;
  if (weightsMode === 'manual' && isMore) return why('manualMore');
  const paths = ritualCardPaths(card);
  // Goes by the order of the folders, so with nested ones the first listed is named, not the
  // closest.
  const folder = prefer.find((folder) => paths.some((path) => isSameOrUnder(path, folder)));
  if (folder !== undefined) return why('preferred', { domain: baseName(folder) });
  // Manual weights were chosen by the user, so neither habits nor the interview may be given as
  // their cause.
  if (weightsMode === 'auto') {
    if (isMore && isMostly(context, verb, 'engaged')) return why('engaged');
    if (ratio <= RARE_RATIO && isMostly(context, verb, 'dismissed')) return why('dismissedKept');
    const goal = interview?.goal;
    // The goal gets the credit just when the prior already leaned this way; a weight that rose
    // afterwards has another cause.
    if (goal && isRitualGoal(goal) && isMore && relativeWeight(prior, verb) >= BOOST_RATIO) {
      return why('goal', { verb, goal });
    }
  }
  // Reached in manual mode as well. A weight between the two ratios gives no reason.
  return ratio <= RARE_RATIO ? why('rare') : null;
}

/** Why the next ritual leans the way it does; null when it does not. */
export function ritualPreviewWhy(context: Omit<WhyContext, 'prefer'>): RitualWhy | null {
  const { weights, weightsMode, prior, interview, stats } = context;
  // With equal weights the first in the order of the verbs is taken. If all are equal its ratio is
  // 1 and the next line answers null.
  const verb = verbsByWeight(weights)[0]!;
  if (relativeWeight(weights, verb) < BOOST_RATIO) return null;
  const why = (name: string, params: RitualWhy['params'] = { verb }): RitualWhy => ({
    key: `ritual.why.preview.${name}`,
    params,
  });
  if (weightsMode === 'manual') return why('manual');
  if (isMostly(context, verb, 'engaged')) return why('engaged');
  const goal = interview?.goal;
  if (goal && isRitualGoal(goal) && relativeWeight(prior, verb) >= BOOST_RATIO) {
    return why('goal', { verb, goal });
  }
  // Views of any verb will do here. A single one fades to about 0.95 once another day without
  // views is applied and then no longer counts.
  if (Object.values(stats).some(({ shown }) => shown >= 1)) return why('usage');
  // The last resort: the leaning is put down to the interview if there was one, even with no known
  // goal.
  return interview ? why('interview') : null;
}

function isMostly(
  { stats }: Pick<WhyContext, 'stats'>,
  verb: RitualVerb,
  what: 'engaged' | 'dismissed',
): boolean {
  const { shown, [what]: count } = stats[verb];
  // The minimum comes first and keeps the division away from zero. With 5 shown, 3 engaged are 0.6
  // and just enough.
  return shown >= MIN_VIEWS && count / shown >= MOSTLY;
}
