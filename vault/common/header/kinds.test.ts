import { expect, test } from 'vitest';
import { buildNoteIndexEntry } from '../note-index/entry.ts';

test.each([
  [
    'its type, whatever its tags',
    'a.md',
    '---\ntype: Décision\ntags: [objectifs]\n---',
    'decision',
  ],
  [
    'nothing, with the tag of objectives',
    'Décisions/a.md',
    '---\ntags: [idée, objectifs]\n---',
    undefined,
  ],
  ['the type of its model', 'a.md', '---\ntype: openQuestions\n---', 'question'],
  ['a tag', 'a.md', '---\ntags: ["#type/Idées"]\n---', 'idea'],
  ['its confidence', 'a.md', '---\nconfidence: 80\n---', 'decision'],
  ['its status', 'a.md', '---\nstatut: À écrire\n---', 'draft'],
  ['its folder', 'Notes/02. Questions/a.md', '', 'question'],
  ['the word before its title', 'Projet — jardin.md', '', 'project'],
  ['no word without a title', 'Projet:.md', '', undefined],
  ['its question mark', 'Pourquoi ?.md', '', 'question'],
  ['its date', '2024-05-01.md', '', 'journal'],
  ['no date in a conversation', 'Chats/2024-05-01.md', '', undefined],
  ['what it weighs', 'a.md', '## Décision\n## Options\n', 'decision'],
  ['no heading alone', 'a.md', '## Décision\n', undefined],
])('a note is known by %s', (_case, path, text, kind) => {
  expect(buildNoteIndexEntry(path, text, 0).kind).toBe(kind);
});
