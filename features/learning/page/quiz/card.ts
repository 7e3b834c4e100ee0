// What stands in a note in place of a quiz: its title, and the ways to take it and to review it.

import './card.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { QuizSource } from '#features/editor/page/blocks/runtimes.ts';
import { type QuizDeck, quizDeckState, quizFromBlock } from '../../common/quiz/deck.ts';
import { getFlashcardDeck } from '../decks.ts';
import { fireSrOpen } from '../reviews.ts';
import { onQuizStored, syncQuizDeck } from './decks.ts';

export function renderQuizCard({ path, ...quiz }: QuizSource): HTMLElement {
  const { parsed, deck } = quizFromBlock({ source: path, ...quiz });
  const tag = translate('quiz.card.tag');
  const card = createElement(`<div class="qz-card" data-quiz-card role="group">
    <div class="qz-head">
      <span class="qz-tag">${iconHtml('question')}${escapeHtml(tag)}</span>
      <span class="qz-count"></span><span class="qz-status"></span>
    </div>
  </div>`);
  if (!parsed.ok || !deck) {
    const { code, line } = parsed.ok ? { code: 'empty', line: 1 } : parsed.error;
    card.dataset.quizState = 'invalid';
    card.ariaLabel = tag;
    card.append(...faultOf(quiz.body, code, line));
    return card;
  }
  card.ariaLabel = `${tag} · ${deck.deckTitle}`;
  card.querySelector('.qz-count')!.textContent = translatePlural(
    'quiz.card.count',
    deck.cards.length,
  );
  card.insertAdjacentHTML(
    'beforeend',
    `<div class="qz-title">${escapeHtml(deck.deckTitle)}</div>
    <div class="qz-actions">
      <button type="button" class="btn-secondary qz-btn qz-run" data-quiz-action="run">${escapeHtml(translate('quiz.card.run'))}</button>
      <button type="button" class="btn-ghost qz-btn qz-add" data-quiz-action="add"></button>
    </div>`,
  );
  followDeck(card, deck);
  return card;
}

function followDeck(card: HTMLElement, deck: QuizDeck): void {
  const { deckId } = deck;
  const status = card.querySelector('.qz-status')!;
  const add = card.querySelector('.qz-add')!;
  let wasShown = false;

  function refresh(): ReturnType<typeof quizDeckState> {
    const state = quizDeckState(getFlashcardDeck(deckId), deck);
    card.dataset.quizState = state;
    status.textContent = state === 'absent' ? '' : translate(`quiz.card.status.${state}`);
    add.textContent = translate(`quiz.card.add.${state}`);
    return state;
  }

  function sync(): boolean {
    if (refresh() === 'synced' || syncQuizDeck(deck)) return true;
    eventBus.emit('toast:error', { message: translate('quiz.card.syncFailed') });
    return false;
  }

  card.addEventListener('click', (event) => {
    const action = (event.target as Element).closest<HTMLElement>('[data-quiz-action]');
    if (!action) return;
    event.preventDefault();
    event.stopPropagation(); // a click in a note begins to edit it
    const before = refresh();
    if (action.dataset.quizAction === 'run') {
      if (sync()) fireSrOpen({ deckId, mode: 'quiz' });
    } else if (before === 'synced') fireSrOpen({ deckId, mode: 'review' });
    else if (sync()) {
      const message =
        before === 'outdated'
          ? translate('quiz.card.updated')
          : translate('quiz.card.added', { n: deck.cards.length });
      eventBus.emit('toast:success', { message });
    }
  });
  const unsubscribe = onQuizStored(() => {
    if (wasShown && !card.isConnected) unsubscribe();
    else refresh();
    wasShown ||= card.isConnected;
  });
  refresh();
}

function faultOf(body: string, code: string, line: number): HTMLElement[] {
  const lines = body
    .split('\n')
    .map((text, at) => (at === line - 1 ? `<mark>${escapeHtml(text)}</mark>` : escapeHtml(text)));
  return [
    createElement(`<div class="qz-error" role="alert">
      <strong>${escapeHtml(translate('quiz.card.invalid', { line }))}</strong>
      ${escapeHtml(translate(`quiz.error.${code}`))}
    </div>`),
    createElement(`<pre class="qz-src">${lines.join('\n')}</pre>`),
  ];
}
