// Decides about what Orvane proposes, on the card itself. Nothing is written without a click.

import { decideRoutineCard } from '#features/memory/page/identity/card-runner.ts';
import type {
  ActionQueueCard,
  ExtTaskCard,
  IdentityCard,
  MemoryRuleCard,
  RecallCard,
  ResurfaceCard,
  ReviewDueCard,
} from '../../common/resurface/ritual-cards.ts';
import { applyExtTaskChoice } from './cards/ext-task.ts';
import { applyIdentityCard, undecidedLines } from './cards/identity.ts';
import { decideMemoryRule, markEpisodesDistilled } from './cards/memory-rule.ts';
import { snoozeReview } from './cards/review-due.ts';
import type { RitualAction } from './telemetry.ts';

/** What a decision does to the ritual. */
export interface CardDesk {
  /** Keeps the deck as it is now, and draws the card again if it is still on screen. */
  settle(card: ResurfaceCard): void;
  /** Unless the user has gone on meanwhile. */
  advance(card: ResurfaceCard): void;
  skip(): void;
  track(action: RitualAction): void;
  openNote(path: string): void;
}

export function createDecisions(desk: CardDesk) {
  /** Of the identity card, by line. */
  const lines = new Map<string, string>();
  /** Cards and actions whose decision is being written. */
  const busy = new Set<unknown>();

  async function once(key: unknown, decide: () => Promise<void>): Promise<void> {
    if (busy.has(key)) return;
    busy.add(key);
    try {
      await decide();
    } finally {
      busy.delete(key);
    }
  }

  function applyIdentity(card: IdentityCard): Promise<void> {
    return once('identity', async () => {
      if (card.resolved) return;
      for (const key of undecidedLines(card, lines)) {
        lines.set(key, key.includes(':removed:') ? 'keep' : 'accept');
      }
      try {
        const { ok, condenseFailed, error } = await applyIdentityCard(card, lines);
        card.resolved = ok ? 'applied' : 'failed';
        card.condenseFailed = [...condenseFailed];
        if (!ok) console.warn('[daily-resurface] identity write refused:', error);
        if (ok && card.origin === 'episodes' && card.distillUpTo) {
          void markEpisodesDistilled(card.distillUpTo);
        }
      } catch (error) {
        console.warn('[daily-resurface] identity apply failed:', error);
        card.resolved = 'failed';
      }
      desk.settle(card);
    });
  }

  function decideAction(card: ActionQueueCard, id: string, accept: boolean): Promise<void> {
    return once(id, async () => {
      if (card.decided?.[id]) return;
      const isDone = await decideRoutineCard(id, accept).catch(() => false);
      const outcome = isDone ? (accept ? 'accepted' : 'refused') : 'failed';
      card.decided = { ...card.decided, [id]: outcome };
      desk.settle(card);
    });
  }

  function decideRule(card: MemoryRuleCard, accept: boolean): Promise<void> {
    return once(card, async () => {
      if (card.resolved) return;
      const isDone = await decideMemoryRule(card, accept).catch(() => false);
      card.resolved = isDone ? (accept ? 'accepted' : 'refused') : 'failed';
      desk.settle(card);
    });
  }

  function decideTask(card: ExtTaskCard, choice: 'done' | 'postpone' | 'left'): Promise<void> {
    return once(card, async () => {
      if (card.resolved) return;
      card.resolved = await applyExtTaskChoice(card, choice);
      desk.settle(card);
    });
  }

  function decideReview(card: ReviewDueCard, choice: string): void {
    if (card.resolved) return;
    card.resolved = choice === 'later' ? 'later' : 'opened';
    desk.settle(card);
    if (choice === 'later') snoozeReview(card.path);
    else desk.openNote(card.path);
  }

  function answerSimpleRecall(card: RecallCard, answer: 'remembered' | 'again'): void {
    if (!card.revealed || card.resolved) return;
    card.resolved = answer;
    desk.track(answer);
    desk.settle(card);
  }

  function pressIdentity(card: IdentityCard, { iddecide, idkey, idglobal }: DOMStringMap): void {
    if (card.resolved) return;
    if (idglobal === 'acceptAll') void applyIdentity(card);
    else if (idglobal === 'ignore') {
      card.resolved = 'ignored';
      desk.settle(card);
      desk.skip();
    } else if (iddecide && idkey) {
      lines.set(idkey, iddecide);
      if (undecidedLines(card, lines).length === 0) void applyIdentity(card);
      else desk.settle(card);
    }
  }

  return {
    lines,
    /** True when the button was a decision. */
    press(card: ResurfaceCard, { dataset }: HTMLElement): boolean {
      const { iddecide, idglobal, xt, aq, aqid, rv, mr, rc } = dataset;
      if (!(iddecide ?? idglobal ?? xt ?? aq ?? rv ?? mr ?? rc)) return false;
      if (card.empty) return true;
      if (card.kind === 'identity') pressIdentity(card, dataset);
      else if (card.kind === 'ext-task') void decideTask(card, xt as 'done' | 'postpone' | 'left');
      else if (card.kind === 'action-queue') void decideAction(card, aqid!, aq === 'accept');
      else if (card.kind === 'review-due') decideReview(card, rv!);
      else if (card.kind === 'memory-rule') void decideRule(card, mr === 'accept');
      else if (card.kind === 'recall' && !card.active) {
        answerSimpleRecall(card, rc as 'remembered' | 'again');
      }
      return true;
    },

    /** What Act does on a proposal; false for other cards. */
    act(card: ResurfaceCard): boolean {
      if (card.empty) return false;
      if (card.kind === 'identity') {
        if (card.resolved) desk.advance(card);
        else void applyIdentity(card);
      } else if (card.kind === 'memory-rule') {
        if (card.resolved) desk.advance(card);
        else void decideRule(card, true).then(() => desk.advance(card));
      } else if (card.kind === 'action-queue') {
        const open = card.actions.filter(({ id }) => !card.decided?.[id]);
        if (open.length === 0) desk.advance(card);
        else void acceptInTurn(card, open);
      } else return false;
      return true;
    },
  };

  async function acceptInTurn(card: ActionQueueCard, open: ActionQueueCard['actions']) {
    for (const { id } of open) await decideAction(card, id, true);
  }
}
