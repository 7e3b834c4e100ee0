import { expect, test } from 'vitest';
import { deriveNoteTitle } from './title.ts';

test.each([
  ['01. Knowledge/Ma note.md', '---\ntags: [a]\n---\n# Heading', 'Ma note'],
  ['a.md', '---\nTitle: "Mon titre"\ntitle: other\n---\n', 'Mon titre'],
  ['a.md', '---\nseries:\n  title: nested\n---\n', 'a'],
  ['a.md', 'title: no header\n---\n', 'a'],
  ['Dossier\\note.md', '', 'note'],
  ['notes/Plan.MARKDOWN', '', 'Plan'],
  ['notes/.md', '', '.md'],
])('%s holding %j is shown as %s', (path, text, title) => {
  expect(deriveNoteTitle(path, text)).toBe(title);
});
