// What the card for a first text shows, as markup.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { formatShortcut } from '#base/common/shortcuts.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { DUMP_PDF_MAX_BYTES } from '#vault/common/young-vault.ts';
import type { InputError } from '../../common/first-dump/input.ts';
import type { DumpRelation } from '../../common/first-dump/relation.ts';
import { DUMP_STEPS, type DumpStep } from '../../common/first-dump/steps.ts';
import type { CreatedNote } from '../../common/progress.ts';
import type { DumpVisual } from './diagram.ts';
import type { DumpError, DumpProgress, DumpQuestion, DumpResult } from './run.ts';

/**
 * `kind` chooses the body of the card. A running or done card carries the fields of the run right
 * beside it, so the functions below can take them apart directly.
 */
export type DumpCard =
  | { kind: 'hidden' }
  | { kind: 'demo' }
  | { kind: 'idle'; error?: InputError }
  | { kind: 'no-ai'; error?: InputError }
  | ({ kind: 'running'; title: string } & DumpProgress)
  | ({ kind: 'done' } & DumpResult)
  /** `isTyped`: it was the text in the card, and not a file. */
  | { kind: 'error'; error: unknown; isTyped: boolean };

/**
 * Ends up in the class of a button. The plain look, 'ghost', is left out here because it is the
 * default of `button` and no result asks for it.
 */
type Level = 'primary' | 'secondary';

const MIB = 1024 * 1024;
/**
 * Three empty bars for a result that is still awaited, hidden from screen readers, which follow
 * the live line instead.
 */
const SKELETON = `<div class="tf-waiting" aria-hidden="true">${'<span class="ui-skel"></span>'.repeat(3)}</div>`;

const SUBMIT_KEY = `<kbd aria-hidden="true">${escapeHtml(formatShortcut('mod+Enter'))}</kbd>`;

/**
 * Answers markup that is escaped already, values included: escaping it again would show the
 * entities. Text that does not come through here has to be escaped by its caller.
 */
const say = (key: string, values = {}) => escapeHtml(translate(`today.first.${key}`, values));

/** What was typed stands in the card, ready to be changed and sent. */
export function takesText(card: DumpCard): boolean {
  // A finished run takes text again only while something is left for another try.
  if (card.kind === 'done') return Boolean(card.waiting);
  return card.kind === 'idle' || card.kind === 'no-ai' || card.kind === 'error';
}

/** A question, a relation or a drawing stands there. */
export function hasContent(card: DumpCard): boolean {
  // Only these two kinds have the fields read below. A drawing counts once it is a real diagram; a
  // notice about a missing one does not.
  if (card.kind !== 'running' && card.kind !== 'done') return false;
  const isDrawn = card.kind === 'done' && card.visual?.kind === 'diagram';
  return isDrawn || Boolean(card.question || card.relation);
}

/**
 * Only the idle card is marked as a place to drop files. The tabindex of -1 lets a script move the
 * focus to the card without making it a stop for the Tab key.
 */
export function dumpCardMarkup(card: DumpCard): string {
  if (card.kind === 'hidden') return '';
  const attributes =
    card.kind === 'idle' ? `data-file-drop="self" aria-description="${say('drop.label')}"` : '';
  return `<section class="tf-root" data-tf-state="${card.kind}" tabindex="-1" aria-label="${say('aria')}" ${attributes}>${bodyOf(card)}</section>`;
}

function bodyOf(card: Exclude<DumpCard, { kind: 'hidden' }>): string {
  switch (card.kind) {
    case 'idle':
      return inputCard(card.error);
    case 'running':
      return runningCard(card);
    case 'done':
      return doneCard(card);
    case 'error':
      // Anything may have been thrown, so the fields are read as optional: an error without a
      // `kind` is treated as 'other'.
      return errorCard(card.error as Partial<DumpError>, card.isTyped);
    case 'demo':
      return `<p>${say('demo.line')}</p>${acts(button('create', say('demo.create'), 'primary'))}`;
    case 'no-ai':
      return `${heading()}<p role="status">${say('noAi.line')}</p>${textArea(card.error)}${acts(
        button('keep', say('action.keep'), 'primary'),
        button('keys', say('action.keys'), 'secondary'),
        button('demo', say('action.demo')),
        SUBMIT_KEY,
      )}`;
  }
}

function inputCard(error?: InputError): string {
  return `${heading()}
    <p class="tf-hint" id="tf-hint">${say('hint')}</p>
    ${textArea(error)}
    ${acts(button('dump', say('action.dump'), 'primary'), button('pick', say('action.pickPdf')), SUBMIT_KEY)}
    <div class="tf-veil" aria-hidden="true">${say('drop.over')}</div>`;
}

function textArea(error?: InputError): string {
  // The limit is kept in bytes and told in MiB: 5242880 bytes would read as 5.
  const max = DUMP_PDF_MAX_BYTES / MIB;
  // The line for the error is there even without one, only hidden, so that aria-describedby keeps
  // its target. The error's code is the end of its translation key.
  return `<textarea class="ctl-field" rows="4" spellcheck="true" aria-label="${say('input.label')}"
      placeholder="${say('input.placeholder')}" aria-describedby="tf-hint tf-error"
      ${error ? 'aria-invalid="true"' : ''}></textarea>
    <p class="ui-hint err" id="tf-error" role="alert" ${error ? '' : 'hidden'}>${error ? say(`input.${error}`, { max }) : ''}</p>`;
}

/**
 * A refused file or link is not worth the same try again, so its only button is 'again'. Typed
 * text can be retried or kept as it is. An 'other' error also offers 'keys' and 'demo': with typed
 * text that makes four buttons, retry, keep, keys and demo.
 */
function errorCard({ kind = 'other', message }: Partial<DumpError>, isTyped: boolean): string {
  const first = kind === 'input' && !isTyped ? 'again' : 'retry';
  const buttons = [
    button(first, say(`action.${first}`), 'primary'),
    ...(isTyped ? [button('keep', say('action.keep'), 'secondary')] : []),
    ...(kind === 'other' ? ['keys', 'demo'].map((act) => button(act, say(`action.${act}`))) : []),
  ];
  const text = message ? escapeHtml(message) : say('error.nothing');
  return `${heading()}<p role="alert">${text}</p>${isTyped ? textArea() : ''}${acts(...buttons)}`;
}

/**
 * What is found during the run replaces its skeleton at once, with secondary buttons. The third
 * slot stays a skeleton, since the progress carries no drawing.
 */
function runningCard({ title, question, relation, ...progress }: DumpCard & { kind: 'running' }) {
  const active = DUMP_STEPS.find((step) => progress.steps[step].status === 'active');
  // Read out politely as one line for the first active step. The count may be empty and is
  // filtered out before joining, so no separator is left dangling.
  const live = active
    ? [say(`step.${active}`), say('step.status.active'), countOf(active, progress)]
    : [say('running.title')];
  const steps = DUMP_STEPS.map((step) => {
    const { status } = progress.steps[step];
    return `<li data-step="${step}" data-status="${status}">
      <span>${status === 'done' ? iconHtml('check') : ''}${say(`step.${step}`)}</span>
      <span class="ui-unseen">${say(`step.status.${status}`)}</span>
      <small>${countOf(step, progress)}</small></li>`;
  });
  return `<h2>${say('running.title')}</h2>${sourceLine(title)}
    <ol class="tf-steps" aria-label="${say('progress.aria')}">${steps.join('')}</ol>
    <p class="ui-unseen" aria-live="polite">${live.filter(Boolean).join(' · ')}</p>
    ${acts(button('stop', say('action.stop'), 'secondary'))}
    ${results(
      question ? questionCard(question, 'secondary') : SKELETON,
      relation ? relationCard(relation, 'secondary') : SKELETON,
      SKELETON,
    )}`;
}

function countOf(step: DumpStep, { steps, notes }: DumpProgress): string {
  // Once there are notes their number replaces the progress of this step, whatever its status.
  // Other steps show a count only while active and with a known total: 2 of 5 is shown, 0 of 0 is
  // not.
  if (step === 'notes' && notes > 0) return notesText('step.notes', notes);
  const { status, current = 0, total = 0 } = steps[step];
  return status === 'active' && total > 0 ? say('step.progress', { current, total }) : '';
}

function doneCard({ title, words, notes, missingPages: pages, isPlain, ...found }: DumpResult) {
  // A note of the user's own has no question or drawing to report, so it leaves before the notices
  // about missing ones.
  if (found.isOwn) return ownNoteCard(notes, found.relation);
  const { question, relation, visual, waiting, written } = found;
  // `notes` also holds those that were there before: with three notes of which two are new, the
  // headline says two and three buttons follow. With none new, it counts the reused ones.
  const headline =
    written > 0
      ? notesText('done.title', written)
      : escapeHtml(translatePlural('ingest.panel.notionsReused', notes.length));
  // The first result that exists gets the primary button, in the order question, relation,
  // drawing. Without a question but with a relation, the relation is primary and the drawing
  // secondary.
  const level = (isFirst: boolean): Level => (isFirst ? 'primary' : 'secondary');
  return `<h2>${headline}</h2>${words ? wordsLine(title, words) : sourceLine(title)}
    ${pages ? `<p class="tf-hint">${escapeHtml(translate('ocr.panel.missingPages', { pages }))}</p>` : ''}
    ${waiting ? `<p class="tf-hint">${escapeHtml(waiting)}</p>` : ''}
    <div class="tf-notes">${notes.map(openButton).join('')}</div>
    ${results(
      question
        ? questionCard(question, 'primary')
        : notice('question', say(`result.question.${isPlain ? 'skipped' : 'none'}`)),
      relation
        ? relationCard(relation, level(!question))
        : notice('link', say('result.relation.none')),
      visual ? visualCard(visual, level(!question && !relation)) : '',
    )}
    ${acts(waiting ? button('retry', say('action.retry'), 'primary') : '', button('again', say('action.again')))}`;
}

/**
 * Shows a relation if there is one, and says nothing when there is none.
 */
function ownNoteCard(notes: readonly CreatedNote[], relation: DumpRelation | undefined): string {
  return `<h2>${escapeHtml(translatePlural('ingest.drop.inbox.saved', notes.length))}</h2>
    <div class="tf-notes">${notes.map(openButton).join('')}</div>
    ${relation ? results(relationCard(relation, 'primary')) : ''}
    ${acts(button('again', say('action.again')))}`;
}

function results(...slots: string[]): string {
  return `<div class="tf-results" role="group" aria-label="${say('results.aria')}">${slots.join('')}</div>`;
}

function questionCard({ cardId, front }: DumpQuestion, level: Level): string {
  const answer = button('answer', say('result.question.action'), level, { a: cardId });
  return article('question', `<h3>${escapeHtml(front)}</h3>${answer}`);
}

function relationCard(relation: DumpRelation, level: Level): string {
  const { kind, a, b } = relation;
  // The reason of a tension is free text and is escaped here; the other kinds only name a
  // translation key, which `say` escapes.
  const line = kind === 'tension' ? escapeHtml(relation.reason) : say(`result.via.${relation.via}`);
  const act = kind === 'tension' ? 'tension' : 'pair';
  // Both paths travel in data-a and data-b, so the click can be handled without the relation
  // itself.
  const see = button(act, say('result.pair.action'), level, { a: a.path, b: b.path });
  const pair = `<div class="tf-pair">${noteButton(a)}${noteButton(b)}</div>`;
  return article(kind, `${pair}${line && `<p>${line}</p>`}${see}`);
}

function openButton({ path, title }: CreatedNote): string {
  // The title is escaped here because `button` puts its label into the markup as it stands.
  return button('note', escapeHtml(title), 'secondary', { a: path });
}

function noteButton({ path, title }: CreatedNote): string {
  return `<button type="button" data-tf-act="note" data-a="${escapeHtml(path)}">${escapeHtml(title)}</button>`;
}

function visualCard(visual: DumpVisual, level: Level): string {
  if (visual.kind === 'notice') return notice('diagram', say(`result.diagram.${visual.reason}`));
  const { path, title, image } = visual;
  const caption = escapeHtml(title);
  // Without an image the caption and the button still stand. Sizes are rounded to whole pixels,
  // 320.6 to 321, and the caption steps in for an empty alt text.
  const picture =
    image &&
    `<img src="${escapeHtml(image.url)}" width="${Math.round(image.width)}" height="${Math.round(image.height)}" alt="${escapeHtml(image.alt) || caption}" />`;
  const open = button('note', say('result.diagram.action'), level, { a: path });
  return article('diagram', `${picture ?? ''}<p>${caption}</p>${open}`);
}

function notice(kind: string, text: string): string {
  return article(kind, `<p>${text}</p>`);
}

/**
 * `kind` is part of the translation key for the title, while `content` must be finished markup.
 */
function article(kind: string, content: string): string {
  return `<article><div class="tf-kick">${say(`result.${kind}.title`)}</div>${content}</article>`;
}

function heading(): string {
  return `<h2>${say('title')}</h2>`;
}

function sourceLine(title: string): string {
  // Escaped once for both places, the attribute and the text; the title shows in full on hover.
  const text = escapeHtml(title);
  return `<p class="tf-source" title="${text}">${text}</p>`;
}

/** Leads to the text as it was typed. */
function wordsLine(title: string, path: string): string {
  return `<p class="tf-source">${say('done.words')} ${noteButton({ path, title })}</p>`;
}

function notesText(key: string, n: number): string {
  // The key gets One or Many at its end: 'step.notes' with 1 asks for 'step.notesOne', with 4 for
  // 'step.notesMany'.
  return n === 1 ? say(`${key}One`) : say(`${key}Many`, { n });
}

function acts(...buttons: string[]): string {
  return `<div class="tf-acts">${buttons.join('')}</div>`;
}

/**
 * `label` must come escaped, while the values in `data` are escaped here. Each key becomes an
 * attribute, so { a: path } gives data-a.
 */
function button(act: string, label: string, level: Level | 'ghost' = 'ghost', data = {}): string {
  const attributes = Object.entries<string>(data).map(
    ([key, value]) => `data-${key}="${escapeHtml(value)}"`,
  );
  return `<button type="button" class="btn-${level}" data-tf-act="${act}" ${attributes.join(' ')}>${label}</button>`;
}
