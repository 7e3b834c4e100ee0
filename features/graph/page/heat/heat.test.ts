/*
 * Checks the heat terrain on two levels. The first two tests open a whole universe page on a small
 * stubbed graph and drive it through its view, watching who takes a key press and how notes look
 * as modes and selection change. The others feed plain note records to the functions for warmth
 * and age and compare exact figures. The page tests share globals and the document body, which
 * openKitchen sets up and partly undoes when a test finishes.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { kitchenGraph, openMainUniverse, restUniverses, UNIVERSE_PAGE } from '../testing.ts';
import { heatOfNotes } from './model.ts';
import { latestNotes, shortAge } from './stats.ts';

const DAY = 86_400;

/**
 * The id, the page markup and the stubbed bridge are in place before the universe opens.
 */
function openKitchen() {
  setActiveUniverseId('u_heat');
  document.body.innerHTML = UNIVERSE_PAGE;
  const readCache = async () => kitchenGraph(['Tea', 'Milk', 'Lone']);
  vi.stubGlobal('orvane', { graph: { readCache } } as unknown as PageBridge);
  onTestFinished(() => {
    restUniverses();
    vi.unstubAllGlobals();
  });
  return openMainUniverse();
}

test('the keys of the terrain rest while the home page covers it', async () => {
  const { view } = await openKitchen();
  view.hud.toggleHeatmap();
  // dispatchEvent answers false once a listener has called preventDefault on a cancelable event,
  // which the terrain does only for keys it acts on.
  const isTaken = () =>
    !window.dispatchEvent(new KeyboardEvent('keydown', { key: 'z', cancelable: true }));
  expect(isTaken()).toBe(true);
  document.body.classList.add('tx-view-hub');
  expect(isTaken()).toBe(false);
  document.body.classList.remove('tx-view-hub');
});

test('notes in the heat terrain look warm again after one was chosen, or all were masked', async () => {
  const { state, graph, view } = await openKitchen();
  // Builds new arrays on each call, so an earlier snapshot keeps its values while the notes
  // change.
  const looks = () =>
    [...graph.meshes.values()].map(({ userData: { targetOpacity, targetScale } }) => [
      targetOpacity,
      targetScale,
    ]);
  const usual = looks();
  view.hud.toggleHeatmap();
  const warm = looks();
  expect(warm).not.toEqual(usual);

  view.selection.selectNode('Kitchen/Lone.md');
  expect(looks()).not.toEqual(warm);
  view.selection.clearSelection();
  expect(looks()).toEqual(warm);
  view.hud.toggleFocus();
  expect(looks()).not.toEqual(warm);
  view.hud.toggleFocus();
  expect(looks()).toEqual(warm);

  state.focusing = false; // a mode does not change in flight
  view.hud.toggleLayout();
  expect(looks()).toEqual(usual);
});

test('a note cools with the days since it changed, counted from the newest one', () => {
  const note = (id: string, days: number) => ({
    id,
    title: id,
    connections: 4,
    outgoing: 4,
    backlinks: 0,
    layer_index: 0 as const,
    mtime: 1_000_000_000 - days * DAY,
    tags: [],
    frontmatter: {},
    outgoing_links: [],
    incoming_links: [],
  });
  const notes = [note('new', 0), note('week', 8), note('old', 400)];
  const heat = (days: number) => [...heatOfNotes(notes, days).values()].map((h) => h.toFixed(2));
  // The newest has a base of 0.55 + 0.4 = 0.95, pressed to 0.8735 above the knee at 0.78, and
  // 0.8735 ** 1.25 gives 0.84.
  expect(heat(0)).toEqual(['0.84', '0.72', '0.11']);
  // Eight days lie outside the seven chosen, so 0.768 shrinks to 8% of itself, 0.061, and ends as
  // 0.03.
  expect(heat(7)).toEqual(['0.84', '0.03', '0.00']);
  const ages = new Map([
    ['new', 0],
    ['week', 8],
    ['old', 400],
  ]);
  expect(latestNotes(notes, (id) => ages.get(id)!, 30).map(({ id }) => id)).toEqual([
    'new',
    'week',
  ]);
  expect([0, 0.5, 8, 45, 400].map(shortAge)).toEqual(['1m', '12h', '8d', '1mo', '1y']);
});

test('a note to which thousands link does not make all others cold', () => {
  const notes = Array.from({ length: 1000 }, (_, i) => ({
    id: `${i}.md`,
    connections: 10,
    mtime: 9,
  }));
  // Of 1001 values the ten highest are passed over, so the yardstick is 10 connections, not 4000.
  // The hub's share is capped at 1, hence the equal heat.
  const heat = heatOfNotes([...notes, { id: 'hub.md', connections: 4000, mtime: 9 }], 0);
  expect(heat.get('0.md')).toBeGreaterThan(0.33);
  expect(heat.get('hub.md')).toBe(heat.get('0.md'));
});
