// The tree's native menus: what they ask for, and what is done with the answer.

import { isMacPlatform } from '#base/common/shortcuts.ts';
import { currentLanguage, localeForLanguage, translate, translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { PublishTarget } from '#contract/channels/publish.ts';
import type { TreeMenuKind } from '#contract/channels/tree.ts';
import type { Language } from '#contract/texts/languages.ts';
import { displayName, isMd, type TreeEntry } from '#vault/common/paths/entries.ts';
import {
  clearHiddenPaths,
  HIDDEN_MENU_LIMIT,
  hidePath,
  hidePaths,
  readHiddenPaths,
  shortPathLabel,
  sortPathsByDepth,
  unhidePath,
} from '#vault/page/hidden-paths.ts';
import { type TreeOperation, treeErrorToast } from './errors.ts';
import type { TreeNaming } from './naming.ts';
import { type TreeOperations, type TreePanel, tellError } from './operations.ts';

/** A menu must not wait longer for what it tells besides. */
const PATIENCE_MS = 150;

export function createMenus(
  panel: TreePanel,
  { operations, naming }: { operations: TreeOperations; naming: TreeNaming },
) {
  const { state, options } = panel;

  return { openEntryMenu, openSelectionMenu, openBlankMenu };

  async function openEntryMenu(entry: TreeEntry): Promise<void> {
    const { path, kind } = entry;
    const openMenu = getOrvane()?.tree?.contextMenu;
    if (!openMenu) return;
    try {
      const [mtimeLabel, publishing] = await Promise.all([
        modifiedLine(path),
        publishingOf({ kind, path }),
      ]);
      const action = await openMenu({
        kind,
        hasDelete: true,
        hasOpenSide: kind === 'note' && options.onOpenNoteSide !== undefined,
        labels: treeMenuLabels(kind),
        ...(mtimeLabel !== undefined && { mtimeLabel }),
        ...publishing?.labels,
      });
      if (action === null || publishing?.run(action)) return;
      await attempt(action, displayName(path), () => runEntryAction(action, entry));
    } catch (error) {
      console.warn('[folder-tree] native context menu failed', error);
    }
  }

  async function openSelectionMenu(): Promise<void> {
    const openMenu = getOrvane()?.tree?.contextMenu;
    const paths = panel.selectedPaths();
    if (!openMenu || paths.length === 0) return;
    const notes = paths.filter((path) => (state.isTaken(path) ? !state.isAsset(path) : isMd(path)));
    try {
      const publishing =
        notes.length < 2 ? undefined : await publishingOf({ kind: 'selection', paths: notes });
      const name = translate('tree.ctx.selectionCount', { n: paths.length });
      const action = await openMenu({
        kind: 'multi',
        hasDelete: true,
        hasOpenSide: false,
        labels: treeMenuLabels('multi'),
        selectionLabel: name,
        ...publishing?.labels,
      });
      if (action === null || publishing?.run(action)) return;
      await attempt(action, name, () => runSelectionAction(action, paths), 'move');
    } catch (error) {
      console.warn('[folder-tree] native multi context menu failed', error);
    }
  }

  /** What was hidden can be shown again. */
  async function openBlankMenu(): Promise<void> {
    const openMenu = getOrvane()?.tree?.contextMenu;
    const hidden = sortPathsByDepth(readHiddenPaths()).slice(0, HIDDEN_MENU_LIMIT);
    if (!openMenu || hidden.length === 0) return;
    try {
      const action = await openMenu({
        kind: 'blank',
        hasDelete: false,
        hasOpenSide: false,
        labels: treeMenuLabels('blank'),
        hiddenPaths: hidden.map((path) => ({ path, label: shortPathLabel(path) })),
      });
      if (action === 'unhideAll') clearHiddenPaths();
      else if (action?.startsWith('unhide:')) unhidePath(action.slice('unhide:'.length));
    } catch (error) {
      console.warn('[folder-tree] native blank context menu failed', error);
    }
  }

  function runEntryAction(action: string, entry: TreeEntry): unknown {
    const { path } = entry;
    const actions: Readonly<Record<string, () => unknown>> = {
      open: () => options.onSelectNote(path),
      openSide: () => options.onOpenNoteSide?.(path),
      rename: () => naming.startRename(path),
      duplicate: () => operations.duplicate(entry),
      move: () => operations.askWhereTo([entry]),
      copyPath: () => navigator.clipboard?.writeText(path) ?? Promise.reject('UNKNOWN'),
      reveal: () => getOrvane()?.vault?.reveal?.(path),
      createNote: () => createIn(path, 'note'),
      createFolder: () => createIn(path, 'folder'),
      delete: () => operations.trash([entry]),
      hide: () => hidePath(path),
    };
    return Object.hasOwn(actions, action) ? actions[action]?.() : undefined;
  }

  function runSelectionAction(action: string, paths: readonly string[]): unknown {
    const entries = paths.map((path) => ({ path, kind: 'note' as const }));
    const actions: Readonly<Record<string, () => unknown>> = {
      open: () => openAll(paths),
      move: () => operations.askWhereTo(entries),
      hide: () => hidePaths(paths),
      delete: () => operations.trash(entries),
    };
    return Object.hasOwn(actions, action) ? actions[action]?.() : undefined;
  }

  function createIn(folder: string, kind: 'note' | 'folder'): Promise<void> {
    state.currentFolder = folder;
    return naming.createUntitled(kind);
  }

  function openAll(paths: readonly string[]): void {
    for (const path of paths) {
      if (state.isAsset(path)) options.onSelectAsset?.(path);
      else options.onSelectNote(path);
    }
    state.selection.clear();
    panel.render();
  }

  async function publishingOf(target: PublishTarget) {
    const { publishing } = options;
    if (!publishing) return undefined;
    const status = await inTime(publishing.statusOf(target));
    if (!status) return undefined;
    return {
      labels: publishing.labelsOf(status, target.kind === 'selection' ? 'multi' : target.kind),
      /** False for an action that is none of publishing. */
      run(action: string): boolean {
        if (!publishing.isAction(action)) return false;
        publishing.run(action, target, status);
        return true;
      },
    };
  }
}

/** What fails is told in the words of what was asked for. */
async function attempt(
  action: string,
  name: string,
  run: () => unknown,
  otherwise: TreeOperation = 'rename',
): Promise<void> {
  try {
    await run();
  } catch (error) {
    console.warn('[folder-tree] ctx action failed', action, error);
    const told: readonly TreeOperation[] = ['duplicate', 'move', 'reveal', 'copyPath', 'delete'];
    const operation = told.find((known) => known === action) ?? otherwise;
    tellError(treeErrorToast(operation, error, name));
  }
}

async function modifiedLine(path: string): Promise<string | undefined> {
  const stat = getOrvane()?.vault?.stat;
  const found = await inTime(stat?.(path));
  return found && Number.isFinite(found.mtime)
    ? modifiedLabel(found.mtime, currentLanguage())
    : undefined;
}

function modifiedLabel(mtime: number, language: Language): string {
  const date = new Intl.DateTimeFormat(localeForLanguage(language), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  }).format(mtime);
  return translateIn(language, 'tree.ctx.modified', { date });
}

/** Undefined for an answer that comes too late, or never. */
function inTime<Answer>(answer: Promise<Answer> | undefined): Promise<Answer | undefined> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, PATIENCE_MS);
    const settle = (value?: Answer) => {
      clearTimeout(timer);
      resolve(value);
    };
    Promise.resolve(answer).then(settle, () => settle());
  });
}

function treeMenuLabels(kind: TreeMenuKind): Record<string, string> {
  const named = { note: 'Note', folder: 'Folder', multi: 'Selection', blank: 'Note' }[kind];
  const keys: Readonly<Record<string, string>> = {
    open: kind === 'multi' ? 'openSelection' : 'open',
    openSide: 'openSide',
    rename: 'rename',
    duplicate: 'duplicate',
    move: 'move',
    copyPath: 'copyPath',
    reveal: isMacPlatform() ? 'reveal' : 'revealElsewhere',
    createNote: 'createNote',
    createFolder: 'createFolder',
    delete: `delete${named}`,
    hide: `hide${named}`,
    unhideMenu: 'unhide',
    unhideAll: 'unhideAll',
  };
  return Object.fromEntries(
    Object.entries(keys).map(([action, key]) => [action, translate(`tree.ctx.${key}`)]),
  );
}
