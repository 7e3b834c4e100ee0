// The end of a review or a quiz: the figure first, then what it is made of.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { quizScoreText } from '../../common/quiz/marks.ts';
import { SR_GRADES } from '../../common/schedule.ts';
import { countRatings, type ReviewSession } from './session.ts';

export type SummaryMode = 'completed' | 'quiz' | 'empty';

export function summaryHtml(mode: SummaryMode, session: ReviewSession): string {
  const body = { completed: completedHtml, quiz: quizHtml, empty: emptyHtml }[mode](session);
  const again = mode === 'quiz' ? 'quiz.summary.again' : 'flashcards.summary.again';
  const next =
    mode === 'completed' ? 'flashcards.summary.next' : 'flashcards.emptySession.pickAnother';
  const hasAgain = mode === 'quiz' || countRatings(session) > 0;
  const button = (name: string, look: string, key: string) =>
    `<button type="button" class="${look} fr-sum-${name}">${say(key)}</button>`;
  return `<div class="fr-sum">${body}</div>
    <div class="fr-controls">
      ${button('close', 'btn-primary', 'flashcards.summary.close')}
      ${button('next', 'btn-secondary', next)}
      ${hasAgain ? button('again', 'btn-ghost', again) : ''}
    </div>`;
}

function completedHtml(session: ReviewSession): string {
  const { graduated, counts, xpAwarded } = session;
  const grades = (['easy', 'correct', 'hard', 'forgot'] as const).map((grade) => {
    const text = say(`flashcards.summary.${grade}`, counts[SR_GRADES[grade]]);
    return `<li><i class="ui-dot fr-${grade}"></i>${text}</li>`;
  });
  const plural = (key: string, n: number) => escapeHtml(translatePlural(key, n));
  return `<h2>${say('flashcards.summary.bravo')}</h2>
    <p class="fr-figure">${graduated.size}</p>
    <p>${plural('flashcards.summary.memorized', graduated.size)}</p>
    <ul class="fr-counts">${grades.join('')}</ul>
    <p class="fr-sum-meta">${plural('flashcards.summary.total', countRatings(session))}</p>
    ${xpAwarded > 0 ? `<p class="fr-sum-meta">${say('flashcards.summary.xp', xpAwarded)}</p>` : ''}`;
}

function quizHtml({ quiz: { right, answered } }: ReviewSession): string {
  const missed = answered - right;
  return `<h2>${say('quiz.summary.title')}</h2>
    <p class="fr-figure fr-quiz-score">${quizScoreText(right, answered)}</p>
    <p>${missed === 0 ? say('quiz.summary.perfect') : say('quiz.summary.missed', missed)}</p>
    <p class="tx-status fr-sum-saved" role="status"></p>`;
}

function emptyHtml(): string {
  return `<h2>${say('flashcards.emptySession.title')}</h2>
    <p>${say('flashcards.emptySession.body')}</p>
    <p class="fr-sum-meta">${say('flashcards.emptySession.hint')}</p>`;
}

function say(key: string, n?: number): string {
  return escapeHtml(translate(key, n === undefined ? {} : { n }));
}
