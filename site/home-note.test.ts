import { expect, test } from 'vitest';
import { chooseHomeNote, orderNoteIdsAsTree } from './home-note.ts';

test.each([
  [
    'the earlier name, whatever its number',
    ['A/Home.md', 'A/00 Readme.md', 'A/b/x.md'],
    'A/00 Readme.md',
  ],
  ['no such name in a folder further down', ['a.md', 'b/index.md'], 'b/index.md'],
  ['the highest map of content', ['A/MOC - x.md', 'z.md', '01 MOC.md'], '01 MOC.md'],
  ['the first note, by number', ['10 b/a.md', '2 a/é.md', '2 a/z.md'], '2 a/é.md'],
  ['nothing in an empty site', [], null],
])('a site opens with %s', (_case, ids, home) => {
  expect(chooseHomeNote(ids, 'fr')).toBe(home);
});

test('folders come before notes, as in the list', () => {
  expect(orderNoteIdsAsTree(['b.md', 'a.md', 'z/1.md', 'Y/c/2.md', 'Y/d.md'])).toEqual([
    ...['Y/c/2.md', 'Y/d.md', 'z/1.md'],
    ...['a.md', 'b.md'],
  ]);
});
