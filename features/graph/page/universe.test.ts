import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import type { GraphData } from '../common/types.ts';
import { type GraphViewHandle, mountGraphView } from './mount.ts';
import type { NoteData } from './nodes/note-node.ts';
import { kitchenGraph, restUniverses, UNIVERSE_PAGE } from './testing.ts';

const callbacks = {
  onOpenNote: vi.fn(),
  onClickNote: vi.fn(),
  onBackground: vi.fn(() => false),
};

beforeEach(() => {
  setActiveUniverseId('u_kitchen');
  const graph = kitchenGraph(['Tea', 'Milk', 'Honey', 'Bread', 'Salt', 'Lone']);
  const readCache = async () => withIndex(graph);
  vi.stubGlobal('orvane', { graph: { readCache } } as unknown as PageBridge);
  document.body.className = 'tx-reduce-motion';
  document.body.innerHTML = UNIVERSE_PAGE;
});
afterEach(() => {
  restUniverses();
  vi.restoreAllMocks();
  vi.clearAllMocks();
  vi.unstubAllGlobals();
});

/** With the index that the application writes itself: it links to every note. */
function withIndex({ nodes, edges }: GraphData): GraphData {
  const id = '_INDEX.md';
  const ids = nodes.map((node) => node.id);
  const index = { ...nodes[0]!, id, title: id, frontmatter: { role: 'system' } };
  return {
    nodes: [...nodes, { ...index, connections: ids.length, outgoing_links: ids }],
    edges: [...edges, ...ids.map((target) => ({ source: id, target }))],
  };
}

/** A universe in which every note has reached its place. */
async function openUniverse(): Promise<GraphViewHandle> {
  const view = await mountGraphView(callbacks);
  const { position, userData } = view.graph.meshes.get('Kitchen/Tea.md')!;
  const home = userData.structuredHome!;
  await vi.waitFor(() => expect(position.distanceTo(home)).toBeLessThan(0.01), {
    timeout: 40_000,
  });
  return view;
}

/** Where a note is on the canvas. */
function placeOf({ graph, camera }: GraphViewHandle, id: string): { x: number; y: number } {
  const { x, y } = graph.meshes.get(id)!.position.clone().project(camera);
  return { x: ((x + 1) / 2) * innerWidth, y: ((1 - y) / 2) * innerHeight };
}

test('a note can be chosen, and a click on the sky lets it go', async () => {
  const view = await openUniverse();
  const canvas = document.querySelector('canvas')!;
  const [lone, index] = ['Kitchen/Lone.md', '_INDEX.md'].map(
    (id) => view.graph.meshes.get(id)!.userData,
  ) as [NoteData, NoteData];
  expect(view.probe().nonBackground).toBeGreaterThan(200);
  await userEvent.click(canvas, { position: placeOf(view, 'Kitchen/Tea.md') });
  expect(callbacks.onClickNote).toHaveBeenCalledWith('Kitchen/Tea.md');
  expect(lone.targetOpacity).toBeCloseTo(0.1);
  expect(index.targetOpacity).toBeCloseTo(0.1); // no neighbour of everything
  await userEvent.click(canvas, { position: { x: 3, y: 3 } });
  expect(lone.targetOpacity).toBe(1);
});

test('who asked for stillness sees no note circle round the chosen one', async () => {
  const view = await openUniverse();
  const position = placeOf(view, 'Kitchen/Tea.md');
  await userEvent.click(document.querySelector('canvas')!, { position });
  const notes = [...view.graph.meshes.values()];
  const orbit = notes.find(({ userData }) => userData.orbit)!.userData.orbit!;
  const { angle } = orbit;
  await expect.poll(() => orbit.blend).toBeGreaterThan(0.5);
  expect(orbit.angle).toBe(angle);
});

test('the card of a note goes when the universe moves away below the pointer', async () => {
  const view = await openUniverse();
  const canvas = document.querySelector('canvas')!;
  const card = document.getElementById('preview')!;
  const point = (type: string, buttons = 0, beside = 0) => {
    const { x, y } = placeOf(view, 'Kitchen/Tea.md');
    const place = { clientX: x + beside, clientY: y };
    canvas.dispatchEvent(new PointerEvent(type, { ...place, buttons }));
  };
  const hoverNote = () =>
    vi.waitFor(() => {
      point('pointermove');
      expect(card.classList).toContain('on');
    });
  await hoverNote();
  canvas.dispatchEvent(new WheelEvent('wheel', { deltaY: -100 }));
  expect(card.classList).not.toContain('on');
  await hoverNote();
  point('pointermove', 1, 40);
  expect(card.classList).not.toContain('on');
});

test('a double click opens the note, though the first click begins a flight to it', async () => {
  const view = await openUniverse();
  const position = placeOf(view, 'Kitchen/Milk.md');
  await userEvent.dblClick(document.querySelector('canvas')!, { position });
  expect(callbacks.onOpenNote).toHaveBeenCalledExactlyOnceWith('Kitchen/Milk.md');
});

test('whoever sees the whole universe still does in a narrower window', async () => {
  const [width, height] = [innerWidth, innerHeight];
  const view = await openUniverse();
  const xs = () => [...view.graph.meshes.keys()].map((id) => placeOf(view, id).x);
  await page.viewport(240, height);
  await expect.poll(() => view.camera.aspect).toBeCloseTo(240 / height);
  await expect.poll(() => Math.min(...xs())).toBeGreaterThan(0);
  expect(Math.max(...xs())).toBeLessThan(240);
  await page.viewport(width, height);
});

test('notes picked together with Shift have a ring each, until one clicks beside them', async () => {
  const view = await openUniverse();
  const canvas = document.querySelector('canvas')!;
  const rings = () => document.querySelectorAll('.picked-ring');
  const modifiers: ['Shift'] = ['Shift'];
  await userEvent.click(canvas, { position: placeOf(view, 'Kitchen/Tea.md'), modifiers });
  await userEvent.click(canvas, { position: placeOf(view, 'Kitchen/Lone.md'), modifiers });
  await vi.waitFor(() => expect(rings()).toHaveLength(2), { timeout: 20_000 });
  const { x, width } = rings()[1]!.getBoundingClientRect();
  expect(Math.abs(x + width / 2 - placeOf(view, 'Kitchen/Lone.md').x)).toBeLessThan(5);
  await userEvent.click(canvas, { position: { x: 3, y: 3 }, modifiers });
  await vi.waitFor(() => expect(rings()).toHaveLength(0), { timeout: 20_000 });
});

test('where nothing can be drawn, notes can still be chosen', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const { getContext } = HTMLCanvasElement.prototype;
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(function (
    this: HTMLCanvasElement,
    kind: string,
  ) {
    return kind === 'webgl2' ? null : Reflect.apply(getContext, this, [kind]);
  } as typeof getContext);
  const view = await openUniverse();
  view.select('Kitchen/Tea.md');
  expect(view.graph.meshes.get('Kitchen/Lone.md')!.userData.targetOpacity).toBeCloseTo(0.1);
  expect(view.probe().drawCalls).toBe(0);
});
