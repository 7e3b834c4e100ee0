import { expect, onTestFinished, test, vi } from 'vitest';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import type { GraphData, GraphNode } from '../../common/types.ts';
import { forceLayoutStats, startForceLayout } from './client.ts';
import { createForceLayout, FORCE_LAYOUT_TICKS } from './run.ts';

const layers = Uint8Array.from({ length: 40 }, (_, i) => i % 4);
const links = Uint32Array.from({ length: 60 }, (_, i) => (i * 7) % 40);

test('a run works in small steps and ends with every note in reach', () => {
  const run = createForceLayout({ layers, links });
  expect(run.advance(0)).toBe(false);
  expect(run.remaining).toBe(FORCE_LAYOUT_TICKS - 1);
  run.finish();
  expect([run.done, run.remaining, run.advance(0)]).toEqual([true, 0, true]);
  const positions = run.positions();
  const heights = [0, 0, 0, 0];
  for (let i = 0; i < 40; i++) {
    expect(Math.hypot(positions[i * 3]!, positions[i * 3 + 1]!)).toBeLessThan(540.001);
    heights[i % 4]! += positions[i * 3 + 2]! / 10;
  }
  expect(heights).toEqual(heights.toSorted((a, b) => a - b)); // layer above layer
});

test('notes make room for each other', () => {
  const run = createForceLayout({ layers: new Uint8Array(40), links: new Uint32Array() });
  run.finish();
  const places = run.positions();
  const room = Array.from({ length: 40 * 40 }, (_, pair) => {
    const [i, j] = [Math.floor(pair / 40) * 3, (pair % 40) * 3];
    const way = [0, 1, 2].map((axis) => places[i + axis]! - places[j + axis]!);
    return i === j ? Number.POSITIVE_INFINITY : Math.hypot(...way);
  });
  expect(Math.min(...room)).toBeGreaterThan(30);
});

test('a new note begins beside those it is linked to', () => {
  const known = Float32Array.of(400, 0, 0, 420, 0, 0, Number.NaN, Number.NaN, Number.NaN);
  const run = createForceLayout({
    layers: new Uint8Array(3),
    links: Uint32Array.of(2, 0, 1, 2),
    known,
  });
  const [x, y] = run.positions().subarray(6);
  expect(Math.hypot(x! - 410, y!)).toBeLessThan(30);
});

test('the page gets positions from another thread, and the next start needs none', async () => {
  setActiveUniverseId('u_force');
  const ids = ['a.md', 'b.md', 'c.md'];
  const data: GraphData = {
    nodes: ids.map((id) => ({ id, layer_index: 0 }) as GraphNode),
    edges: [{ source: 'a.md', target: 'b.md' }],
  };
  const moved = vi.fn();
  startForceLayout(data, moved);
  await vi.waitFor(() => expect(forceLayoutStats().settledAt).toBeGreaterThan(0), {
    timeout: 20_000,
  });
  const [, settled] = moved.mock.lastCall!;
  await new Promise((resolve) => setTimeout(resolve, 50)); // the positions are kept meanwhile

  const again = vi.fn();
  const stop = startForceLayout(data, again);
  await vi.waitFor(() => expect(again).toHaveBeenCalledWith(ids, settled), { timeout: 20_000 });
  expect(forceLayoutStats().pending).toBe(false);
  stop();
});

test.each([
  [
    'may be started',
    () => {
      throw new Error('refused');
    },
  ],
  [
    'comes to be',
    function (this: Worker) {
      return Object.assign(new EventTarget(), {
        postMessage(this: Worker) {
          setTimeout(() => this.onerror?.(new ErrorEvent('error')));
        },
        terminate() {},
      });
    },
  ],
])('the notes find their places also where no thread %s', async (_why, makeWorker) => {
  setActiveUniverseId(`u_${_why.length}`);
  vi.stubGlobal('Worker', makeWorker);
  onTestFinished(() => void vi.unstubAllGlobals());
  const data: GraphData = {
    nodes: [{ id: 'a.md', layer_index: 0 } as GraphNode, { id: 'b.md' } as GraphNode],
    edges: [],
  };
  const moved = vi.fn();
  onTestFinished(startForceLayout(data, moved));
  await vi.waitFor(() => expect(moved).toHaveBeenCalled(), { timeout: 20_000 });
  expect(forceLayoutStats().pending).toBe(false);
});
