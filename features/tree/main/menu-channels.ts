// The folder tree's menus: which actions each kind of entry has, in which order.

import { isRecord } from '#base/common/records.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { TreeMenuKind, TreeMenuRequest } from '#contract/channels/tree.ts';
import type { MenuItem, Shell } from '#shell/types.ts';

/** Hidden paths offered at most. */
const MOST_HIDDEN = 20;

export function registerTreeMenuHandlers(shell: Shell): void {
  handleTyped('tree:contextMenu', async ({ window }, sent) => {
    const groups = isMenuRequest(sent) ? menuGroups(sent) : [];
    const items = groups.filter((group) => group.length > 0).flatMap(separated);
    return items.length > 0 && !window.closed ? shell.popUpMenu(items, window) : null;
  });
}

function menuGroups(request: TreeMenuRequest): MenuItem[][] {
  const { kind, labels, mtimeLabel, selectionLabel } = request;
  const actions = (...ids: string[]) => ids.map((id) => action(id, labels));
  const openSide = request.hasOpenSide ? actions('openSide') : [];
  const remove = request.hasDelete ? [{ ...action('delete', labels), isDanger: true }] : [];
  const common = [
    [{ ...action('rename', labels), accelerator: 'F2' }, ...actions('duplicate', 'move')],
    actions('hide'),
    publishing(request),
    actions('copyPath', 'reveal'),
    remove,
  ];
  const menus: Readonly<Record<TreeMenuKind, () => MenuItem[][]>> = {
    note: () => [told(mtimeLabel), [...actions('open'), ...openSide], ...common],
    folder: () => [told(mtimeLabel), actions('createNote', 'createFolder'), ...common],
    multi: () => [
      ...[told(selectionLabel), actions('open'), actions('move'), actions('hide')],
      ...[publishing(request), remove],
    ],
    blank: () => hiddenPaths(request),
  };
  return menus[kind]();
}

function hiddenPaths({ hiddenPaths = [], labels }: TreeMenuRequest): MenuItem[][] {
  const paths = hiddenPaths
    .filter(({ path }) => path !== '')
    .slice(0, MOST_HIDDEN)
    .map(({ path, label }) => ({ id: `unhide:${path}`, label: label || path }));
  if (paths.length === 0) return [];
  const submenu: MenuItem = {
    ...action('unhideMenu', labels),
    kind: 'submenu',
    items: [...paths, SEPARATOR, action('unhideAll', labels)],
  };
  return [[submenu]];
}

function publishing({ publish, publishLabels = {}, publishInfo }: TreeMenuRequest): MenuItem[] {
  if (publish === undefined) return [];
  if (publish === 'unpublished') return [action('publish', publishLabels)];
  const actions = ['publishCopyLink', 'publishUpdate', 'publishUnpublish'];
  return [...told(publishInfo), ...actions.map((id) => action(id, publishLabels))];
}

const SEPARATOR: MenuItem = { id: 'separator', kind: 'separator' };

function separated(group: MenuItem[], at: number): MenuItem[] {
  return at === 0 ? group : [SEPARATOR, ...group];
}

function action(id: string, labels: Readonly<Record<string, string>>): MenuItem {
  return { id, label: (Object.hasOwn(labels, id) && labels[id]) || id };
}

/** A line that only tells something. */
function told(label: string | undefined): MenuItem[] {
  return label ? [{ id: 'told', label, enabled: false }] : [];
}

function isMenuRequest(value: unknown): value is TreeMenuRequest {
  if (!isRecord(value)) return false;
  const { kind, hiddenPaths, publish } = value;
  return (
    ['note', 'folder', 'multi', 'blank'].some((known) => known === kind) &&
    [value.hasDelete, value.hasOpenSide].every((flag) => typeof flag === 'boolean') &&
    [value.mtimeLabel, value.selectionLabel, value.publishInfo].every(isTextOrNone) &&
    isTexts(value.labels) &&
    (hiddenPaths === undefined ||
      (Array.isArray(hiddenPaths) &&
        hiddenPaths.every(
          (hidden) =>
            isRecord(hidden) && typeof hidden.path === 'string' && typeof hidden.label === 'string',
        ))) &&
    (publish === undefined ||
      ((publish === 'unpublished' || publish === 'published') && isTexts(value.publishLabels)))
  );
}

function isTexts(value: unknown): value is Record<string, string> {
  return isRecord(value) && Object.values(value).every((text) => typeof text === 'string');
}

function isTextOrNone(value: unknown): boolean {
  return value === undefined || typeof value === 'string';
}
