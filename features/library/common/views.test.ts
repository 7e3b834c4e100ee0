import { expect, test } from 'vitest';
import type { LibraryViewNode } from './corpus-graph.ts';
import { graphExtract } from './views.ts';

test('the extract of a large library has all kinds, and what is selected', () => {
  const node = (id: string, kind: LibraryViewNode['kind']) => ({
    id,
    kind,
    title: id,
    members: [],
  });
  const nodes = [...'abcdef'].map((id) => node(id, 'book')).concat(node('x', 'article'));
  const edge = (a: string, b: string) => ({ a, b, kind: 'similar' as const, score: 2, detail: '' });
  const graph = { nodes, edges: [edge('c', 'd'), edge('c', 'e')] };
  const shown = (most: number, selected: string | null = null) =>
    graphExtract(graph, most, selected).nodes.map(({ id }) => id);
  expect(shown(3)).toEqual(['c', 'd', 'x']);
  expect(shown(3, 'f')).toEqual(['c', 'f', 'x']);
  expect(graphExtract(graph, 3, null).edges).toEqual([edge('c', 'd')]);
  expect(shown(7)).toHaveLength(7);
});
