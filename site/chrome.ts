// The bar of a published site: its name, the search, and the ways to look at it.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { currentTheme, setTheme } from '#base/page/theme.ts';
import { createBrandMarkHtml } from '#base/ui/brand-mark.ts';
import { createElement } from '#base/ui/markup.ts';
import { copyToClipboard } from '#features/rendering/page/copy.ts';
import { part } from './parts.ts';
import type { SearchEntry } from './search.ts';
import { createSearchBox } from './search-box.ts';
import type { UniverseStatus } from './universe.ts';
import './chrome.css';

export type SiteView = 'read' | 'graph';

export interface ReaderChromeOptions {
  title: string;
  entries: readonly SearchEntry[];
  readText(id: string): Promise<string>;
  openNote(id: string): void;
  setView(view: SiteView): void;
  getView(): SiteView;
  getGraphStatus(): UniverseStatus;
  /** The address of what is shown; null hides the button that copies it. */
  currentUrl(): string | null;
  toggleTree(): void;
}

const DOWNLOAD_PAGE = 'https://get.orvane.invalid/';
const COPIED_MS = 1600;

export function mountReaderChrome(host: HTMLElement, options: ReaderChromeOptions) {
  const { getView, getGraphStatus, currentUrl } = options;
  const left = createElement(`<div class="zrw-group zrw-left" data-zrw="left">
    ${button('tree', 'data-i18n-title="webReader.tree" data-i18n-aria-label="webReader.tree"', iconHtml('panel'))}
    <span class="zrw-site" data-zrw="title">${escapeHtml(options.title)}</span>
    <span class="zrw-ro" data-zrw="ro" data-i18n="webReader.readOnly"></span>
  </div>`);
  const search = createSearchBox(options);
  const actions = createElement(`<div class="zrw-group zrw-actions" data-zrw="actions">
    <span class="zrw-graph-note" data-zrw="graph-note" role="status" hidden></span>
    ${button('view')}${button('copy', '', iconHtml('link'))}${button('theme')}
  </div>`);
  const made = createElement(`<a class="zrw-group zrw-made" data-zrw="made" href="${DOWNLOAD_PAGE}"
    target="_blank" rel="noopener noreferrer">${createBrandMarkHtml({ className: 'zrw-mark' })}<span>Made
    with Orvane <span aria-hidden="true">—</span> <b>Get Orvane</b></span></a>`);
  host.append(left, search, actions, made);

  const graphNote = part(actions, 'graph-note');
  const view = part(actions, 'view');
  const copy = part(actions, 'copy');
  const theme = part(actions, 'theme');
  part(left, 'tree').addEventListener('click', options.toggleTree);
  view.addEventListener('click', () => {
    if (view.ariaDisabled === 'true') return;
    options.setView(getView() === 'read' ? 'graph' : 'read');
    refresh();
  });
  copy.addEventListener('click', () => void copyAddress());
  theme.addEventListener('click', () => {
    setTheme(currentTheme() === 'light' ? 'dark' : 'light');
    refresh();
  });
  refresh();
  return { refresh };

  function refresh(): void {
    place();
    showViewButton();
    copy.hidden = currentUrl() === null;
    label(copy, 'webReader.copy');
    theme.innerHTML = iconHtml(currentTheme() === 'light' ? 'moon' : 'sun');
    label(theme, 'webReader.theme');
  }

  /** Over the universe, the groups stand in its own bars. */
  function place(): void {
    const slot = document.querySelector('[data-zrw-slot="graph-left"]');
    const bottom = document.getElementById('bottombar');
    const isOverGraph = getView() === 'graph' && slot !== null && bottom !== null;
    const [bar, foot] = isOverGraph ? [slot, bottom] : [host, host];
    if (left.parentElement === bar && made.parentElement === foot) return; // the focus stays
    bar.append(left, search, actions);
    foot.append(made);
  }

  function showViewButton(): void {
    const status = getGraphStatus();
    const offersGraph = getView() === 'read';
    const isUnavailable = offersGraph && status === 'unavailable';
    const isLoading = offersGraph && status === 'loading';
    view.innerHTML = iconHtml(offersGraph ? 'cube' : 'book');
    view.classList.toggle('zrw-btn-off', isUnavailable);
    view.ariaDisabled = isUnavailable ? 'true' : null;
    view.ariaBusy = isLoading ? 'true' : null;
    graphNote.hidden = !isUnavailable;
    graphNote.textContent = isUnavailable ? translate('webReader.graph.unavailable') : '';
    graphNote.title = isUnavailable ? translate('webReader.graph.unavailableHint') : '';
    if (isUnavailable) label(view, 'webReader.graph.unavailableHint');
    else if (isLoading) label(view, 'webReader.graph.loading');
    else label(view, offersGraph ? 'webReader.view.graph' : 'webReader.view.read');
  }

  async function copyAddress(): Promise<void> {
    const address = currentUrl();
    if (address === null) return;
    const isCopied = await copyToClipboard(address);
    copy.title = translate(isCopied ? 'webReader.copied' : 'webReader.copy');
    copy.classList.toggle('zrw-copied', isCopied);
    setTimeout(() => {
      copy.classList.remove('zrw-copied');
      refresh();
    }, COPIED_MS);
  }
}

function button(name: string, attributes = '', icon = ''): string {
  return `<button type="button" class="zrw-btn btn-icon" data-zrw="${name}" ${attributes}>${icon}</button>`;
}

function label(element: HTMLElement, key: string): void {
  element.title = element.ariaLabel = translate(key);
}
