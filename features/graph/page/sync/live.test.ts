import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { connectNotes } from '../../common/connect.ts';
import { packNotes } from '../../common/packed.ts';
import type { GraphData } from '../../common/types.ts';
import { placeAmongNeighbours, startLiveGraph } from './live.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Notes by name, with the notes they link to. */
function graphOf(notes: Record<string, string[]>, title = '', mtime = 0): GraphData {
  return runOut(
    connectNotes(
      Object.entries(notes).map(([id, links]) => ({
        id,
        title: title || id,
        tags: [],
        frontmatter: {},
        mtime,
        outgoing_links: links,
      })),
    ),
  );
}

function runOut<Result>(work: Generator<void, Result>): Result {
  for (;;) {
    const { done, value } = work.next();
    if (done) return value;
  }
}

/** A vault that tells of changes and answers with its graph as it is at that moment. */
function openVault(first: GraphData) {
  const vault = { graph: first, builds: 0, change: (_paths: string[]) => {} };
  const buildLive = async ({ known }: { known: string | null }) => {
    vault.builds++;
    const places = new Map(vault.graph.nodes.map(({ id }, place) => [id, place]));
    const text = runOut(packNotes(vault.graph.nodes, places));
    return { revision: text, packed: text === known ? null : new TextEncoder().encode(text) };
  };
  const onChanged = (listener: (payload: object) => void) => {
    vault.change = (paths) => listener({ paths });
    return () => {};
  };
  vi.stubGlobal('orvane', { graph: { buildLive }, vault: { onChanged } } as unknown as PageBridge);
  return vault;
}

test('the universe hears of notes and links that come and go', async () => {
  const data = graphOf({ 'a.md': ['b.md'], 'b.md': [] });
  const vault = openVault(data);
  const onGraph = vi.fn((next: GraphData) => void Object.assign(data, next));
  const onNotes = vi.fn();
  const stop = startLiveGraph({ data, revision: null, onNotes, onGraph });
  await vi.advanceTimersByTimeAsync(0);
  expect(onGraph).not.toHaveBeenCalled();

  const changeTo = async (graph: GraphData, paths: string[]) => {
    vault.graph = graph;
    vault.change(paths);
    await vi.advanceTimersByTimeAsync(1600);
  };
  await changeTo(graphOf({ 'a.md': ['c.md'], 'c.md': [] }), ['c.md']);
  expect(onGraph.mock.lastCall).toMatchObject([{}, { added: ['c.md'], removed: ['b.md'] }]);
  await changeTo(graphOf({ 'a.md': [], 'c.md': [] }), ['a.md']);
  expect(onGraph.mock.lastCall).toMatchObject([{}, { added: [], removed: [] }]);
  onNotes.mockClear();
  const retitled = vi.fn();
  const unsubscribe = eventBus.on('graph:notes-changed', retitled);
  await changeTo(graphOf({ 'a.md': [], 'c.md': [] }, 'New title', 1), ['a.md']);
  unsubscribe();
  expect(onNotes).toHaveBeenCalledOnce();
  expect(retitled).toHaveBeenCalledWith({ areRetitled: true });
  expect(onGraph).toHaveBeenCalledTimes(2);
  stop();
});

test('a note that keeps saving itself does not starve the graph', async () => {
  const data = graphOf({ 'a.md': [] });
  const vault = openVault(data);
  const stop = startLiveGraph({ data, revision: null, onNotes: vi.fn(), onGraph: vi.fn() });
  await vi.advanceTimersByTimeAsync(0);
  for (let second = 0; second < 11; second++) {
    vault.change(['a.md']);
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(vault.builds).toBe(2);
  stop();
});

test('a new note appears among those it is linked to', () => {
  const { nodes } = graphOf({
    'new.md': ['a.md', '_INDEX.md'],
    'a.md': [],
    'b.md': ['new.md'],
    '_INDEX.md': [],
  });
  const at = (x: number) => ({ x, y: 0, z: 0 });
  const positions = new Map([
    ['a.md', at(10)],
    ['b.md', at(20)],
    ['_INDEX.md', at(900)],
  ]);
  expect(placeAmongNeighbours(nodes[0]!, (id) => positions.get(id))).toEqual([15, 0, 0]);
  expect(placeAmongNeighbours(nodes[0]!, () => undefined)).toBeNull();
});
