import { expect, test } from 'vitest';
import { isEmptyNoteContent, markFreshNote } from '../../page/fresh-notes.ts';
import {
  canDropInto,
  type EntryKind,
  followRenamedTitle,
  keepNoteExtension,
  rebasePath,
  validateEntryName,
} from './entries.ts';

test.each([
  ['the folder itself', 'Tea', 'Drinks'],
  ['a note inside it', 'Tea/oolong.md', 'Drinks/oolong.md'],
  ['no folder that only begins alike', 'Teapots/blue.md', undefined],
])('renaming a folder moves %s', (_case, path, moved) => {
  expect(rebasePath(path, 'Tea', 'Drinks')).toBe(moved);
});

test.each([
  ['   ', 'empty'],
  ['a/b', 'separator'],
  ['a\\b', 'separator'],
  [' .hidden', 'dot'],
  ['é'.repeat(128), 'too-long'],
  [` ${'x'.repeat(255)} `, null],
  ['a.b', null],
])('the name %j is refused as %s', (name, problem) => {
  expect(validateEntryName(name)).toBe(problem);
});

test.each<[string, string, EntryKind, string]>([
  ['Plan.md', 'Roadmap', 'note', 'Roadmap.md'],
  ['Plan.md', 'Roadmap.MD', 'note', 'Roadmap.MD'],
  ['Plan', 'Roadmap', 'folder', 'Roadmap'],
])('%s renamed to %s', (old, wanted, kind, name) => {
  expect(keepNoteExtension(old, wanted, kind)).toBe(name);
});

test('a title follows the file name only when it was the file name', () => {
  expect(followRenamedTitle('Plan', 'A/Plan.md', 'A/Roadmap.md')).toBe('Roadmap');
  expect(followRenamedTitle('Our plan', 'A/Plan.md', 'A/Roadmap.md')).toBe('Our plan');
});

test.each([
  ['a note to another folder', ['A/n.md'], 'B', true],
  ['a note to its own folder', ['A/n.md'], 'A', false],
  ['two notes of which one is there', ['A/n.md', 'B/m.md'], 'A', true],
  ['a folder into itself', ['A', 'B/m.md'], 'A/S', false],
  ['a folder where it is', ['A'], '', false],
])('dropping %s', (_case, paths, folder, allowed) => {
  const entries = paths.map((path) => ({
    path,
    kind: path.endsWith('.md') ? ('note' as const) : ('folder' as const),
  }));
  expect(canDropInto(entries, folder)).toBe(allowed);
});

test.each([
  [' \n\n', true],
  ['---\norigin: human\nrole: thought\n---\n\n', true],
  ['---\norigin: human\n---\nword', false],
  ['---\ntitle: Mine\n---\n', false],
  ['---\nno header at all', false],
  ['---\ntype: idea\norigin: human\n---\n\n## Why\n', true],
  ['---\ntype: idea\n---\n## Why\nword', false],
])('a note that holds %j was left empty: %s', (text, isEmpty) => {
  markFreshNote('New.md', null, '---\ntype: idea\n---\n## Why\n');
  expect(isEmptyNoteContent(text)).toBe(isEmpty);
});
