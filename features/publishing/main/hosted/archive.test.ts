import { expect, test } from 'vitest';
import { buildSiteArchive } from './archive.ts';

const page = ['index.html', 'ab'] as const;
const pages = (count: number) =>
  Array.from({ length: count }, (_, number) => [`n/${number}.html`, ''] as const);

test('an archive tells what is in it, then holds it in the same order', () => {
  const { pieces, size } = buildSiteArchive(new Map([page, ['data/site.json', '{}']]));
  const archive = Buffer.concat(pieces);
  expect([archive.length, size]).toEqual([95, 95]);
  expect(archive.toString('latin1', 0, 8)).toBe('OPA1\0\0\0S');
  expect(archive.toString('utf8', 8)).toBe(
    '{"v":1,"files":[{"path":"data/site.json","size":2},{"path":"index.html","size":2}]}{}ab',
  );
});

test.each([
  ['nothing', [], 'unknown', 'empty'],
  ['no home page', [['a.html', '']], 'unknown', 'index.html'],
  ['a hidden file', [page, ['.DS_Store', '']], 'unknown', '.DS_Store'],
  ['an accent', [page, ['notes/é.md', '']], 'unknown', 'notes/é.md'],
  ['an empty name', [page, ['a//b.png', '']], 'unknown', 'a//b.png'],
  ['two spellings of a name', [page, ['Index.HTML', '']], 'unknown', 'Index.HTML'],
  ['a program', [page, ['media/x.exe', '']], 'unsupported-type', 'media/x.exe'],
  ['too many files', [page, ...pages(2000)], 'too-large', 'files'],
  ['too much', [page, ['a.png', new Uint8Array(52_428_799)]], 'too-large', 'bytes'],
] as const)('a site with %s is refused', (_name, files, reason, detail) => {
  const archive = () => buildSiteArchive(new Map<string, string | Uint8Array>(files));
  expect(archive).toThrow(expect.objectContaining({ reason, detail }));
});
