import { expect, test } from 'vitest';
import {
  cleanRelPath,
  PUBLISH_LABEL_KEYS,
  parsePublishRequest,
  parseTarget,
} from './hosted-contract.ts';

const labels = Object.fromEntries(PUBLISH_LABEL_KEYS.map((key) => [key, key]));
const target = { kind: 'note', path: 'a.md' };

test.each<[string, string | null]>([
  ['a\\b.md', 'a/b.md'],
  ['Dossier/', 'Dossier'],
  ['e\u0301te\u0301.md', 'été.md'],
  ...[
    '/abs.md',
    'C:/x.md',
    'a/../b.md',
    'a//b.md',
    'a/./b.md',
    '',
    '/',
    'a\0',
    'x'.repeat(1025),
  ].map((path) => [path, null] as [string, null]),
])('the path %j is read as %j', (path, clean) => expect(cleanRelPath(path)).toBe(clean));

test('a selection names each note once, and notes only', () => {
  const select = (paths: unknown) => parseTarget({ kind: 'selection', paths });
  expect(select(['Notes/A.md', 'notes/a.md'])).toEqual({
    kind: 'selection',
    paths: ['Notes/A.md'],
  });
  const many = Array.from({ length: 5001 }, (_, i) => `${i}.md`);
  for (const paths of [[], many, ['a.md', 'b.txt'], 'a.md']) expect(select(paths)).toBeNull();
});

test('a request counts only as a whole', () => {
  expect(parsePublishRequest({ target, labels: { ...labels, more: 'x' } })).toEqual({
    target,
    labels,
    lang: 'fr',
  });
  expect(parsePublishRequest({ target, labels, slug: 'Mon Site' })?.slug).toBe('Mon Site');
  for (const wrong of [
    { lang: 'de' },
    { slug: 7 },
    { target: { kind: 'vault', path: 'a.md' } },
    { labels: { ...labels, title: '  ' } },
    { labels: { ...labels, title: 'x'.repeat(2001) } },
  ]) {
    expect(parsePublishRequest({ target, labels, ...wrong })).toBeNull();
  }
});
