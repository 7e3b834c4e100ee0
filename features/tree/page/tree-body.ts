// Draws the sections of the folder tree, and draws again only what changed.

import { FRAME_ICONS, UI_ICONS, type UiIcon } from '#base/common/icons.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import { arrangeChildren } from '#base/ui/arrange-children.ts';
import { createElement } from '#base/ui/markup.ts';
import type { FolderTreeOptions } from './options.ts';
import { bannerMarkup, createRecents, emptyMarkup } from './recents.ts';
import { createRowList } from './row-list.ts';
import { drawRow, listRows, type RowPainter, type TreeRow } from './rows.ts';
import { FOLDERS_SECTION, RECENTS_SECTION, type TreeState } from './state.ts';

export type TreeBody = ReturnType<typeof createTreeBody>;

let panels = 0;

export function createTreeBody(
  { body, count }: { body: HTMLElement; count: HTMLElement },
  state: TreeState,
  { readOnly = false, getRecentNotes }: FolderTreeOptions,
) {
  const panel = ++panels;
  const ids = new Map<string, string>();
  const recents = createRecents(state);
  const recentSection = createSection(RECENTS_SECTION, 'tree.section.recents', 'clock');
  const folderSection = createSection(FOLDERS_SECTION, 'tree.section.folders', 'folder');
  // They get the keyboard back, whichever rows they have then.
  for (const list of [recentSection.dom, folderSection.content]) list.dataset.rowList = '';

  let rows: readonly TreeRow[] = [];
  let creation: HTMLElement | null = null;
  let drawnRecents = '';
  /** The row that the keyboard reaches first; it need not exist now. */
  let activePath: string | null = null;
  let tabStop: HTMLElement | undefined;
  let isDrawing = false;

  const painter: RowPainter = {
    state,
    isReadOnly: readOnly,
    namesChildren: true,
    idOf(path) {
      let id = ids.get(path);
      if (!id) ids.set(path, (id = `ft${panel}-r${ids.size + 1}`));
      return id;
    },
  };
  const list = createRowList<TreeRow>({
    dom: folderSection.content,
    scroller: body,
    keyOf: ({ node }) => node.fullPath,
    draw: (row, element) => drawRow(row, element, painter),
    onDrawn: placeTabStop,
  });
  body.addEventListener('focusin', ({ target }) => {
    const path = (target as Element).closest<HTMLElement>('.ft-row[data-path]')?.dataset.path;
    if (path === undefined) return;
    activePath = path;
    placeTabStop();
  });

  return {
    render,
    /** Rows leave and come while it draws: a focus that is lost then was not given up. */
    isDrawing: () => isDrawing,
    recentNotesOf: recents.notesOf,
    reveal: (path: string) => list.reveal(path),
    get activePath(): string | null {
      return activePath;
    },
    /** Gives the keyboard to a row, `offset` rows from `path`; false where there is none. */
    focusRow(path: string, offset = 0): boolean {
      const at = rows.findIndex(({ node }) => node.fullPath === path);
      return focusAt(at === -1 ? -1 : at + offset);
    },
    focusFirst: () => focusAt(0),
    focusLast: () => focusAt(rows.length - 1),
    /** Of every file that is drawn or would be, from top to bottom. */
    filePaths(): string[] {
      const recent = getRecentNotes ? recents.rows().map(({ path }) => path) : [];
      const listed = rows.flatMap(({ node }) => (node.isFolder ? [] : node.fullPath));
      return [...recent, ...listed];
    },
    destroy: () => list.destroy(),
  };

  function render(): void {
    const focused = document.activeElement;
    const hadFocus = focused?.matches('.ft-row-btn') && body.contains(focused);
    const activeAt = rows.findIndex(({ node }) => node.fullPath === activePath);
    isDrawing = true;
    try {
      draw();
    } finally {
      isDrawing = false;
    }
    if (activeAt !== -1 && !rows.some(({ node }) => node.fullPath === activePath)) {
      activePath = rows[Math.min(activeAt, rows.length - 1)]?.node.fullPath ?? null; // in its place
    }
    const { activeElement } = document;
    const isLost = activeElement === body || !body.contains(activeElement);
    if (hadFocus && isLost && activePath !== null) {
      const row = list.elementOf(activePath);
      row?.querySelector<HTMLElement>('button')?.focus({ preventScroll: true });
    }
  }

  function draw(): void {
    state.pruneSelection();
    const { focusFilter } = state;
    drawFolders();
    const parts: HTMLElement[] = [folderSection.dom];
    if (getRecentNotes && !focusFilter) {
      drawRecents();
      parts.unshift(recentSection.dom);
    }
    if (focusFilter) {
      parts.unshift(createElement(bannerMarkup(focusFilter.label, focusFilter.ids.size)));
    }
    const isNew = state.creating !== null && creation?.dataset.kind !== state.creating;
    if (isNew) creation = creationRow();
    if (state.creating === null) creation = null;
    arrangeChildren(body, creation ? [creation, ...parts] : parts);
    if (isNew) creation!.querySelector('input')!.focus({ preventScroll: true });
  }

  function drawFolders(): void {
    const total = state.visible.count;
    count.hidden = total === 0;
    count.textContent = total.toLocaleString(currentLocale());
    const isOpen = folderSection.draw(total, state.expanded.has(FOLDERS_SECTION));
    rows = isOpen ? listRows(state) : [];
    painter.namesChildren = list.fits(rows.length);
    list.show(rows);
    if (rows.length === 0) {
      const hasNotes = state.model.count > 0 || state.emptyFolders.size > 0;
      const text = hasNotes ? 'tree.tree.noResults' : 'tree.tree.empty';
      folderSection.content.append(createElement(emptyMarkup(text)));
    }
  }

  function drawRecents(): void {
    const isOpen = recentSection.draw(recents.rows().length, state.expanded.has(RECENTS_SECTION));
    const markup = isOpen ? recents.markup(!readOnly) : '';
    if (markup === drawnRecents) return;
    drawnRecents = markup;
    const { content } = recentSection;
    const buttons = () => [...content.querySelectorAll<HTMLElement>('button')];
    const focusedAt = buttons().indexOf(document.activeElement as HTMLElement);
    const focused = (document.activeElement as HTMLElement).dataset.recentPath;
    content.innerHTML = markup;
    if (focusedAt === -1) return;
    const same = buttons().find(({ dataset }) => focused && dataset.recentPath === focused);
    (same ?? buttons()[focusedAt] ?? buttons().at(-1))?.focus({ preventScroll: true }); // in its place
  }

  function creationRow(): HTMLElement {
    const kind = state.creating!;
    const folder = state.creationFolder;
    const row = createElement(
      `<div class="ft-create-row" data-kind="${kind}"><span class="tx-ic ft-create-icon">${UI_ICONS[kind === 'note' ? 'doc' : 'folder']}</span><span class="ft-create-dir"></span><input class="ft-create-input" data-passing data-slot="create-input" type="text" data-i18n-placeholder="tree.create.${kind}Placeholder" data-i18n-aria-label="tree.create.${kind}Placeholder" autocomplete="off" spellcheck="false"></div>`,
    );
    const place = row.querySelector<HTMLElement>('.ft-create-dir')!;
    place.textContent = place.title = folder ? `${folder}/` : translate('tree.create.rootDir');
    return row;
  }

  function focusAt(at: number): boolean {
    const path = rows[at]?.node.fullPath;
    const button = path !== undefined && list.reveal(path)?.querySelector('button');
    if (!button) return false;
    button.focus({ preventScroll: true });
    return true;
  }

  /** Tab leads to one row only; the arrows lead on from there. */
  function placeTabStop(): void {
    const row =
      (activePath !== null && list.elementOf(activePath)) ||
      folderSection.content.firstElementChild;
    const button = row?.querySelector('button') ?? undefined;
    if (button === tabStop) return;
    if (tabStop) tabStop.tabIndex = -1;
    if (button) button.tabIndex = 0;
    tabStop = button;
  }
}

function createSection(id: string, labelKey: string, icon: UiIcon) {
  const dom = createElement(
    `<div class="ft-section" data-section="${id}"><div class="ft-section-head" role="button" tabindex="0"><span class="tx-ic ft-section-icon">${UI_ICONS[icon]}</span><span class="ft-section-label" data-i18n="${labelKey}"></span><span class="ft-section-count"></span><span class="tx-ic ft-chev ft-section-chev">${FRAME_ICONS.chevron}</span></div></div>`,
  );
  const head = dom.firstElementChild as HTMLElement;
  const count = dom.querySelector<HTMLElement>('.ft-section-count')!;
  const content = document.createElement('div');
  content.className = 'ft-section-content';
  return {
    dom,
    content,
    /** Answers whether the section is open. */
    draw(total: number, isOpen: boolean): boolean {
      count.hidden = total === 0;
      count.textContent = total.toLocaleString(currentLocale());
      dom.classList.toggle('ft-section-open', isOpen);
      head.ariaExpanded = String(isOpen);
      arrangeChildren(dom, isOpen ? [head, content] : [head]);
      return isOpen;
    },
  };
}
