/*
 * Stores a layout or a look with paths into a folder, tells the page that the folder was renamed,
 * and reads storage back to see the paths follow. Each listener is set up before the rename is
 * told, and it has to write at once, because storage is read right afterwards.
 */
import { expect, test } from 'vitest';
import { tellPage } from '#base/page/page-events.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { configIn } from '../../common/dashboard/layout.ts';
import { openLayoutStore } from './layout-store.ts';
import {
  followMovedImages,
  readDashboardAppearance,
  writeDashboardAppearance,
} from './look/store.ts';

// The card has to come through parsing with its cfg intact, which is checked before the rename.
test('a card goes on to show its note after the folder of the note was renamed', () => {
  const pinned = { id: 'pinned', x: 0, y: 0, w: 10, h: 8, cfg: { path: 'Boissons/Thé.md' } };
  const home = { id: 'home', name: '', widgets: [pinned] };
  writeStoredJson('DASHBOARD_LAYOUT', { v: 2, activeId: 'home', tabs: [home] });
  const store = openLayoutStore();
  expect(store.board.widgets[0]?.cfg).toEqual(pinned.cfg);
  tellPage('orvane:note-renamed', { oldPath: 'Boissons', newPath: 'Chaud', kind: 'folder' });
  expect(configIn(readStoredJson('DASHBOARD_LAYOUT', null), 'pinned').path).toBe('Chaud/Thé.md');
  store.close();
});

// The logo is stored with a leading slash and comes back without it, yet its folder is still
// matched.
test('background and logo stay after their folder was renamed', () => {
  const look = readDashboardAppearance();
  const boards = { home: { background: { image: 'Photos/b.png' } } };
  const header = { ...look.header, logoImage: '/Photos/logo.png' };
  writeDashboardAppearance({ ...look, header, boards });
  const stop = followMovedImages(() => {});
  tellPage('orvane:note-renamed', { oldPath: 'Photos', newPath: 'Images', kind: 'folder' });
  stop();
  const { header: logo, boards: own } = readDashboardAppearance();
  expect([logo.logoImage, own.home?.background?.image]).toEqual([
    'Images/logo.png',
    'Images/b.png',
  ]);
});
