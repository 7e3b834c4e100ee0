// The conversations in the vault, to go back to.

import './history.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { nameFilter } from '#base/common/prose/letters.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ChatSummary } from '#contract/channels/kivo.ts';
import type { ChatController } from '../controller/types.ts';
import { createNotice } from './notices.ts';

export interface HistoryOptions {
  controller: Pick<ChatController, 'list' | 'openStudio'>;
  /** File of the conversation in view. */
  current(): string | null;
  isBusy(): boolean;
  /** False when it could not be read. */
  onOpen(filename: string): Promise<boolean>;
  /** False when it is still there. */
  onDelete(filename: string): Promise<boolean>;
}

/** Of years of conversations, only as many as somebody scrolls to are drawn. */
const ROWS_AT_ONCE = 100;
/**
 * Further rows are added once less than this is left below the visible part, so that scrolling
 * does not run into the end first.
 */
const NEAR_END_PX = 600;

export type ChatHistory = ReturnType<typeof createHistory>;

export function createHistory(options: HistoryOptions) {
  const { controller, current, isBusy, onOpen, onDelete } = options;
  const dom = createElement(`
    <nav class="kchat-sidebar" data-i18n-aria-label="kivoChat.history">
      <div class="kchat-sidebar-head" data-i18n="kivoChat.history"></div>
      <label class="ctl-field ctl-sm">${iconHtml('search')}<input type="search" class="kchat-sidebar-search" spellcheck="false" data-i18n-placeholder="kivoChat.searchHistory" data-i18n-aria-label="kivoChat.searchHistory"></label>
      <div class="kchat-sidebar-list"></div>
    </nav>`);
  const search = dom.querySelector('input')!;
  const list = dom.querySelector<HTMLElement>('.kchat-sidebar-list')!;
  const { openStudio } = controller;
  // openStudio may be missing from the controller; then there is no button for it.
  if (openStudio) {
    const studio = createElement(
      `<button type="button" class="kchat-studio ui-row" data-i18n-title="kivoChat.studioOpen">${iconHtml('layers')}<span data-i18n="kivoPages.title"></span></button>`,
    );
    studio.addEventListener('click', () => openStudio());
    dom.append(studio);
  }

  // The last list that was read successfully. A failed refresh leaves it alone and only sets
  // isStale, so old conversations stay usable under a notice.
  let chats: readonly ChatSummary[] = [];
  let isStale = false;
  // Number of the newest request, by which refresh recognises answers that come too late.
  let latest = 0;
  // The conversation that could not be opened last; its notice offers to try again.
  let unopened: ChatSummary | null = null;
  /** Of the conversations that match the search. */
  let drawn = 0;

  search.addEventListener('input', () => {
    // A new search starts from the first batch again: render raises zero to ROWS_AT_ONCE. Without
    // this, a list scrolled far down would draw just as many matches.
    drawn = 0;
    list.scrollTop = 0;
    render();
  });
  list.addEventListener('scroll', drawMore, { passive: true });
  // One listener on the list serves all rows, because render replaces them. The retry button of a
  // notice is not inside an element with a filename, so it is passed over here.
  list.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest<HTMLButtonElement>('[data-filename] button');
    const filename = button?.closest<HTMLElement>('[data-filename]')?.dataset.filename;
    if (!button || !filename || isBusy()) return;
    if (button.matches('.kchat-sidebar-del')) void remove(filename);
    else void open(filename);
  });

  async function refresh(): Promise<void> {
    const request = ++latest;
    // A rejected call becomes null and is then treated like an answer that is not ok.
    const answer = await controller.list().catch(() => null);
    // If requests 1 and 2 are both under way, latest is 2, and the answer to 1 is dropped whenever
    // it comes, even when it is a failure.
    if (request !== latest) return;
    isStale = !answer?.ok;
    if (answer?.ok) chats = answer.chats;
    render();
  }

  async function open(filename: string): Promise<void> {
    const isOpened = await onOpen(filename);
    // Success clears an earlier failure. A filename that is no longer in the list leaves null as
    // well, so no notice appears for it.
    unopened = isOpened ? null : (chats.find((chat) => chat.filename === filename) ?? null);
    render();
  }

  async function remove(filename: string): Promise<void> {
    // The place has to be taken before the deletion, while the row is still among the matches.
    const place = shown().findIndex((chat) => chat.filename === filename);
    if (!(await onDelete(filename))) return;
    // Taken out here as well, so that the row disappears even when the refresh after it fails and
    // the old list stays.
    chats = chats.filter((chat) => chat.filename !== filename);
    await refresh();
    const rows = [...list.querySelectorAll<HTMLElement>('.kchat-sidebar-item')];
    // The focus goes to the row that moved up. Of five rows, deleting the third (place 2) focuses
    // the new third; deleting the last (place 4) gives 3, the new last. With no rows left the
    // index is -1, and the search field gets it.
    (rows[Math.min(place, rows.length - 1)] ?? search).focus();
  }

  function shown(): readonly ChatSummary[] {
    const isMeant = nameFilter(search.value.trim());
    // Searches the same text that the row shows, which is the filename when there is no title.
    return chats.filter(({ title, filename }) => isMeant(title || filename));
  }

  function render(): void {
    const matching = shown();
    // Has to be read before the list is filled anew, since the focused row is thrown away with the
    // old markup.
    const focused = document.activeElement?.closest<HTMLElement>('[data-filename]');
    const notice = stateNotice();
    // Never fewer than one batch, and never fewer than before: whoever has scrolled to 300 rows
    // keeps them when the list is drawn again.
    drawn = Math.max(drawn, ROWS_AT_ONCE);
    list.innerHTML = rowsHtml(matching.slice(0, drawn));
    // When nothing could ever be read, the notice already says so, and a text about an empty
    // history would claim something unknown.
    if (matching.length === 0 && !(isStale && chats.length === 0)) {
      const key = search.value.trim() ? 'kivoChat.noMatch' : 'kivoChat.noHistory';
      list.append(createElement(`<p class="kchat-sidebar-empty ui-hint" data-i18n="${key}"></p>`));
    }
    if (notice) list.prepend(notice);
    if (!focused?.dataset.filename) return;
    // Filenames can hold quotes and backslashes, hence the escaping. The focus returns to the
    // row's main button, even if it was on the delete button.
    const row = `[data-filename="${CSS.escape(focused.dataset.filename)}"] .kchat-sidebar-item`;
    list.querySelector<HTMLElement>(row)?.focus({ preventScroll: true });
  }

  function drawMore(): void {
    if (list.scrollHeight - list.scrollTop - list.clientHeight > NEAR_END_PX) return;
    // Goes on where the drawn rows end. With 250 matches and 100 drawn, the batches bring 200 and
    // then 250; after that the slice is empty and nothing changes.
    const more = shown().slice(drawn, drawn + ROWS_AT_ONCE);
    drawn += more.length;
    list.insertAdjacentHTML('beforeend', rowsHtml(more));
  }

  function rowsHtml(rows: readonly ChatSummary[]): string {
    // Creating a formatter is costly, so one serves the whole batch.
    const days = new Intl.DateTimeFormat(currentLocale(), { day: '2-digit', month: '2-digit' });
    return rows.map((chat) => rowHtml(chat, chat.filename === current(), days)).join('');
  }

  function stateNotice(): HTMLElement | null {
    // The failure is held in a constant, so the retry opens the conversation named in this notice
    // even if unopened has changed since. It also goes before a stale list, as there is room for
    // one notice only.
    const failed = unopened;
    if (!failed && !isStale) return null;
    const text = failed
      ? translate('kivoChat.open.failed', { title: failed.title || failed.filename })
      : translate(chats.length > 0 ? 'kivoChat.list.stale' : 'kivoChat.list.unavailable');
    const retry = () => void (failed ? open(failed.filename) : refresh());
    return createNotice(text, [{ key: 'common.retry', onClick: retry }], {
      isUrgent: true,
      className: 'kchat-list-state',
    });
  }

  return {
    dom,
    refresh,
    render,
    focusSearch: () => search.focus(),
    /** Another conversation is in view: what failed before is over. */
    forgetFailure(): void {
      // Clears the state only; a notice already in the list stays until the next render.
      unopened = null;
    },
  };
}

function rowHtml(
  { filename, title, updatedAt }: ChatSummary,
  isCurrent: boolean,
  days: Intl.DateTimeFormat,
): string {
  // Titles are free text and go into markup and an attribute, so they are escaped once here and
  // used in both.
  const name = escapeHtml(title || filename);
  // Formatting an invalid date throws, which would stop the whole list from being drawn. Such a
  // row just has no date.
  const isDated = updatedAt && !Number.isNaN(new Date(updatedAt).getTime());
  const remove = escapeHtml(translate('kivoChat.delete'));
  return `
    <div class="kchat-sidebar-row" data-filename="${escapeHtml(filename)}">
      <button type="button" class="kchat-sidebar-item ui-row ${isCurrent ? 'active on' : ''}" data-filename="${escapeHtml(filename)}">
        <span class="kchat-sidebar-title ui-row-t">${name}</span>
        <span class="kchat-sidebar-date ui-row-m">${isDated ? days.format(updatedAt) : ''}</span>
      </button>
      <button type="button" class="kchat-sidebar-del btn-icon btn-sm" title="${remove}" aria-label="${remove} — ${name}">${iconHtml('close')}</button>
    </div>`;
}
