// The search field of a published site, and the hits below it.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { part } from './parts.ts';
import { LEAST_QUERY, type SearchEntry, type SearchHit, searchSiteNotes } from './search.ts';
import { createNoteTextLoader } from './text-loader.ts';

const SEARCH_RENDER_DELAY_MS = 80;
const CLOSE_MS = 120;

export interface SearchBoxOptions {
  entries: readonly SearchEntry[];
  readText(id: string): Promise<string>;
  openNote(id: string): void;
}

export function createSearchBox({ entries, readText, openNote }: SearchBoxOptions): HTMLElement {
  const dom = createElement(`<div class="zrw-search" data-zrw="searchbox" role="search">
    <label class="ctl-field"><span class="zrw-search-ico">${iconHtml('search')}</span><input
      type="search" aria-controls="zrw-hits" class="zrw-search-input" data-zrw="search" autocomplete="off" spellcheck="false"
      data-i18n-placeholder="webReader.search.placeholder" data-i18n-aria-label="webReader.search.aria"></label>
    <div class="zrw-results ctl-menu" data-zrw="results" hidden>
      <div class="zrw-search-status" data-zrw="search-status" role="status" hidden></div>
      <div class="zrw-hits" id="zrw-hits" data-zrw="hits" role="listbox" data-i18n-aria-label="webReader.search.aria"></div>
    </div>
  </div>`);
  const input = part<HTMLInputElement>(dom, 'search');
  const results = part(dom, 'results');
  const status = part(dom, 'search-status');
  const list = part(dom, 'hits');
  let hits: SearchHit[] = [];
  let activeId: string | undefined;
  let pending: ReturnType<typeof setTimeout> | undefined;

  const loader = createNoteTextLoader({
    ids: entries.map(({ id }) => id),
    read: readText,
    onChange(): void {
      if (!results.hidden) pending ??= setTimeout(render, SEARCH_RENDER_DELAY_MS);
    },
  });

  input.addEventListener('input', () => {
    if (input.value.trim().length >= LEAST_QUERY) void loader.ensure();
    render();
  });
  input.addEventListener('keydown', pressKey);
  results.addEventListener('mousedown', (event) => event.preventDefault()); // the field keeps the focus
  results.addEventListener('click', ({ target }) => {
    const chosen = (target as Element).closest<HTMLElement>('[data-id], [data-zrw="search-retry"]');
    if (chosen?.dataset.id !== undefined) open(chosen.dataset.id);
    else if (chosen) {
      input.focus();
      void loader.retry();
    }
  });
  dom.addEventListener('focusout', () => {
    setTimeout(() => {
      if (!dom.contains(document.activeElement)) results.hidden = true;
    }, CLOSE_MS);
  });
  return dom;

  function render(): void {
    clearTimeout(pending);
    pending = undefined;
    const query = input.value.trim();
    results.hidden = query.length < LEAST_QUERY;
    if (results.hidden) return;
    hits = searchSiteNotes(query, entries, loader.texts);
    activeId = (hits.find(({ id }) => id === activeId) ?? hits[0])?.id;
    const isLoading = showStatus();
    const nothing = `<div class="zrw-empty">${escapeHtml(translate('webReader.search.empty'))}</div>`;
    list.innerHTML = hits.length > 0 ? hits.map(hitMarkup).join('') : isLoading ? '' : nothing;
    markActive();
  }

  /** True while texts are still on their way. */
  function showStatus(): boolean {
    const { total, loaded, pending, failed } = loader.status();
    status.hidden = pending === 0 && failed.length === 0;
    if (pending > 0) status.textContent = translate('webReader.search.partial', { loaded, total });
    else if (failed.length > 0) {
      const count = failed.length === 1 ? 'one' : 'many';
      const text = translate(`webReader.search.unreadable.${count}`, { n: failed.length });
      status.innerHTML = `<span>${escapeHtml(text)}</span><button type="button"
        class="zrw-search-retry" data-zrw="search-retry">${escapeHtml(translate('webReader.search.retry'))}</button>`;
    }
    return pending > 0;
  }

  function markActive(): void {
    input.removeAttribute('aria-activedescendant');
    for (const row of list.querySelectorAll<HTMLElement>('[data-id]')) {
      const isActive = row.dataset.id === activeId;
      row.classList.toggle('zrw-hit-active', isActive);
      row.ariaSelected = String(isActive);
      if (isActive) input.setAttribute('aria-activedescendant', row.id);
    }
  }

  function pressKey(event: KeyboardEvent): void {
    if (event.isComposing) return;
    if (event.key === 'Escape') {
      clear();
    } else if (event.key === 'Enter') {
      const chosen = activeId ?? hits[0]?.id;
      if (!results.hidden && chosen !== undefined) open(chosen);
    } else if (event.key === 'ArrowDown' || event.key === 'ArrowUp') {
      if (!results.hidden) move(event.key === 'ArrowDown' ? 1 : -1);
    } else return;
    event.preventDefault();
    event.stopPropagation();
  }

  function move(by: 1 | -1): void {
    if (hits.length === 0) return;
    const at = hits.findIndex(({ id }) => id === activeId);
    activeId = hits.at((at + by) % hits.length)!.id;
    markActive();
    list.querySelector('.zrw-hit-active')?.scrollIntoView({ block: 'nearest' });
  }

  function clear(): void {
    results.hidden = true;
    input.removeAttribute('aria-activedescendant');
    input.value = '';
    input.blur();
  }

  function open(id: string): void {
    clear();
    openNote(id);
  }
}

function hitMarkup({ id, title, snippet }: SearchHit, at: number): string {
  const below = snippet && `<span class="ctl-item-sub">${escapeHtml(snippet)}</span>`;
  return `<button type="button" class="ctl-item zrw-hit" id="zrw-hit-${at}" role="option" tabindex="-1" data-id="${escapeHtml(id)}"><span
    class="ctl-item-title">${escapeHtml(title)}</span>${below}</button>`;
}
