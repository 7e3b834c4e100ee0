// Cards that take their time: they join the deck while it is played, behind the one on screen.

import { readActionQueue } from '#features/memory/page/identity/queue.ts';
import type { ActionQueueCard, LateCard } from '../../common/resurface/ritual-cards.ts';
import { buildExtTaskCard } from './cards/ext-task.ts';
import { identityCardPass, markColdStartShown } from './cards/identity.ts';
import { memoryDistillPass, memoryRuleCard } from './cards/memory-rule.ts';
import { type LensSignals, pickModelLensForDay } from './cards/model-lens.ts';
import { buildReviewDueCard } from './cards/review-due.ts';

/** `offer` answers whether the card was taken. Nothing here fails the ritual. */
export function askForLateCards(lens: LensSignals, offer: (card: LateCard) => boolean): void {
  const ask = async (name: string, made: Promise<LateCard | null>) => {
    try {
      const card = await made;
      return card !== null && offer(card);
    } catch (error) {
      console.warn(`[daily-resurface] ${name} failed:`, error);
      return false;
    }
  };
  void ask('model-lens pick', pickModelLensForDay(lens));
  void ask('ext-task card', buildExtTaskCard());
  void ask('review-due card', buildReviewDueCard());
  void ask('rule card', memoryRuleCard());
  void ask('identity pass', identityCardPass()).then((isTaken) => {
    if (!isTaken) void ask('identity pass', memoryDistillPass());
  });
}

/** The routines that wait for a yes; null when there are none. */
export function actionQueueCard(): ActionQueueCard | null {
  const actions = readActionQueue().map(({ id, title, trigger, steps }) => ({
    id,
    title,
    trigger,
    steps,
  }));
  return actions.length > 0 ? { kind: 'action-queue', empty: false, actions } : null;
}

/** The first offer to a new user is made once, and only counts when it was seen. */
export function noteInserted(card: LateCard): void {
  if (card.kind === 'identity' && card.coldStart) markColdStartShown();
}
