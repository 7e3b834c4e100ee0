/*
 * Follows one inbox note through its whole course: planned for a guess, compared with the folder
 * words, recorded, then settled by a later plan. All notes were modified on day 10, and the day
 * given as `now` decides what is fresh or due.
 */
import { expect, test } from 'vitest';
import { runThrough } from '#base/common/steps.ts';
import { buildNoteIndexManifest } from '#vault/common/note-index/model.ts';
import { captureRecord, folderWords, planCaptures, predictFolder } from './capture-destination.ts';

const DAY = 86_400_000;
const notes = {
  'Thé/oolong.md': '# Oolong torréfié',
  'Thé/sencha.md': '# Sencha infusion',
  'Vélo/freins.md': '# Freins hydrauliques',
  'Vélo/chaine.md': '# Chaine graisse',
  'Inbox/note.md': '# Infusion du sencha',
};
const manifestOf = (files: Record<string, string>) =>
  buildNoteIndexManifest(
    Object.entries(files).map(([path, content]) => ({ path, content, mtime: 10 * DAY })),
  );

test('a fresh note is compared with the folders, and the guess is settled where it was filed', () => {
  const manifest = manifestOf(notes);
  const { predict } = planCaptures([], manifest, 'Inbox', 11 * DAY);
  expect(predict.map(({ path }) => path)).toEqual(['Inbox/note.md']);
  // On day 13 the note is three days old, past the two days in which a guess is made.
  expect(planCaptures([], manifest, 'Inbox', 13 * DAY).predict).toEqual([]);
  const guess = predictFolder(
    'Une infusion de sencha froide',
    runThrough(folderWords(manifest, 'Inbox')),
  )!;
  // Three words count here, infusion, sencha and froide, which is just enough; the first two occur
  // in Thé and none in Vélo.
  expect(guess).toMatchObject({ choice: 'Thé' });
  const record = captureRecord(predict[0]!, guess, 11 * DAY);
  const { 'Inbox/note.md': text, ...others } = notes;
  const filed = manifestOf({ ...others, 'Thé/Glacé/note.md': text });
  expect(planCaptures([record], filed, 'Inbox', 12 * DAY).settle).toEqual([
    { id: record.id, verdict: 'Thé/Glacé', movedTo: 'Thé/Glacé/note.md' },
  ]);
  // Still in the inbox 19 days after the guess, over the limit of 14.
  expect(planCaptures([record], manifest, 'Inbox', 30 * DAY).settle).toEqual([
    { id: record.id, verdict: 'inbox' },
  ]);
});
