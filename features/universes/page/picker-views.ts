// What the universe picker shows, drawn from what it knows.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { pathBaseName } from '#base/common/path-display.ts';
import type {
  KnownUniverse,
  MissingUniverseInfo,
  RecoveryList,
} from '#contract/channels/universe.ts';
import { formatLastOpened } from './last-opened.ts';
import { placeOf, revealKey, say, universesPlace } from './universe-words.ts';

export interface PickerState {
  missing: MissingUniverseInfo | null;
  known: RecoveryList;
  /** What stands in the folder of the universes, when somebody tried to open that folder itself. */
  inRoot: { name: string; absPath: string }[];
  view: 'list' | 'create' | 'root';
  isBusy: boolean;
  typedName: string;
  /** What the typed name would give. */
  candidatePath: string;
}

/** True when there is a universe to choose. */
export function isChoosable({ known }: PickerState): boolean {
  return known.inParent.length > 0 || known.recents.some(({ present }) => present);
}

export function headerHtml(state: PickerState): string {
  const { missing } = state;
  const reason = missing?.reason ?? 'absent';
  const isRoot = reason === 'universes-root' || reason === 'sensitive-vault-root';
  const name = missing ? missing.name || pathBaseName(missing.path) : '';
  const reveal =
    missing?.parentExists && !isRoot
      ? `<button type="button" class="fw-link" data-nav data-act="reveal-parent">${say(revealKey('universePicker.revealParent'))}</button>`
      : '';
  const place = missing?.path
    ? `<span title="${escapeHtml(missing.path)}">${placeOf(missing.path, state.known.universesDir, 58)}</span>`
    : '';
  if (missing?.isBack) {
    return `
      <h1 id="up-title">${say('universePicker.backTitle', { name })}</h1>
      <p class="fw-sub">${say('universePicker.backHint')}</p>
      <p class="up-missing">${place}</p>
      <button type="button" class="btn-primary" data-nav data-act="choose" data-path="${escapeHtml(missing.path)}">${say('universePicker.backOpen')}</button>`;
  }
  return `
    <p class="up-eyebrow">${say('universePicker.eyebrow')}</p>
    <h1 id="up-title">${isRoot ? say('universePicker.titleRoot') : say('universePicker.title', { name })}</h1>
    <p class="fw-sub">${say(`universePicker.why.${reason}`)}</p>
    <p class="up-missing">${place}${reveal}</p>`;
}

export function bodyHtml(state: PickerState): string {
  return { list: listHtml, create: createHtml, root: rootHtml }[state.view](state);
}

export function actionsHtml(state: PickerState): string {
  const isFirstScreen = state.view === 'create' && !isChoosable(state);
  if (state.view !== 'list' && !isFirstScreen) return '';
  const actions: readonly [act: string, icon: UiIcon, key: string][] = [
    ['quick', 'plus', 'universePicker.quick'],
    ['scratch', 'expand', 'universePicker.scratch'],
    ['open', 'folder', 'universePicker.open'],
  ];
  return actions
    .filter(([act]) => act !== 'quick' || !isFirstScreen)
    .map(
      ([act, icon, key]) => `
        <button type="button" class="ui-row" data-nav data-act="${act}">
          ${iconHtml(icon)}<span>${say(`${key}Title`)}</span><span class="ui-row-m">${say(`${key}Hint`)}</span>
        </button>`,
    )
    .join('');
}

export function previewHtml(state: PickerState): string {
  const { candidatePath } = state;
  const place = candidatePath
    ? placeOf(candidatePath, state.known.universesDir, 56)
    : `${escapeHtml(universesPlace(state.known.universesDir))}/…`;
  return `${say('vaultSwitcher.create.pathLabel')} <span class="fw-path" title="${escapeHtml(candidatePath)}">${place}</span>`;
}

function listHtml(state: PickerState): string {
  const { inParent, recents } = state.known;
  const dir = universesPlace(state.known.universesDir);
  const section = (title: string, universes: readonly KnownUniverse[]) =>
    universes.length > 0
      ? `<section class="up-list fw-rows"><h2>${title}</h2>${universes.map((universe) => rowHtml(universe, state)).join('')}</section>`
      : '';
  const empty = isChoosable(state)
    ? ''
    : `<p class="ui-hint">${say('universePicker.empty', { dir })}</p>`;
  return `
    ${section(say('universePicker.inParent', { dir }), inParent)}
    ${section(say('universePicker.recents'), recents)}${empty}`;
}

function rootHtml(state: PickerState): string {
  const rows = state.inRoot.map((universe) => rowHtml({ ...universe, present: true }, state));
  const list =
    rows.length > 0
      ? `<section class="up-list fw-rows"><h2>${say('vaultSwitcher.root.listLabel')}</h2>${rows.join('')}</section>`
      : `<p class="ui-hint">${say('vaultSwitcher.root.empty')}</p>`;
  return `<p class="up-note">${say('vaultSwitch.universesRoot')}</p>${list}${backHtml()}`;
}

function createHtml(state: PickerState): string {
  const { typedName, isBusy, missing } = state;
  const submit = isBusy ? 'vaultSwitcher.create.creating' : 'universePicker.createCta';
  return `
    <form class="up-new" novalidate>
      <h2>${say('universePicker.quickTitle')}</h2>
      <p class="fw-sub">${say('universePicker.quickDesc')}</p>
      <div class="fw-field">
        <label class="ui-label" for="up-new-name">${say('vaultSwitcher.create.nameLabel')}</label>
        <input class="ctl-field" id="up-new-name" data-nav autocomplete="off" spellcheck="false" placeholder="${say('vaultSwitcher.create.namePlaceholder')}" value="${escapeHtml(typedName)}">
        <p class="ui-hint" data-slot="preview">${previewHtml(state)}</p>
      </div>
      <div class="up-submit">
        <button type="submit" class="${missing?.isBack ? 'btn-secondary' : 'btn-primary'}" data-nav ${isBusy ? 'disabled aria-busy="true"' : ''}>${say(submit)}</button>
        ${isChoosable(state) ? backHtml() : ''}
      </div>
    </form>`;
}

function rowHtml(universe: KnownUniverse, state: PickerState): string {
  const { absPath, present, lastOpenedAt } = universe;
  const name = universe.name || pathBaseName(absPath);
  const path = escapeHtml(absPath);
  const what = `
    <span class="up-mark" aria-hidden="true">${escapeHtml([...name][0]?.toUpperCase() ?? '·')}</span>
    <span><b>${escapeHtml(name)}</b><small title="${path}">${placeOf(absPath, state.known.universesDir, 52)}</small></span>`;
  if (present) {
    return `<button type="button" class="ui-row" data-nav data-act="choose" data-path="${path}">${what}<span class="ui-row-m">${escapeHtml(formatLastOpened(lastOpenedAt))}</span></button>`;
  }
  return `
    <div class="ui-row is-gone">${what}
      <span class="up-gone"><span class="ctl-chip">${say('universePicker.gone')}</span><button type="button" class="fw-link" data-nav data-act="forget" data-path="${path}">${say('universePicker.forget')}</button></span>
    </div>`;
}

function backHtml(): string {
  return `<button type="button" class="btn-ghost" data-nav data-act="back">${say('vaultSwitcher.create.back')}</button>`;
}
