/*
 * Cuts the result of strongestLinks off at several lengths to check its order on a graph of five
 * notes.
 */
import { expect, test } from 'vitest';
import type { GraphNode } from '../../common/types.ts';
import { buildAdjacency } from '../layout/graph.ts';
import { strongestLinks } from './strongest.ts';

test('the best link of every note comes before the second of any, each once', () => {
  const pairs = ['ab', 'ac', 'ad', 'bc', 'de', 'ea'].map((pair) => [pair[0]!, pair[1]!] as const);
  const adjacency = buildAdjacency(pairs.map(([source, target]) => ({ source, target })));
  const nodes = [...adjacency].map(([id, others]) => ({ id, connections: others.size }));
  const graph = { adjacency, nodeById: new Map(nodes.map((node) => [node.id, node as GraphNode])) };
  // The two letters are sorted, so `ea` and `ae` count as the same link.
  const linksOf = (most: number) =>
    strongestLinks(graph, most).map(({ source, target }) => [source, target].sort().join(''));
  expect(linksOf(1)).toEqual(['ab']);
  // `a` has four links and ranks first, so each other note takes it as partner; `bc` and `de` are
  // left for the second pass.
  expect(linksOf(4)).toEqual(['ab', 'ac', 'ad', 'ae']);
  expect(linksOf(99).sort()).toEqual(['ab', 'ac', 'ad', 'ae', 'bc', 'de']);
});
