import { expect, test } from 'vitest';
import {
  commonFolder,
  isValidSlug,
  proposeSlugBase,
  slugCandidates,
  slugify,
  targetName,
} from './site-slug.ts';

test('only plain words joined by hyphens are an address', () => {
  const texts = ['abc', 'a-b', 'a1b', 'a'.repeat(40)];
  const others = ['ab', 'a--b', '-ab', 'ab-', 'Abc', 'a'.repeat(41), 42, undefined];
  expect([...texts, ...others].filter(isValidSlug)).toEqual(texts);
});

test.each([
  ["Mon Jardin d'été", 'mon-jardin-d-ete'],
  ['Œuvres complètes', 'oeuvres-completes'],
  ['Straße', 'strasse'],
  ['Ørsted', 'orsted'],
  ['İstanbul', 'istanbul'],
  ['日本', ''],
])('%s is spelled %s', (name, slug) => expect(slugify(name)).toBe(slug));

test.each([
  ['???', 'site'],
  ['AI', 'ai-site'],
  [
    'notes de lecture sur la philosophie des sciences modernes',
    'notes-de-lecture-sur-la-philosophie-des',
  ],
  [`word ${'x'.repeat(43)}`, `word-${'x'.repeat(35)}`],
])('%s is proposed as %s', (name, slug) => expect(proposeSlugBase(name)).toBe(slug));

test('a taken address gets a number, within the same length', () => {
  expect(slugCandidates('jardin', 20)).toHaveLength(20);
  expect(slugCandidates('jardin', 3)).toEqual(['jardin', 'jardin-2', 'jardin-3']);
  const long = 'abcdefghij-abcdefghij-abcdefghij-abcdefg';
  expect(slugCandidates(long, 2)).toEqual([long, 'abcdefghij-abcdefghij-abcdefghij-2']);
});

test('a selection is called after the folder that holds it, else after its first note', () => {
  const paths = ['Projets/Alpha/a.md', 'projets/alpha/b.md'];
  const titleOf = (path: string) => `Title of ${path}`;
  expect(commonFolder(paths)).toBe('Projets/Alpha');
  expect(targetName({ kind: 'selection', paths }, titleOf)).toBe('Alpha');
  const apart = { kind: 'selection', paths: ['a.md', 'B/c.md'] } as const;
  expect(targetName(apart, titleOf)).toBe('Title of a.md');
  expect(targetName({ kind: 'folder', path: 'Notes/Voyages/' }, titleOf)).toBe('Voyages');
});
