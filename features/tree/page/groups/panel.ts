// The colour groups panel: on the left the vault, from which members are picked, on the right the
// groups.

import { onPageEvent } from '#base/page/page-events.ts';
import './groups.css';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import { onModKey } from '#base/page/mod-keys.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { displayName } from '#vault/common/paths/entries.ts';
import { isIndexNote } from '#vault/common/paths/index-infra.ts';
import {
  COLOR_GROUP_PALETTE,
  type ColorGroup,
  coveredPaths,
  createColorGroup,
  loadColorGroups,
  saveColorGroups,
  updateColorGroup,
} from '#vault/page/color-groups.ts';
import { semanticColorShade } from '#vault/page/semantic-colors.ts';
import { buildFolderTree, type TreeNode } from '../model.ts';
import { createGroupCards, paletteMarkup } from './cards.ts';
import { createMemberTree } from './member-tree.ts';
import { createSuggestions } from './suggestions.ts';

export interface ColorGroupsPanelOptions {
  /** Every note that a group could have, asked at each opening. */
  notes(): readonly GroupableNote[];
  /** Shows these notes in the graph. */
  onFocusGraph?(paths: readonly string[]): void;
}

interface GroupableNote {
  id: string;
  title?: string;
  connections?: number;
}

/** A group whose members are being picked; without an id it is a new one. */
interface Selection {
  groupId: string | undefined;
  members: Set<string>;
  color: string;
}

const CLOSING_MS = 200;

export function createColorGroupsPanel({ notes, onFocusGraph }: ColorGroupsPanelOptions) {
  let known: readonly GroupableNote[] = [];
  let paths: readonly string[] = [];
  let titles: ReadonlyMap<string, string | undefined> | undefined;
  let tree: TreeNode | undefined;
  let isOpen = false;
  let selection: Selection | null = null;

  const dom = createElement(FRAME);
  const slot = <Kind extends HTMLElement = HTMLElement>(name: string) =>
    dom.querySelector<Kind>(`[data-slot="${name}"]`)!;
  const nameField = slot<HTMLInputElement>('sel-name');
  const colorField = slot<HTMLInputElement>('sel-color');
  const suggestions = createSuggestions({ notes: () => known, onApplied: () => cards.draw() });
  dom.querySelector('.cgp-modal')!.append(suggestions.dom);
  document.body.append(dom);

  const titleOf = (path: string) => {
    titles ??= new Map(known.map(({ id, title }) => [id, title]));
    return titles.get(path) || displayName(path);
  };
  const members = createMemberTree({
    dom: slot('tree'),
    tree: () => (tree ??= buildFolderTree(known)),
    titleOf,
    picked: () => selection?.members ?? null,
    onPick(key) {
      if (!selection) return;
      if (!selection.members.delete(key)) selection.members.add(key);
      drawSelection();
      members.draw();
    },
  });
  const cards = createGroupCards({
    dom: slot('list'),
    notes: () => paths,
    titleOf,
    onEditMembers: select,
    onFocusGraph,
  });

  const actions: Readonly<Record<string, () => void>> = {
    close,
    'add-group': () => select(),
    'ai-suggest': () => void suggestions.run(),
    'clear-all': clearAll,
    'sel-cancel': endSelection,
    'sel-apply': apply,
    'sel-auto': pickSemanticColor,
  };
  dom.addEventListener('click', ({ target }) => {
    const element = (target as Element).closest<HTMLElement>(
      '[data-action], [data-slot="backdrop"]',
    );
    if (element?.dataset.slot === 'backdrop') close();
    else actions[element?.dataset.action ?? '']?.();
  });
  slot('tree-search').addEventListener('input', ({ target }) =>
    members.setFilter((target as HTMLInputElement).value),
  );
  slot('tree-search').addEventListener('keydown', (event) => {
    if (event.key !== 'ArrowDown') return;
    event.preventDefault();
    members.focusFirst();
  });
  slot('sel-palette').addEventListener('click', ({ target }) => {
    const color = (target as HTMLElement).dataset.paletteColor;
    if (color) pickColor(color);
  });
  colorField.addEventListener('input', () => pickColor(colorField.value));

  const ends = [
    registerOverlay({ el: dom, close, isOpen: () => isOpen, onEscape: leaveInner }),
    registerRelocalizer(() => {
      if (isOpen) draw();
    }),
    onPageEvent('orvane:color-groups-open', open),
    onModKey({ key: 'g' }, () => (isOpen ? close() : open())),
  ];

  return {
    open,
    close,
    isOpen: () => isOpen,
    destroy(): void {
      for (const end of ends) end();
      dom.remove();
    },
  };

  function open(): void {
    if (isOpen) return;
    isOpen = true;
    known = notes().filter(({ id }) => !isIndexNote(id));
    paths = known.map(({ id }) => id);
    titles = tree = undefined;
    suggestions.dismiss();
    selection = null;
    dom.hidden = false;
    draw();
    requestAnimationFrame(() => {
      dom.classList.add('cgp-on');
      slot('tree-search').focus();
    });
  }

  function close(): void {
    if (!isOpen) return;
    isOpen = false;
    dom.classList.remove('cgp-on');
    setTimeout(() => {
      dom.hidden = !isOpen;
    }, CLOSING_MS);
  }

  /** Escape leaves what lies on top first. */
  function leaveInner(): boolean {
    if (suggestions.isOpen()) suggestions.dismiss();
    else if (selection) endSelection();
    else return false;
    return true;
  }

  function draw(): void {
    cards.draw();
    drawSelection();
    members.draw();
  }

  function select(group?: ColorGroup): void {
    const next = COLOR_GROUP_PALETTE[loadColorGroups().length % COLOR_GROUP_PALETTE.length]!;
    selection = {
      groupId: group?.id,
      members: new Set(group?.members),
      color: group?.color ?? next.color,
    };
    nameField.value = group?.name ?? '';
    nameField.disabled = group !== undefined;
    drawSelection();
    members.draw();
    if (!group) requestAnimationFrame(() => nameField.focus());
  }

  function endSelection(): void {
    selection = null;
    drawSelection();
    members.draw();
  }

  function drawSelection(): void {
    dom.classList.toggle('cgp-selecting', selection !== null);
    slot('selbar').hidden = selection === null;
    if (!selection) return;
    const { members: picked, color } = selection;
    const count = (of: readonly unknown[]) => of.length.toLocaleString(currentLocale());
    slot('sel-count').textContent = count([...picked]);
    slot('sel-notes').textContent = count(coveredPaths([...picked], paths));
    slot('sel-dot').style.setProperty('--cgp-color', color);
    colorField.value = color;
    slot('sel-palette').innerHTML = paletteMarkup(color);
  }

  function pickColor(color: string): void {
    if (!selection) return;
    selection.color = color;
    drawSelection();
  }

  /** The colour of what the group is about. */
  function pickSemanticColor(): void {
    const folder = [...(selection?.members ?? [])].find((key) => key.endsWith('/')) ?? '';
    const label = `Savoirs · ${nameField.value.trim() || folder}`;
    pickColor(semanticColorShade('knowledge', label, 0, folder));
  }

  function apply(): void {
    if (!selection) return;
    const { groupId, color } = selection;
    const picked = [...selection.members];
    if (picked.length === 0) {
      eventBus.emit('toast:warn', { message: translate('groups.toastSelectOne') });
      return;
    }
    if (groupId !== undefined) updateColorGroup(groupId, { members: picked });
    else {
      const number = loadColorGroups().length + 1;
      const name = nameField.value.trim() || translate('groups.defaultName', { n: number });
      createColorGroup({ name, color, members: picked });
    }
    endSelection();
    cards.draw();
    const n = coveredPaths(picked, paths).length;
    eventBus.emit('toast:success', {
      message: translatePlural('groups.toastApplied', n),
    });
  }

  async function clearAll(): Promise<void> {
    if (loadColorGroups().length === 0) return;
    const okLabel = translate('groups.clearAll');
    const body = translate('groups.confirmClearAll');
    if (!(await askToConfirm({ title: okLabel, body, okLabel }))) return;
    saveColorGroups([]);
    cards.draw();
  }
}

const FRAME = `
  <div id="color-groups-panel" class="cgp-root tx-modal-root" role="dialog" data-i18n-aria-label="groups.aria.nav" hidden>
    <div class="cgp-backdrop tx-backdrop" data-slot="backdrop"></div>
    <div class="cgp-modal tx-modal" role="document">
      <header class="cgp-head tx-head">
        <h1 class="cgp-title" data-i18n="groups.title"></h1>
        <span class="cgp-sub tx-tag" data-i18n="groups.sub"></span>
        <button type="button" class="cgp-close ctl-close" data-action="close" data-i18n-aria-label="groups.close">${iconHtml('close')}</button>
      </header>
      <div class="cgp-toolbar">
        <button type="button" class="btn-secondary btn-sm" data-action="add-group" data-i18n="groups.addGroup"></button>
        <button type="button" class="btn-secondary btn-sm" data-action="ai-suggest">${iconHtml('spark')}<span data-i18n="groups.aiSuggest"></span></button>
        <button type="button" class="btn-ghost btn-sm cgp-clear" data-action="clear-all" data-i18n="groups.clearAll"></button>
      </div>
      <div class="cgp-2pane">
        <div class="cgp-tree-pane">
          <label class="ctl-field ctl-sm">${iconHtml('search')}<input type="search" data-slot="tree-search" data-i18n-placeholder="groups.treeSearchPh" data-i18n-aria-label="groups.treeSearchPh" autocomplete="off" spellcheck="false"></label>
          <div class="cgp-tree" data-slot="tree" tabindex="-1"></div>
          <div class="cgp-selbar" data-slot="selbar" hidden>
            <div class="cgp-sel-counts"><b data-slot="sel-count"></b> <span data-i18n="groups.selSelection"></span> · <b data-slot="sel-notes"></b> <span data-i18n="groups.selNotes"></span></div>
            <div class="cgp-sel-row">
              <label class="cgp-swatch"><span class="cgp-dot" data-slot="sel-dot"></span><input type="color" data-slot="sel-color" data-i18n-aria-label="groups.colorAria"></label>
              <input class="ctl-field ctl-sm" data-slot="sel-name" data-i18n-placeholder="groups.selNamePh" data-i18n-aria-label="groups.selNamePh">
              <button type="button" class="btn-icon btn-sm" data-action="sel-auto" data-i18n-title="groups.selAutoTip" data-i18n-aria-label="groups.selAutoTip">${iconHtml('spark')}</button>
            </div>
            <div class="cgp-palette" data-slot="sel-palette"></div>
            <div class="cgp-sel-row cgp-sel-end">
              <button type="button" class="btn-ghost btn-sm" data-action="sel-cancel" data-i18n="groups.selCancel"></button>
              <button type="button" class="btn-primary btn-sm" data-action="sel-apply" data-i18n="groups.selApply"></button>
            </div>
          </div>
        </div>
        <div class="cgp-list" data-slot="list"></div>
      </div>
      <footer class="cgp-foot tx-foot"><span data-i18n="groups.footHint"></span><span data-i18n="groups.footEsc"></span></footer>
    </div>
  </div>`;
