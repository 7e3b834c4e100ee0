import { expect, test } from 'vitest';
import { changelogHighlights, inboxFolderNameFor } from './tables.ts';

test.each([
  [['01. Notes', '02. Projets', '03. Archives'], '00. Inbox'],
  [['00. Accueil', '01. Notes', '02. Projets'], 'Inbox'],
  [['NOTES', 'PROJETS', 'divers'], 'INBOX'],
  [['.trash', '_templates'], 'Inbox'],
  [['笔记', '日记'], 'Inbox'],
])('an inbox beside %s is called %s', (folders, name) => {
  expect(inboxFolderNameFor(folders)).toBe(name);
});

test('news without a text in the language come in another', () => {
  expect(changelogHighlights({ version: '1', highlights: { en: [], fr: ['neuf'] } }, 'en')).toEqual(
    ['neuf'],
  );
});
