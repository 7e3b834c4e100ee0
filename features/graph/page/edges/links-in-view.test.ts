/*
 * Runs linksInView on 40 leaves and four hubs, to check that it serves each note in view and
 * repeats no pair.
 */
import { expect, test } from 'vitest';
import type { GraphNode } from '../../common/types.ts';
import { buildAdjacency } from '../layout/graph.ts';
import { linksInView, type Spot } from './links-in-view.ts';

test('every linked note in view has a line, though some notes have most of the links', () => {
  const leaves = Array.from({ length: 40 }, (_, i) => `leaf ${i}`);
  const hubs = ['a', 'b', 'c', 'd'];
  const edges = leaves.flatMap((source, i) => [
    { source, target: leaves[i ^ 1]! }, // each knows one other, and all know the hubs
    ...hubs.map((target) => ({ source, target })),
  ]);
  const adjacency = buildAdjacency(edges);
  const nodes = [...adjacency].map(([id, others]) => ({ id, connections: others.size }));
  const graph = { adjacency, nodeById: new Map(nodes.map((node) => [node.id, node as GraphNode])) };
  // Neighbours stand 30 pixels apart, above the least length of 24, so no link is too short to be
  // chosen.
  const spots = new Map(nodes.map(({ id }, i): [string, Spot] => [id, [i * 30, 0]]));
  const choose = (view: typeof spots, few: number) => linksInView(graph, view, { few, most: 999 });
  // With `few` at 0 the second pass returns at once, which leaves only the links that serve a
  // note.
  const served = (view: typeof spots) => new Set(choose(view, 0).flat());

  expect(served(spots).size).toBe(44);
  const near = new Map([...spots].slice(0, 9));
  // A link may lead to a note out of view, hence a superset.
  expect(served(near).isSupersetOf(new Set(near.keys()))).toBe(true);
  const all = choose(spots, 999).map((link) => link.toSorted().join());
  expect(new Set(all).size).toBe(all.length);
  // The 40 leaves form 20 pairs, each listed from both sides in `edges` but counted once.
  expect(all.length).toBe(20 + 40 * 4);
});
