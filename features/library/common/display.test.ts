import { expect, test } from 'vitest';
import type { CorpusEdge, LibrarySource } from './corpus-graph.ts';
import { emptyDisplay, foldersOf, isGraphShown, withGraph, withView } from './display.ts';
import { libraryView } from './views.ts';

const source = (id: string, author: string, kind: LibrarySource['kind'] = 'book') => ({
  id,
  path: id,
  title: id,
  author,
  kind,
});
const edge: CorpusEdge = { a: 'Essais', b: 'Prix', kind: 'tension', score: 1, detail: '' };
const graph = {
  nodes: [
    source('Essais', 'Montaigne'),
    source('Lettres', 'montaigne'),
    source('Prix', 'Walras', 'article'),
    source('Jardin', '', 'project'),
  ],
  edges: [edge],
};
const look = (stored: object, built: typeof graph | null = graph) =>
  withGraph(emptyDisplay(libraryView(stored)), built);

test('the sources that are read come as the chosen view has them, and stay when it changes', () => {
  const books = look({ preset: 'livres' });
  expect(books.shown.nodes.map(({ id }) => id)).toEqual(['Essais', 'Lettres']);
  const authors = withView({ ...books, selected: 'Essais' }, libraryView({ preset: 'auteurs' }));
  expect(authors.shown.nodes.map(({ title }) => title)).toEqual(['Montaigne', 'Walras']);
  expect([authors.selected, authors.graph.nodes.length]).toEqual(['Essais', 3]);
});

test.each([
  ['draws its sources', { preset: 'tout' }, graph, true],
  ['leaves it to the gallery to say that it has none', { preset: 'personas' }, graph, false],
  ['waits for the first ones', { preset: 'personas' }, null, true],
])('a view as a graph %s', (_case, stored, built, isGraph) => {
  expect(isGraphShown(look(stored, built))).toBe(isGraph);
});

test('a tension between authors is looked for in all their sources', () => {
  const { shown } = look({ preset: 'auteurs' });
  expect(shown.edges.map(({ a, b }) => [foldersOf(shown, a), foldersOf(shown, b)])).toEqual([
    [['Essais', 'Lettres'], 'Prix'],
  ]);
});
