/*
 * Checks the three text changes that go with a note's name: links that follow a rename, a header
 * title that follows it, and the cleaning of a title into a file name. Each check compares whole
 * strings, so text around the change must come back untouched.
 */
import { expect, test } from 'vitest';
import { relinkRenamedNote, renameFrontmatterTitle, sanitizeNoteFileName } from './relink.ts';

// Names match without regard to case but as a whole, so `Ancienne` is not taken for `Ancien`; a
// path in the link gives way to the bare new title.
test.each([
  ['a label', '[[Ancien|texte]]', '[[Nouveau|texte]]'],
  ['a heading', '![[ancien#Plan]]', '![[Nouveau#Plan]]'],
  ['a path', '[[Dossier/Ancien.md]]', '[[Nouveau]]'],
  ['another note', '[[Ancienne]]', '[[Ancienne]]'],
  ['inline code', '`[[Ancien]]`', '`[[Ancien]]`'],
  ['a code block', '```\n[[Ancien]]\n```', '```\n[[Ancien]]\n```'],
])('a renamed note is followed in a link with %s', (_case, before, after) => {
  expect(relinkRenamedNote(before, 'Dossier/Ancien.md', 'Nouveau')).toBe(after);
});

// Quotes and `\r\n` line ends must survive the change. The last text has no header, so its
// `title:` is mere text.
test.each([
  ['---\ntitle: "A"\nx: 1\n---\nA', '---\ntitle: "B"\nx: 1\n---\nA'],
  ['---\r\ntitle: A\r\n---\r\nA', '---\r\ntitle: B\r\n---\r\nA'],
  ['---\ntitle: Own\n---\nA', '---\ntitle: Own\n---\nA'],
  ['title: A', 'title: A'],
])('a title follows the name only when it repeated it', (before, after) => {
  expect(renameFrontmatterTitle(before, 'A', 'B')).toBe(after);
});

test('a title becomes a name that every disk takes', () => {
  // Forbidden signs become blanks and the tab goes, blanks shrink to one, then the leading blank
  // and dots are cut: `a b c`.
  expect(sanitizeNoteFileName('  ..a/b: "c"?\t')).toBe('a b c');
  expect(sanitizeNoteFileName('***')).toBe('');
});
