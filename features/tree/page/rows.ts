// The rows of the Folders section: which there are, and how each one looks.

import { FRAME_ICONS, UI_ICONS, type UiIcon } from '#base/common/icons.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { colorGroupInFolder, colorGroupOfPath } from '#vault/page/color-groups.ts';
import { fileKindOf, fileKindStyleOf } from '#vault/page/file-kinds.ts';
import { sortedChildren, type TreeNode } from './model.ts';
import type { TreeState } from './state.ts';

export interface TreeRow {
  node: TreeNode;
  /** 0 for what lies in the vault itself. */
  depth: number;
}

/** What open folders show, from top to bottom. */
export function listRows(state: TreeState): TreeRow[] {
  const rows: TreeRow[] = [];
  const locale = currentLocale();
  list(state.listed, 0);
  return rows;

  function list(folder: TreeNode, depth: number): void {
    for (const node of sortedChildren(folder, locale)) {
      rows.push({ node, depth });
      const { fullPath, isFolder } = node;
      if (isFolder && state.isOpen(fullPath) && state.renaming !== fullPath) list(node, depth + 1);
    }
  }
}

/** All that can change in a row while it stands. */
interface RowLook {
  kind: 'folder' | 'note' | 'asset' | 'renamed';
  depth: number;
  name: string;
  /** As people read it; empty where none is shown. */
  count: string;
  isOpen: boolean;
  isCurrentFolder: boolean;
  /** The note is the one that people read now. */
  isShown: boolean;
  isSelected: boolean;
  /** Ids of the rows that the folder opened. */
  controls: string;
  dotColor: string;
  dotTitle: string;
}

export interface RowPainter {
  state: TreeState;
  isReadOnly: boolean;
  idOf(path: string): string;
  /** False while only a part of the rows exists: a folder then names none of them. */
  namesChildren: boolean;
}

const looks = new WeakMap<HTMLElement, RowLook>();

/** The row's element: the one it has, changed where needed, or a new one for another kind of row. */
export function drawRow(
  { node, depth }: TreeRow,
  element: HTMLElement | undefined,
  painter: RowPainter,
): HTMLElement {
  const look = lookOf(node, depth, painter);
  const before = element && looks.get(element);
  const dom = element && before?.kind === look.kind ? element : createRow(node, look, painter);
  if (!before || dom !== element || !isSame(before, look)) paint(dom, look);
  looks.set(dom, look);
  return dom;
}

function lookOf(node: TreeNode, depth: number, painter: RowPainter): RowLook {
  const { state, namesChildren, idOf } = painter;
  const { fullPath: path, isFolder, isAsset, name, count } = node;
  const isRenamed = state.renaming === path;
  const isOpen = isFolder && state.isOpen(path);
  const group = isFolder ? colorGroupInFolder(path) : isAsset ? null : colorGroupOfPath(path);
  return {
    kind: isRenamed ? 'renamed' : isFolder ? 'folder' : isAsset ? 'asset' : 'note',
    depth,
    name: isFolder || isAsset ? name : state.titleOf(path),
    count: isFolder && count > 0 ? count.toLocaleString(currentLocale()) : '',
    isOpen: isOpen && !isRenamed,
    isCurrentFolder: state.currentFolder === path,
    isShown: !isFolder && (isAsset ? state.openFile : state.openNoteId) === path,
    isSelected: state.selection.has(path),
    controls:
      isOpen && namesChildren
        ? sortedChildren(node, currentLocale())
            .map((child) => idOf(child.fullPath))
            .join(' ')
        : '',
    dotColor: group?.color ?? '',
    dotTitle: group ? translate('tree.colorDot.group', { name: group.name }) : '',
  };
}

const MARKUP: Readonly<Record<RowLook['kind'], string>> = {
  folder: `<button type="button" class="ft-row-btn" tabindex="-1" data-toggle><span class="tx-ic ft-chev" data-chev>${FRAME_ICONS.chevron}</span><span class="tx-ic ft-icon"></span><span class="ft-name"></span><span class="ft-count"></span></button>`,
  note: `<button type="button" class="ft-row-btn" tabindex="-1" data-note><span class="tx-ic ft-icon ft-icon-file"></span><span class="ft-name"></span></button>`,
  asset: `<button type="button" class="ft-row-btn" tabindex="-1" data-asset><span class="tx-ic ft-icon ft-icon-file"></span><span class="ft-name"></span></button>`,
  renamed: `<div class="ft-row-btn ft-row-renamed"><span class="tx-ic ft-icon ft-icon-file"></span><input class="ft-create-input" data-passing data-slot="rename-input" type="text" autocomplete="off" spellcheck="false"></div>`,
};

const templates = new Map<string, HTMLElement>();

/** Parsing is dear, copying is not. */
function copyTemplate(kind: RowLook['kind'], icon: UiIcon): HTMLElement {
  const key = `${kind} ${icon}`;
  let template = templates.get(key);
  if (!template) {
    template = document.createElement('div');
    template.innerHTML = MARKUP[kind];
    template.querySelector('.ft-icon')!.innerHTML = UI_ICONS[icon];
    templates.set(key, template);
  }
  return template.cloneNode(true) as HTMLElement;
}

function createRow(node: TreeNode, { kind }: RowLook, { state, idOf, isReadOnly }: RowPainter) {
  const { fullPath: path, isFolder, isAsset } = node;
  const style = fileKindStyleOf(path);
  const dom = copyTemplate(kind, isFolder ? 'folder' : style.icon);
  dom.className = `ft-row ft-row-${isFolder ? 'folder' : 'file'}`;
  dom.classList.toggle('ft-row-asset', isAsset === true);
  dom.id = idOf(path);
  dom.dataset.path = path;
  dom.draggable = !isReadOnly && (kind === 'folder' || kind === 'note');
  if (!isFolder) {
    dom.dataset.selPath = path;
    dom.dataset.family = fileKindOf(path);
    dom.style.setProperty('--ft-type-tint', style.color);
  }
  if (kind === 'asset') dom.querySelector('button')!.title = path;
  if (kind === 'renamed') {
    const input = dom.querySelector('input')!;
    input.value = state.editableName(path);
    input.ariaLabel = translate('tree.rename.aria');
  }
  return dom;
}

function paint(dom: HTMLElement, look: RowLook): void {
  dom.classList.toggle('ft-open', look.isOpen);
  dom.classList.toggle('ft-row-current', look.isCurrentFolder);
  dom.classList.toggle('ft-row-open', look.isShown);
  dom.classList.toggle('ft-row-multisel', look.isSelected);
  dom.style.setProperty('--ft-depth', String(look.depth));
  if (look.kind === 'renamed') return;
  const name = dom.querySelector('.ft-name')!;
  name.textContent = look.name;
  const button = dom.querySelector('button')!;
  button.ariaCurrent = look.isShown ? 'true' : null;
  button.ariaPressed = look.isSelected ? 'true' : null;
  dom.querySelector('.ft-color-dot')?.remove();
  if (look.dotColor) {
    const dot = document.createElement('span');
    dot.className = 'ft-color-dot';
    dot.style.background = look.dotColor;
    dot.title = look.dotTitle;
    name.before(dot);
  }
  if (look.kind !== 'folder') return;
  button.ariaExpanded = String(look.isOpen);
  if (look.controls) button.setAttribute('aria-controls', look.controls);
  else button.removeAttribute('aria-controls');
  const count = button.querySelector<HTMLElement>('.ft-count')!;
  count.hidden = look.count === '';
  count.textContent = look.count;
}

function isSame(a: RowLook, b: RowLook): boolean {
  return (Object.keys(a) as (keyof RowLook)[]).every((key) => a[key] === b[key]);
}
