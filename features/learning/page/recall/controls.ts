// The hands on a recall: its field, its boxes and buttons, and what Act does there.

import type { RecallCard } from '../../common/resurface/ritual-cards.ts';
import {
  finishSelfCheck,
  type RecallContext,
  recallDontKnow,
  revealSelfCheck,
  startRecallQuestion,
  submitRecallAnswer,
  submitRecallMcq,
} from './flow.ts';

/** Each time the card is drawn. */
export function wireRecallCard(dom: HTMLElement, card: RecallCard, context: RecallContext): void {
  void startRecallQuestion(card, context);
  const field = dom.querySelector<HTMLTextAreaElement>('[data-rc-input]');
  field?.addEventListener('input', () => {
    if (card.active) card.active.answer = field.value;
  });
  field?.addEventListener('change', context.persist);
  field?.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey)) return;
    event.preventDefault();
    void submitRecallAnswer(card, context);
  });

  dom.addEventListener('change', ({ target }) => {
    const { rcTick, rcMcq } = (target as HTMLElement).dataset;
    const stage = card.active;
    if (!stage || (rcTick === undefined && rcMcq === undefined)) return;
    const ids = (name: string) =>
      [...dom.querySelectorAll<HTMLInputElement>(`[data-rc-${name}]:checked`)].map(
        ({ dataset }) => dataset[name === 'tick' ? 'rcTick' : 'rcMcq']!,
      );
    if (rcTick !== undefined) stage.ticks = ids('tick');
    else if (stage.mcq) stage.mcq.picks = ids('mcq');
    context.persist();
  });

  dom.addEventListener('click', (event) => {
    const button = (event.target as Element).closest<HTMLElement>('button');
    if (!button) return;
    const { rc, rcAct, rcPassage } = button.dataset;
    if (rcAct) event.stopPropagation();
    if (rcAct === 'submit') void submitRecallAnswer(card, context);
    else if (rcAct === 'reveal-self') revealSelfCheck(card, context);
    else if (rcAct === 'mcq-submit') submitRecallMcq(card, context);
    else if (rcAct === 'dontknow') {
      if (card.active?.stage === 'question') recallDontKnow(card, context);
    } else if (rc === 'remembered' || rc === 'again') finishSelfCheck(card, rc, context);
    else if (rcPassage !== undefined && isAnswered(card)) {
      const idea = card.active!.ideas.find(({ id }) => id === rcPassage);
      if (idea) context.openPassage(card.path, idea.passage);
    }
  });
}

function isAnswered({ active }: RecallCard): boolean {
  return active !== undefined && active.stage !== 'question' && active.stage !== 'grading';
}

/** True when the ritual may go on. */
export function recallAct(dom: HTMLElement, card: RecallCard, context: RecallContext): boolean {
  const stage = card.active;
  if (!stage) {
    void startRecallQuestion(card, context);
    return false;
  }
  if (stage.unavailable || stage.stage === 'graded' || stage.stage === 'done') return true;
  if (stage.stage !== 'question') return false;
  if (stage.format === 'self') revealSelfCheck(card, context);
  else if (stage.mcq) {
    if (stage.mcq.picks.length > 0) submitRecallMcq(card, context);
    else dom.querySelector<HTMLElement>('[data-rc-mcq]')?.focus();
  } else if (stage.answer.trim() !== '') void submitRecallAnswer(card, context);
  else dom.querySelector<HTMLElement>('[data-rc-input]')?.focus();
  return false;
}
