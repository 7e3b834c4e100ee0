// The settings of one card, in a small dialog below its cog. Every change shows on the card at once.

import './card-config.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerTransientOverlay } from '#base/ui/overlays.ts';
import { stepFocus } from '#base/ui/step-focus.ts';
import type { WidgetConfig } from '../../../common/dashboard/placement.ts';
import type { WidgetConfigField } from '../../cards/kit/definition.ts';
import type { HubNote } from '../../options.ts';
import { canWriteImages, writeDashboardAsset } from '../look/images.ts';
import { createFolderSearch, type Found, searchNotes } from './search.ts';

export interface WidgetConfigOptions {
  /** The dialog lies in it. */
  host: HTMLElement;
  /** The cog that it belongs to. */
  anchor: HTMLElement;
  /** The card's title. */
  label: string;
  fields: readonly WidgetConfigField[];
  cfg: WidgetConfig;
  nodes: readonly HubNote[];
  write(key: string, value: string): void;
}

const GAP = 6;
const MARGIN = 8;

let closeOpen: (() => void) | undefined;

export function openWidgetConfig(options: WidgetConfigOptions): void {
  closeOpen?.();
  const { host, anchor, label, fields, nodes } = options;
  const cfg: Record<string, string> = { ...options.cfg };
  const searchFolders = createFolderSearch();
  /** A click that ends the system's file dialog must not end this one. */
  let isChoosingFile = false;
  let latestSearch = 0;

  const name = escapeHtml(translate('dashcfg.aria', { name: label }));
  const dom = createElement(`
    <div class="dash-menu dash-wcfg ctl-menu ctl-pop" role="dialog" tabindex="-1" aria-label="${name}">
      <p class="ctl-pop-head">${escapeHtml(label)}</p>
      ${fields.map((field) => fieldHtml(field, cfg[field.key] || field.fallback || '')).join('')}
    </div>`);
  const backdrop = createElement('<div class="dash-menu-backdrop"></div>');
  const partOf = <Part extends HTMLElement>(key: string, part: string) =>
    dom.querySelector<Part>(`[data-${part}="${key}"]`)!;
  host.append(backdrop, dom);
  place(dom, anchor, host);
  const unregister = registerTransientOverlay({ el: dom, close });
  closeOpen = close;
  (dom.querySelector<HTMLElement>('input:not([type="file"]), select, button') ?? dom).focus();
  for (const { key, kind } of fields) if (kind === 'folder') void search(key);

  function close(): void {
    if (closeOpen !== close) return;
    closeOpen = undefined;
    backdrop.remove();
    dom.remove();
    unregister();
    anchor.focus({ preventScroll: true });
  }

  function write(key: string, value: string): void {
    cfg[key] = value;
    options.write(key, value);
  }

  /** What was asked for last is shown. */
  async function search(key: string): Promise<void> {
    const field = fields.find((field) => field.key === key)!;
    const [input, box] = [partOf<HTMLInputElement>(key, 'search'), partOf(key, 'hits')];
    const query = input.value.trim();
    const turn = ++latestSearch;
    if (box.contains(document.activeElement)) input.focus();
    if (field.kind === 'note' && query === '') {
      box.replaceChildren();
      return;
    }
    const waiting = field.kind === 'note' ? 'note.searching' : 'folder.loading';
    if (!box.firstElementChild) box.innerHTML = hintHtml(`dashcfg.${waiting}`);
    try {
      const found = field.kind === 'note' ? searchNotes(query, nodes) : searchFolders(query);
      const hits = await found;
      if (turn !== latestSearch) return;
      box.innerHTML = hitsHtml(key, hits, `dashcfg.${field.kind}.noHit`);
      dom.scrollIntoView({ block: 'nearest' }); // it has grown
    } catch {
      if (turn !== latestSearch) return;
      const again = escapeHtml(translate('common.retry'));
      box.innerHTML = `${hintHtml('registry.unavailable', 'alert')}<button type="button" class="btn-secondary btn-sm" data-retry="${key}">${again}</button>`;
    }
  }

  async function copyFile(key: string, file: File): Promise<void> {
    isChoosingFile = false;
    const now = partOf(key, 'now');
    now.textContent = translate('dashcfg.media.copying');
    const result = await writeDashboardAsset(file);
    if (result.ok) {
      write(key, result.path);
      now.textContent = result.path;
    } else {
      const values = 'mb' in result ? { mb: result.mb } : {};
      now.textContent = translate(`dashcfg.media.err.${result.reason}`, values);
    }
  }

  dom.addEventListener('input', ({ target }) => {
    const input = target as HTMLInputElement;
    const { search: searched, value: key } = input.dataset;
    if (searched) void search(searched);
    else if (key) write(key, input.value);
  });
  dom.addEventListener('change', ({ target }) => {
    const { files, dataset } = target as HTMLInputElement;
    if (files?.[0] && dataset.file) void copyFile(dataset.file, files[0]);
  });
  dom.addEventListener('click', (event) => {
    event.stopPropagation();
    const target = event.target as Element;
    if (target.matches('[data-file]')) isChoosingFile = true;
    const { hit, key = '', retry } = target.closest('button')?.dataset ?? {};
    if (retry) void search(retry);
    if (hit === undefined) return;
    write(key, hit);
    close();
  });
  // From the field down into what was found, and back; Enter takes the first.
  dom.addEventListener('keydown', (event) => {
    const target = event.target as HTMLElement;
    const key = target.dataset.search ?? target.dataset.key;
    if (!key || event.isComposing) return;
    const hits = [...partOf(key, 'hits').querySelectorAll('button')];
    const isField = target.dataset.search !== undefined;
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key] as 1 | -1 | undefined;
    if (step) stepFocus([partOf(key, 'search'), ...hits], step);
    else if (event.key === 'Enter' && isField) hits[0]?.click();
    else return;
    event.preventDefault();
  });
  dom.addEventListener('cancel', () => {
    isChoosingFile = false;
  });
  backdrop.addEventListener('pointerdown', (event) => event.preventDefault());
  backdrop.addEventListener('click', ({ clientX, clientY }) => {
    if (isChoosingFile) {
      isChoosingFile = false;
      return;
    }
    const below = document.elementsFromPoint(clientX, clientY);
    const cog = below
      .map((element) => element.closest<HTMLElement>('.dash-card-cog'))
      .find((found) => found);
    close();
    if (cog && cog !== anchor) cog.click(); // another card's settings, in one click
  });
}

/** Below the cog, or above it where there is no room. */
function place(dialog: HTMLElement, anchor: HTMLElement, host: HTMLElement): void {
  const [cog, around] = [anchor, host].map((element) => element.getBoundingClientRect()) as [
    DOMRect,
    DOMRect,
  ];
  const { offsetWidth: width, offsetHeight: height } = dialog;
  const left = Math.min(cog.left - around.left, around.width - width - MARGIN);
  const fits = cog.bottom + GAP + height <= window.innerHeight - MARGIN;
  const above = Math.max(MARGIN - around.top, cog.top - around.top - height - GAP);
  dialog.style.left = `${Math.round(Math.max(MARGIN, left))}px`;
  dialog.style.top = `${Math.round(fits ? cog.bottom - around.top + GAP : above)}px`;
}

function fieldHtml(field: WidgetConfigField, value: string): string {
  const { key, kind, labelKey } = field;
  const label = escapeHtml(translate(labelKey));
  const text = escapeHtml(value);
  const now = `<span class="dash-wcfg-now" data-now="${key}" role="status">${text || translate('dashcfg.none')}</span>`;
  if (kind === 'choice') {
    const options = (field.options ?? []).map(
      (option) =>
        `<option value="${option.value}" ${option.value === value ? 'selected' : ''}>${escapeHtml(translate(option.labelKey))}</option>`,
    );
    return `<label><span class="ui-label">${label}</span><select class="ctl-field ctl-sm dash-wcfg-in" data-value="${key}">${options.join('')}</select></label>`;
  }
  if (kind === 'text') {
    const placeholder = escapeHtml(translate(field.placeholderKey ?? ''));
    return `<label><span class="ui-label">${label}</span><input class="ctl-field ctl-sm dash-wcfg-in" data-value="${key}" value="${text}" placeholder="${placeholder}" maxlength="400"></label>`;
  }
  if (kind === 'media') {
    const choose = canWriteImages()
      ? `<label class="btn-secondary btn-sm dash-file">${translate('dashcfg.media.choose')}<input type="file" accept="${field.accept ?? ''}" data-file="${key}" aria-label="${label}"></label>`
      : hintHtml('dashcfg.media.err.no-bridge');
    return `<div><span class="ui-label">${label}</span>${choose}${now}</div>`;
  }
  const placeholder = escapeHtml(translate(`dashcfg.${kind}.search`));
  return `
    <div>
      <label><span class="ui-label">${label}</span><input class="ctl-field ctl-sm dash-wcfg-in" type="search" data-search="${key}" placeholder="${placeholder}" autocomplete="off"></label>
      <div class="dash-wcfg-hits" data-hits="${key}"></div>
      ${now}
    </div>`;
}

function hitsHtml(key: string, hits: readonly Found[], noneKey: string): string {
  if (hits.length === 0) return hintHtml(noneKey);
  const rows = hits.map(
    ({ path, title, snippet }) => `
      <button type="button" class="ctl-item" data-key="${key}" data-hit="${escapeHtml(path)}" title="${escapeHtml(path)}">
        <span class="ctl-item-title">${escapeHtml(title)}</span>
        ${snippet ? `<span class="ctl-item-sub">${escapeHtml(snippet)}</span>` : ''}
      </button>`,
  );
  return rows.join('');
}

function hintHtml(key: string, role = 'status'): string {
  return `<p class="ui-hint" role="${role}">${escapeHtml(translate(key))}</p>`;
}
