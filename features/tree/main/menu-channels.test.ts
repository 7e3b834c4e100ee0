import { beforeAll, beforeEach, expect, test } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import type { MenuItem, Shell } from '#shell/types.ts';
import { registerTreeMenuHandlers } from './menu-channels.ts';

let menu: readonly MenuItem[] | undefined;
let ask: ReturnType<typeof openTestPage>['ask'];

beforeAll(() => {
  const popUpMenu: Shell['popUpMenu'] = async (items) => {
    menu = items;
    return items.at(-1)?.id ?? null;
  };
  registerTreeMenuHandlers({ popUpMenu } as Shell);
  ask = openTestPage().ask;
});
beforeEach(() => {
  menu = undefined;
});

const drawn = (items: readonly MenuItem[] = menu ?? []): string =>
  items
    .map(({ id, kind, label, enabled, items }) => {
      if (kind === 'separator') return '|';
      const text = enabled === false ? `(${label})` : id;
      return items ? `${text} > ${drawn(items)}` : text;
    })
    .join(' ');

const request = { hasDelete: true, hasOpenSide: true, labels: { open: 'R&D' } };

test.each([
  [
    'a note',
    { kind: 'note', mtimeLabel: 'Modified' },
    '(Modified) | open openSide | rename duplicate move | hide | copyPath reveal | delete',
  ],
  [
    'a published folder',
    { kind: 'folder', publish: 'published', publishLabels: {}, publishInfo: 'Live' },
    'createNote createFolder | rename duplicate move | hide | ' +
      '(Live) publishCopyLink publishUpdate publishUnpublish | copyPath reveal | delete',
  ],
  [
    'a selection',
    { kind: 'multi', publish: 'unpublished', publishLabels: {}, selectionLabel: '2 items' },
    '(2 items) | open | move | hide | publish | delete',
  ],
  [
    'hidden paths',
    { kind: 'blank', hiddenPaths: [{ path: 'A/b.md', label: 'b' }] },
    'unhideMenu > unhide:A/b.md | unhideAll',
  ],
])('the menu of %s', async (_case, more, expected) => {
  expect(await ask('tree:contextMenu', { ...request, ...more })).toBe(menu?.at(-1)?.id);
  expect(drawn()).toBe(expected);
});

test('labels show as they were written, and a missing one shows its action', async () => {
  await ask('tree:contextMenu', { ...request, kind: 'note' });
  expect(menu?.slice(0, 2).map(({ label }) => label)).toEqual(['R&D', 'openSide']);
});

test.each([
  ['no request', null],
  ['an unknown kind', { ...request, kind: 'other' }],
  ['labels that are no texts', { ...request, kind: 'note', labels: { open: 5 } }],
  ['a publishing state without labels', { ...request, kind: 'note', publish: 'published' }],
  ['nothing hidden', { ...request, kind: 'blank', hiddenPaths: [] }],
])('%s opens no menu', async (_case, sent) => {
  expect([await ask('tree:contextMenu', sent), menu]).toEqual([null, undefined]);
});
