// What stands around the tree itself: its name, the buttons, the filter and the foot.

import { iconHtml } from '#base/common/icons.ts';
import { readStoredJson, removeStoredKey, writeStoredJson } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { createResizeHandle, storedWidthOrNull } from '#base/ui/resize-handle.ts';
import { currentProvenanceView, PROVENANCE_VIEWS } from '#vault/page/provenance-view.ts';
import type { FolderTreeOptions } from './options.ts';

const MIN_WIDTH = 200;
const MAX_WIDTH = 560;

export type TreeFrame = ReturnType<typeof createFrame>;

export function createFrame({
  readOnly,
  onSwitchVault,
  createNote,
  createFolder,
}: FolderTreeOptions) {
  const dom = createElement(`
    <aside id="folder-tree" class="ft-root ft-wide tx-sheet" data-i18n-aria-label="tree.root.aria" tabindex="-1">
      <header class="ft-head"><span class="ft-head-title">
        ${onSwitchVault ? SWITCH_BUTTON : ''}
        <span class="ft-head-vault-label" data-slot="vault-label" data-i18n="tree.vault.label"></span>
        <span class="ft-head-count" data-slot="count" hidden></span>
      </span></header>
      ${createNote || createFolder ? `<div class="ft-actions">${createNote ? NOTE_BUTTON : ''}${createFolder ? FOLDER_BUTTON : ''}</div>` : ''}
      <div class="ft-search-wrap${readOnly ? ' ft-search-alone' : ''}"><label class="ctl-field ctl-sm">${iconHtml('search')}<input
        class="ft-search" type="search" data-slot="search" data-i18n-placeholder="tree.search.placeholder"
        data-i18n-aria-label="tree.search.placeholder" autocomplete="off" spellcheck="false"></label></div>
      ${readOnly ? '' : viewMarkup()}
      <div class="ft-body" data-slot="body" tabindex="-1"></div>
      <footer class="ft-foot">
        <button type="button" class="ft-foot-btn btn-icon btn-sm" data-action="expand-all" data-i18n-title="tree.foot.expandAll.title" data-i18n-aria-label="tree.foot.expandAll.title">⤓</button>
        <button type="button" class="ft-foot-btn btn-icon btn-sm" data-action="collapse-all" data-i18n-title="tree.foot.collapseAll.title" data-i18n-aria-label="tree.foot.collapseAll.title">⤒</button>
        ${readOnly ? '' : GROUPS_BUTTON}
      </footer>
    </aside>`);
  const slot = <Kind extends HTMLElement = HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`[data-slot="${name}"]`)!;
  document.body.append(dom);
  createResizeHandle({
    host: dom,
    edge: 'right',
    min: MIN_WIDTH,
    max: () => Math.min(MAX_WIDTH, Math.round(window.innerWidth * 0.45)),
    read: () => storedWidthOrNull(readStoredJson('SIDEBAR_WIDTH', null), MIN_WIDTH, MAX_WIDTH),
    write: (width) =>
      width === null ? removeStoredKey('SIDEBAR_WIDTH') : writeStoredJson('SIDEBAR_WIDTH', width),
    apply(width): void {
      const { style } = document.documentElement;
      if (width === null) style.removeProperty('--sidebar-w-wide');
      else style.setProperty('--sidebar-w-wide', `${width}px`);
    },
  });
  return {
    dom,
    body: slot('body'),
    search: slot<HTMLInputElement>('search'),
    count: slot('count'),
    vaultLabel: slot('vault-label'),
  };
}

const SWITCH_BUTTON = `<button type="button" class="ft-head-vault-btn btn-icon btn-sm" data-action="switch-vault" aria-haspopup="dialog" data-i18n-title="tree.vault.switch.title" data-i18n-aria-label="tree.vault.switch.aria">${iconHtml('files')}</button>`;

const NOTE_BUTTON = `<button type="button" class="ft-action-btn btn-icon btn-sm" data-action="new-note" data-shortcut-id="newNote" data-i18n-title="tree.action.newNote.title">${iconHtml('edit')}<span class="ft-action-label" data-i18n="tree.action.newNote.label"></span></button>`;

const FOLDER_BUTTON = `<button type="button" class="ft-action-btn btn-icon btn-sm" data-action="new-folder" data-i18n-title="tree.action.newFolder.title">${iconHtml('folder')}<span class="ft-action-label" data-i18n="tree.action.newFolder.label"></span></button>`;

const GROUPS_BUTTON = `<button type="button" class="ft-foot-btn ft-foot-btn-accent btn-ghost btn-sm" data-action="open-groups" aria-haspopup="dialog" data-i18n-title="tree.foot.groups.title">${iconHtml('palette')}<span data-i18n="tree.foot.groups.label"></span></button>`;

function viewMarkup(): string {
  const current = currentProvenanceView();
  const options = PROVENANCE_VIEWS.map(
    (view) =>
      `<option value="${view}" data-i18n="registry.view.${view}"${view === current ? ' selected' : ''}></option>`,
  );
  return `<div class="ft-provenance-row"><select class="ctl-field ctl-sm" data-provenance-view data-i18n-aria-label="registry.filter">${options.join('')}</select></div>`;
}
