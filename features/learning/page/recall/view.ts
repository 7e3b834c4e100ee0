// A recall on its card: the question, the answer, and what it was worth.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import type { KeyIdea } from '#base/common/prose/key-ideas.ts';
import { modKeyLabel } from '#base/common/shortcuts.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { daysText } from '#base/page/spans.ts';
import type { IdeaVerdict, Verdict } from '../../common/recall/grade.ts';
import { type McqOption, mcqScore } from '../../common/recall/options.ts';
import { nextRecallReturn } from '../../common/recall/returns.ts';
import type { RecallCard, RecallStage } from '../../common/resurface/ritual-cards.ts';
import { recallQuestionText } from './flow.ts';

const ANSWER_MAX_CHARS = 2000;
const MARKS: Record<Verdict, string> = { got: '✓', partial: '◐', wrong: '✗', missed: '○' };

type Values = Record<string, string | number>;
const say = (key: string, values: Values = {}) =>
  escapeHtml(translate(`resurface.recall.${key}`, values));
const sayFormat = (key: string, values: Values = {}) =>
  escapeHtml(translate(`ritual.recall.${key}`, values));

/** What stands beside the card's name. */
export function renderRecallCard(card: RecallCard, now = Date.now()): string {
  const { active: stage, title, daysAgo, scheduled } = card;
  const meta = say(scheduled ? 'metaScheduled' : 'meta', {
    n: scheduled ? daysAgo : daysText(daysAgo),
  });
  const head = `<p class="dr-card-meta"><b>${escapeHtml(title)}</b> · ${meta}</p>`;
  if (!stage) {
    return `${head}<p class="rc-loading" data-rc-stage="loading"><span class="ui-skel"></span>
      <span class="rc-dot"></span>${say('preparing')}</p>${hint(say('hintSkip'))}`;
  }
  if (stage.unavailable) {
    return `${head}<p class="rc-note" data-rc-stage="unavailable">${say('unavailable')}</p>${hint(say('hintRevealed'))}`;
  }
  if (stage.stage === 'question' || stage.stage === 'grading')
    return head + questionHtml(card, stage);
  return head + outcomeHtml(card, stage, now);
}

function questionHtml(card: RecallCard, stage: RecallStage): string {
  const { format, mcq, mcqFallback, answer, ai } = stage;
  if (format === 'self') {
    const fallback = mcqFallback ? `<p class="rc-note">${sayFormat('mcqFallback')}</p>` : '';
    return `${question(card)}<div class="rc-form" data-rc-stage="question" data-rc-format="self">${fallback}
      <button type="button" class="btn-secondary" data-rc-act="reveal-self">${sayFormat('reveal')}</button>
    </div>${hint(sayFormat('hintSelf'))}`;
  }
  if (format === 'mcq' && mcq) {
    const options = mcq.options.map(
      ({
        id,
        text,
      }) => `<li class="rc-idea rc-tick"><label>${check('mcq', id, mcq.picks.includes(id))}
        <span>${escapeHtml(text)}</span></label></li>`,
    );
    return `${choiceQuestion(card)}<div class="rc-form" data-rc-stage="question" data-rc-format="mcq">
      <ul class="rc-ideas">${options.join('')}</ul>
      <div class="dr-acts"><button type="button" class="btn-secondary" data-rc-act="mcq-submit">${say('submit')}</button>
        ${dontKnowButton(false)}</div></div>${hint(sayFormat('hintMcq'))}`;
  }
  const isGrading = stage.stage === 'grading';
  const disabled = isGrading ? ' disabled' : '';
  const placeholder = say('placeholder');
  return `${question(card)}<div class="rc-form" data-rc-stage="${stage.stage}">
    <textarea class="ctl-field rc-input" data-rc-input rows="4" maxlength="${ANSWER_MAX_CHARS}"
      placeholder="${placeholder}" aria-label="${placeholder}"${disabled}>${escapeHtml(answer)}</textarea>
    <div class="dr-acts">
      <button type="button" class="btn-secondary rc-submit" data-rc-act="submit"${disabled}${isGrading ? ' aria-busy="true"' : ''}>${isGrading ? say('grading') : `${say('submit')} <kbd>${modKeyLabel()} ↵</kbd>`}</button>
      ${dontKnowButton(isGrading)}</div>
    ${ai ? '' : `<p class="rc-note">${say('selfHint')}</p>`}</div>${hint(say('hintAnswer'))}`;
}

function outcomeHtml(card: RecallCard, stage: RecallStage, now: number): string {
  const { result, mcq, reason, dontKnow, onlyOrders, answer } = stage;
  const back = returnLine(stage.nextReviewAt, now);
  const given =
    dontKnow || answer.trim() === ''
      ? ''
      : `<details class="rc-answer"><summary>${say('yourAnswer')}</summary><p>${escapeHtml(answer)}</p></details>`;
  const block = (body: string, format = '') =>
    `<div class="rc-result" data-rc-stage="${stage.stage}"${format}>${body}</div>`;
  const after = hint(say('hintRevealed'));
  if (stage.stage === 'done' && mcq) {
    const { got, total } = mcqScore(mcq.options, mcq.picks);
    const score = `<p class="rc-score"><b>${sayFormat('mcqScore', { x: got, y: total })}</b> ${back}</p>`;
    const options = mcq.options.map((option) => optionHtml(option, mcq.picks, stage.ideas));
    return `${choiceQuestion(card)}${block(`${score}<ul class="rc-ideas">${options.join('')}</ul>`, ' data-rc-format="mcq"')}${after}`;
  }
  if (stage.stage === 'graded' && result) {
    const error =
      result.misconception &&
      `<p class="rc-misconception" data-rc-misconception><b>${say('toFix')}</b> ${escapeHtml(result.misconception)}</p>`;
    const verdicts = new Map(result.ideas.map((verdict) => [verdict.id, verdict]));
    const ideas = stage.ideas.map((idea) => ideaHtml(idea, verdicts.get(idea.id)));
    return `${question(card)}${block(`<p class="rc-score">${scoreText(stage)} ${back}</p>${error || ''}
      ${onlyOrders ? `<p class="rc-note">${say('onlyOrders')}</p>` : ''}
      <ul class="rc-ideas">${ideas.join('')}</ul>${given}`)}${after}`;
  }
  const isDone = stage.stage === 'done';
  const notes = { 'no-ai': 'noAi', failed: 'gradeFailed', chosen: '' }[reason ?? 'chosen'];
  const ideas = stage.ideas.map(
    (
      idea,
    ) => `<li class="rc-idea rc-tick"><label>${check('tick', idea.id, stage.ticks?.includes(idea.id), isDone)}
      <span>${escapeHtml(idea.idea)}</span></label>${sourceButton(idea)}</li>`,
  );
  const buttons = `<div class="dr-acts">
    <button type="button" class="btn-primary" data-rc="remembered">${say('remembered')}</button>
    <button type="button" class="btn-secondary" data-rc="again">${say('again')}</button></div>`;
  return `${question(card)}${block(`${notes ? `<p class="rc-note">${iconHtml('warn')}${say(notes)}</p>` : ''}
    <p class="rc-score">${say('selfCheck')} ${isDone ? back : ''}</p>
    <ul class="rc-ideas">${ideas.join('')}</ul>${isDone ? '' : buttons}${given}`)}
    ${isDone ? after : hint(sayFormat('hintSelf'))}`;
}

function question(card: RecallCard): string {
  return `<blockquote class="rc-question" data-rc-question>${escapeHtml(recallQuestionText(card))}</blockquote>`;
}

function choiceQuestion({ title }: RecallCard): string {
  return `<blockquote class="rc-question" data-rc-question>${sayFormat('mcqQuestion', { title })}</blockquote>`;
}

function dontKnowButton(isDisabled: boolean): string {
  return `<button type="button" class="btn-ghost" data-rc-act="dontknow"${isDisabled ? ' disabled' : ''}>${say('dontKnow')}</button>`;
}

function check(what: 'mcq' | 'tick', id: string, isOn = false, isDisabled = false): string {
  return `<input type="checkbox" class="rc-check" data-rc-${what}="${escapeHtml(id)}"${isOn ? ' checked' : ''}${isDisabled ? ' disabled' : ''}>`;
}

function scoreText({ result, dontKnow }: RecallStage): string {
  const { got, partial, total } = result!;
  if (dontKnow) return `<b>${say('dontKnowSummary', { y: total })}</b>`;
  const score = say(got === 1 ? 'scoreOne' : 'score', { x: got, y: total });
  const half =
    partial > 0
      ? ` <span class="rc-partial-count">${say('partialCount', { n: partial })}</span>`
      : '';
  return `<span class="rc-by">${say('byKivo')}</span> <b>${score}</b>${half}`;
}

function ideaHtml(idea: KeyIdea, given: IdeaVerdict | undefined): string {
  const { verdict, quote } = given ?? { verdict: 'missed' as const, quote: null };
  const words =
    quote && verdict !== 'missed'
      ? `<span class="rc-quote">${say('yourWords', { quote })}</span>`
      : '';
  return `<li class="rc-idea rc-${verdict}" data-rc-idea="${escapeHtml(idea.id)}" data-verdict="${verdict}">
    <span class="rc-verdict"><i aria-hidden="true">${MARKS[verdict]}</i>${say(`verdict.${verdict}`)}</span>
    <span>${escapeHtml(idea.idea)}</span>${sourceButton(idea)}${words}</li>`;
}

function optionHtml(
  { id, text, ok }: McqOption,
  picks: readonly string[],
  ideas: readonly KeyIdea[],
): string {
  const isPicked = picks.includes(id);
  const [look, mark, label] = ok
    ? isPicked
      ? ['got', '✓', 'mcqOk']
      : ['missed', '○', 'mcqMissed']
    : isPicked
      ? ['wrong', '✗', 'mcqDecoyPicked']
      : ['decoy', '·', 'mcqDecoy'];
  const idea = ideas.find((idea) => idea.id === id);
  return `<li class="rc-idea rc-${look}" data-rc-option="${escapeHtml(id)}">
    <span class="rc-verdict"><i aria-hidden="true">${mark}</i>${sayFormat(label!)}</span>
    <span>${escapeHtml(text)}</span>${idea ? sourceButton(idea) : ''}</li>`;
}

function sourceButton({ id, passage }: KeyIdea): string {
  return `<button type="button" class="rc-src" data-rc-passage="${escapeHtml(id)}" title="${escapeHtml(passage)}">${say('source')}</button>`;
}

function returnLine(nextReviewAt: number | null | undefined, now: number): string {
  if (typeof nextReviewAt !== 'number') return '';
  const { days, day } = nextRecallReturn(nextReviewAt, now);
  const date = day.toLocaleDateString(currentLocale(), {
    weekday: 'short',
    day: 'numeric',
    month: 'short',
  });
  const text = say(days === 1 ? 'returnOne' : 'returnMany', { n: days, date });
  return `<span class="rc-return" data-rc-return="${nextReviewAt}">${text}</span>`;
}

function hint(text: string): string {
  return `<p class="dr-card-hint">${text}</p>`;
}
