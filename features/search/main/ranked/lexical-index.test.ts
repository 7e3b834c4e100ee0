import { expect, test } from 'vitest';
import { parseNote } from './chunker.ts';
import { LexicalIndex } from './lexical-index.ts';

function indexOf(notes: Record<string, string>): LexicalIndex {
  const index = new LexicalIndex();
  for (const [path, text] of Object.entries(notes)) index.upsert(parseNote(path, text, 1));
  return index;
}

const found = (index: LexicalIndex, text: string, mode: 'OR' | 'AND' = 'OR') =>
  index.searchChunks(text, mode).map(({ id }) => index.pathOfChunk(id));

test('a word counts most in a name, and a rare word more than a common one', () => {
  const index = indexOf({
    'a.md': 'The compost needs air, and compost needs time.',
    'Compost.md': 'Turn it now and then.',
    'b.md': 'Air and time. The garden.',
    'c.md': 'Air again, in the garden.',
  });
  expect(found(index, 'compost')).toEqual(['Compost.md', 'a.md']);
  expect(found(index, 'garden time')[0]).toBe('b.md');
  expect(found(index, 'compost air', 'AND')).toEqual(['a.md']);
  expect(found(index, 'the')).toEqual([]);
});

test.each([
  ['four letters must be right', 'comp', []],
  ['five may be a beginning', 'compo', ['a.md']],
  ['six bear no error', 'compst', []],
  ['from seven on one error is forgiven', 'composition', ['b.md']],
  ['a missing letter', 'compositon', ['b.md']],
  ['a letter too many', 'compositions', ['b.md']],
  ['two errors', 'conpositon', []],
])('%s', (_case, word, paths) => {
  const index = indexOf({ 'a.md': 'composts', 'b.md': 'composition' });
  const others = word.startsWith('compo') && word.length === 5 ? [...paths, 'b.md'] : paths;
  expect(found(index, word).sort()).toEqual(others);
});

test('a note written again takes the place of the old one', () => {
  const index = indexOf({ 'a.md': 'alpha beta', 'b.md': 'alpha' });
  expect([index.docFreq('alpha'), index.docFreq('beta'), index.version]).toEqual([2, 1, 2]);
  index.upsert(parseNote('a.md', '# One\nalpha\n## Two\nalpha alpha', 2));
  expect([index.docFreq('alpha'), index.docFreq('beta'), index.version]).toEqual([2, 0, 3]);
  expect(found(index, 'beta')).toEqual([]);
  expect(index.remove('a.md')).toBe(true);
  expect(index.remove('a.md')).toBe(false);
  expect([index.noteCount, index.chunkCount, index.version]).toEqual([1, 1, 4]);
  for (let round = 0; round < 200; round++) index.upsert(parseNote('b.md', `alpha ${round}`, 3));
  expect(found(index, 'alpha')).toEqual(['b.md']);
  expect(found(index, '198')).toEqual([]);
});

test('notes are known by all their names, and by who links to whom', () => {
  const index = indexOf({
    'Projets/Plan.md': '---\ntitle: Roadmap\nalias: Feuille de route\n---\n[[B]] [[plan]]',
    'x/b.md': '',
    'y/B.md': '',
    'c.md': 'See [[feuille de route]]',
    'd.md': '',
  });
  expect(index.entry('Projets/Plan.md')?.titleKeys).toEqual([
    'roadmap',
    'feuille de route',
    'plan',
  ]);
  expect(index.pathsWithTitleKey('b')).toEqual(['x/b.md', 'y/B.md']);
  const neighbours = ['c.md', 'x/b.md', 'y/B.md'];
  expect([...index.linkNeighbours('Projets/Plan.md')].sort()).toEqual(neighbours);
  expect([...index.linkNeighbours('x/b.md')]).toEqual(['Projets/Plan.md']);
});

test('a note is found by its context, once that has come', () => {
  const index = indexOf({ 'a.md': 'alpha' });
  let context = '';
  index.setContextProvider(() => context);
  expect(index.refreshContext('a.md')).toBe(false);
  context = 'fermentation';
  expect(index.refreshContext('a.md')).toBe(true);
  expect(index.refreshContext('a.md')).toBe(false);
  expect(found(index, 'fermentation')).toEqual(['a.md']);
});
