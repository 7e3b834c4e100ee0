// Picks notes, and has a model make cards from them.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { messageOf } from '#base/common/message-of.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { registerTransientOverlay } from '#base/ui/overlays.ts';
import { type LlmError, llmFailureMessage } from '#features/models/page/client.ts';
import { noteOrSourceName } from '#vault/common/sources/names.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { addToGeneratedDeck, getFlashcardDeck } from '../decks.ts';
import { type CardModel, generateFlashcardsForNotes } from '../generation.ts';
import { type NoteAccess, notesFound, type PickedNote } from './note-access.ts';

const DECK_ID = 'manual-selection';
const CARDS_PER_NOTE = 3;
/** Nobody reads more: a search finds the rest. */
const SHOWN_NOTES = 200;

export interface NotePickerOptions {
  notes: NoteAccess;
  complete: CardModel['complete'];
  isOnTop(): boolean;
  onMade(deckId: string): void;
  onClose(): void;
}

export function openNotePicker({ notes, complete, isOnTop, onMade, onClose }: NotePickerOptions) {
  const dom = createElement(PICKER_HTML);
  const find = <Kind extends HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`.fr-notepick-${name}`)!;
  const search = find<HTMLInputElement>('search');
  const [list, counter, progress, actions] = [
    ...[find('list'), find('counter'), find('progress'), find('actions')],
  ] as [HTMLElement, HTMLElement, HTMLElement, HTMLElement];
  const generate = find<HTMLButtonElement>('generate');
  const ticked = new Set<string>();
  let known: readonly PickedNote[] = [];
  let isRunning = false;
  let isClosed = false;

  document.body.append(dom);
  const forgetOverlay = registerTransientOverlay({ el: dom, close });
  void load();

  async function load(): Promise<void> {
    search.disabled = true;
    list.ariaBusy = 'true';
    list.replaceChildren(
      textElement('li', 'fr-notepick-empty', translate('flashcards.add.loading')),
    );
    try {
      known = await notes.list();
    } catch {
      const alert = textElement('li', 'fr-notepick-empty', translate('flashcards.add.loadFailed'));
      alert.role = 'alert';
      const retry = createElement(
        '<li><button type="button" class="btn-secondary" data-retry data-i18n="common.retry"></button></li>',
      );
      list.replaceChildren(alert, retry);
      if (!isClosed) retry.querySelector('button')!.focus();
      return;
    } finally {
      list.ariaBusy = 'false';
    }
    search.disabled = false;
    showNotes();
    if (!isClosed && isOnTop()) search.focus();
  }

  function showNotes(): void {
    const found = notesFound(known, search.value);
    list.innerHTML = found.slice(0, SHOWN_NOTES).map(rowHtml).join('');
    if (found.length > 0) return;
    list.append(textElement('li', 'fr-notepick-empty', translate('flashcards.add.noResults')));
  }

  function rowHtml({ path, title }: PickedNote): string {
    const isTicked = ticked.has(path) ? ' checked' : '';
    return `<li><label class="fr-notepick-item">
      <input type="checkbox" data-path="${escapeHtml(path)}"${isTicked}>
      <span class="fr-notepick-title">${escapeHtml(title)}</span>
      <span class="ui-sub fr-notepick-path">${escapeHtml(path)}</span></label></li>`;
  }

  function count(): void {
    const n = ticked.size;
    counter.textContent =
      n === 0
        ? translate('flashcards.add.counter.zero')
        : translate('flashcards.add.counter', { n, max: CARDS_PER_NOTE * n });
    generate.disabled = n === 0;
  }

  function showProgress(done: number, total: number): void {
    progress.querySelector('p')!.textContent = translate('flashcards.add.progress', {
      done,
      total,
    });
    progress
      .querySelector<HTMLElement>('.ui-progress')!
      .style.setProperty('--value', String(done / total));
  }

  function setRunning(runs: boolean): void {
    isRunning = runs;
    progress.hidden = !runs;
    search.hidden = list.hidden = actions.hidden = runs;
  }

  async function run(): Promise<void> {
    if (isRunning || isClosed || ticked.size === 0) return;
    setRunning(true);
    showProgress(0, ticked.size);
    try {
      const made = await generateFromNotes([...ticked], { notes, complete }, showProgress);
      if (isClosed) return;
      close();
      if (made > 0) {
        eventBus.emit('toast:success', { message: translate('flashcards.add.done', { n: made }) });
        if (getFlashcardDeck(DECK_ID)?.cards.length) onMade(DECK_ID);
      } else eventBus.emit('toast:info', { message: translate('flashcards.add.none') });
    } catch (error) {
      if (isClosed) return;
      setRunning(false);
      generate.textContent = translate('common.retry');
      generate.focus();
      eventBus.emit('toast:error', {
        message: translate('flashcards.add.failed'),
        sub: messageOf(error),
        duration: 8000,
      });
    }
  }

  function close(): void {
    if (isClosed) return;
    isClosed = true;
    dom.remove();
    forgetOverlay();
    onClose();
  }

  search.addEventListener('input', showNotes);
  search.addEventListener('keydown', ({ key, isComposing }) => {
    if (key === 'Enter' && !isComposing) list.querySelector('input')?.click();
  });
  list.addEventListener('change', ({ target }) => {
    const { checked, dataset } = target as HTMLInputElement;
    if (checked) ticked.add(dataset.path!);
    else ticked.delete(dataset.path!);
    count();
  });
  dom.addEventListener('click', ({ target }) => {
    const pressed = target as Element;
    if (pressed.closest('[data-retry]')) void load();
    else if (pressed.closest('button') === generate) void run();
    else if (
      pressed.closest('.ctl-close, .fr-notepick-cancel') ||
      pressed.matches('.tx-backdrop')
    ) {
      close();
    }
  });
  count();
  return { close };
}

/** How many cards are new. Rejects, in the user's words, when there are none for a failure. */
async function generateFromNotes(
  paths: readonly string[],
  { notes, complete }: Pick<NotePickerOptions, 'notes' | 'complete'>,
  onProgress: (done: number, total: number) => void,
): Promise<number> {
  const read = [];
  for (const path of paths) {
    const content = await notes.read(path).catch(() => null);
    if (content) read.push({ path, title: noteOrSourceName(path), content });
  }
  const errors: unknown[] = [];
  const lang = readProfilePreferences().outputLanguage;
  const cards = await generateFlashcardsForNotes(
    read,
    { complete, onError: (error) => errors.push(error) },
    { max: CARDS_PER_NOTE, lang, onProgress },
  );
  if (errors.length > 0 && cards.length === 0) {
    const failure = llmFailureMessage(errors[0] as LlmError, lang);
    throw new Error(`${failure}\n${translate('flashcards.add.recovery')}`);
  }
  if (cards.length === 0) return 0;
  if (errors.length > 0) {
    eventBus.emit('toast:info', { message: translate('flashcards.add.partial') });
  }
  const isStored = addToGeneratedDeck({
    deckId: DECK_ID,
    deckTitle: translate('flashcards.add.deckTitle'),
    cards,
  });
  if (!isStored) throw new Error(translate('flashcards.add.notStored'));
  return cards.length;
}

const PICKER_HTML = `<div class="tx-modal-root fr-notepick-root on">
  <div class="tx-backdrop"></div>
  <div class="tx-modal fr-notepick-modal" role="dialog" aria-modal="true" data-i18n-aria-label="flashcards.add.aria">
    <header class="tx-head"><span class="tx-title" data-i18n="flashcards.add.tag"></span>
      <button type="button" class="ctl-close" data-i18n-aria-label="common.close">${iconHtml('close')}</button></header>
    <input type="search" class="ctl-field fr-notepick-search"
      data-i18n-placeholder="flashcards.add.searchPlaceholder" data-i18n-aria-label="flashcards.add.searchPlaceholder">
    <ul class="fr-notepick-list"></ul>
    <div class="fr-notepick-progress" hidden><div class="ui-progress"></div><p role="status"></p></div>
    <footer class="tx-foot fr-notepick-actions">
      <span class="fr-notepick-counter"></span>
      <button type="button" class="btn-ghost fr-notepick-cancel" data-i18n="common.cancel"></button>
      <button type="button" class="btn-primary fr-notepick-generate" data-i18n="flashcards.add.generate"></button>
    </footer>
  </div>
</div>`;
