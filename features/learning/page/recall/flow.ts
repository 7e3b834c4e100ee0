// A recall from its question to the day on which it comes back.

import { translate } from '#base/page/i18n.ts';
import type { RecallFormat } from '../../common/profile/profile.ts';
import { isTrivialAnswer } from '../../common/recall/answers.ts';
import { allMissedGrade, recallQuality } from '../../common/recall/grade.ts';
import { buildMcqOptions, MIN_DISTRACTORS, mcqScore } from '../../common/recall/options.ts';
import { tickQuality } from '../../common/recall/returns.ts';
import type { RecallCard, RecallStage } from '../../common/resurface/ritual-cards.ts';
import type { SrGrade } from '../../common/schedule.ts';
import type { RecallServices } from './services.ts';

/** The ideas of a model are not awaited longer. */
const QUESTION_WAIT_MS = 12_000;

export interface RecallContext {
  services: RecallServices;
  format: RecallFormat;
  /** Keeps what was done. */
  persist(): void;
  /** Draws the card again, if it is still the one on screen. */
  rerender(): void;
  track(action: 'remembered' | 'again'): void;
  openPassage(path: string, passage: string): void;
}

const loading = new WeakSet<RecallCard>();

/** Once for a card, until it has its question. */
export async function startRecallQuestion(card: RecallCard, context: RecallContext): Promise<void> {
  if (card.active || loading.has(card)) return;
  loading.add(card);
  try {
    const { services } = context;
    const { path, title } = card;
    const ai = await services.aiAvailable().catch(() => false);
    const late = new Promise<'late'>((resolve) => setTimeout(resolve, QUESTION_WAIT_MS, 'late'));
    const first = await Promise.race([services.loadIdeas(path, title).catch(() => null), late]);
    const found =
      first === 'late'
        ? await services.loadIdeas(path, title, { offline: true }).catch(() => null)
        : first;
    const base = { stage: 'question', question: null, ideas: [], ai, answer: '' } as const;
    const stage: RecallStage = found
      ? {
          ...base,
          question: found.question,
          ideas: found.ideas,
          ...(await formatOf(card, found.ideas, context)),
        }
      : { ...base, unavailable: true };
    if (card.active) return;
    card.active = stage;
    context.persist();
    context.rerender();
  } finally {
    loading.delete(card);
  }
}

async function formatOf(
  { path }: RecallCard,
  ideas: RecallStage['ideas'],
  { services, format }: RecallContext,
): Promise<Pick<RecallStage, 'format' | 'mcq' | 'mcqFallback'>> {
  if (format === 'typed') return {};
  if (format === 'self') return { format };
  const distractors = await services.loadDistractors(path, ideas).catch(() => []);
  if (distractors.length < MIN_DISTRACTORS) return { format: 'self', mcqFallback: true };
  return { format, mcq: { options: buildMcqOptions(ideas, distractors, path), picks: [] } };
}

export function recallQuestionText({ title, active }: RecallCard): string {
  return active?.question ?? translate('resurface.recall.templateQuestion', { title });
}

export async function submitRecallAnswer(card: RecallCard, context: RecallContext): Promise<void> {
  const stage = card.active;
  if (stage?.stage !== 'question' || stage.unavailable) return;
  const question = recallQuestionText(card);
  if (isTrivialAnswer(stage.answer, question)) {
    recallDontKnow(card, context);
    return;
  }
  card.active = { ...stage, stage: 'grading' };
  context.persist();
  context.rerender();
  const { ideas, answer } = stage;
  const outcome = await context.services.grade({ question, ideas, answer });
  if (card.active?.stage !== 'grading') return;
  if (outcome.kind === 'trivial') recallDontKnow(card, context, outcome.onlyOrders);
  else if (outcome.kind === 'graded') {
    const { result } = outcome;
    finish(card, context, recallQuality(result), { stage: 'graded', result });
  } else {
    card.revealed = true;
    card.active = { ...stage, stage: 'selfcheck', reason: outcome.reason, ticks: [] };
    context.persist();
    context.rerender();
  }
}

export function recallDontKnow(
  card: RecallCard,
  context: RecallContext,
  onlyOrders?: true | undefined,
): void {
  if (!card.active || card.active.unavailable) return;
  const result = allMissedGrade(card.active.ideas);
  const orders = onlyOrders && { onlyOrders };
  finish(card, context, 1, { stage: 'graded', result, dontKnow: true, ...orders });
}

export function revealSelfCheck(card: RecallCard, context: RecallContext): void {
  if (card.active?.stage !== 'question' || card.active.unavailable) return;
  card.revealed = true;
  card.active = { ...card.active, stage: 'selfcheck', reason: 'chosen', ticks: [] };
  context.persist();
  context.rerender();
}

export function submitRecallMcq(card: RecallCard, context: RecallContext): void {
  const { stage, mcq } = card.active ?? {};
  if (stage !== 'question' || !mcq || mcq.picks.length === 0) return;
  const { got, total } = mcqScore(mcq.options, mcq.picks);
  finish(card, context, tickQuality(got, total), { stage: 'done' });
}

/** Without a tick, "I remembered" means all of it. */
export function finishSelfCheck(
  card: RecallCard,
  answer: 'remembered' | 'again',
  context: RecallContext,
): void {
  if (card.active?.stage !== 'selfcheck') return;
  const { ideas, ticks = [] } = card.active;
  if (answer === 'again') {
    finish(card, context, 1, { stage: 'done' });
    return;
  }
  const recalled = ticks.length > 0 ? ticks : ideas.map(({ id }) => id);
  const quality = tickQuality(recalled.length, ideas.length);
  finish(card, context, quality, { stage: 'done', ticks: recalled });
}

function finish(
  card: RecallCard,
  context: RecallContext,
  quality: SrGrade,
  outcome: Partial<RecallStage>,
): void {
  const nextReviewAt = context.services.schedule(card.path, quality, card.daysAgo);
  card.revealed = true;
  card.resolved = quality >= 3 ? 'remembered' : 'again';
  context.track(card.resolved);
  card.active = { ...card.active!, ...outcome, quality, nextReviewAt };
  context.persist();
  context.rerender();
}
