import { expect, test } from 'vitest';
import {
  isDatedTwinPair,
  isGeneratedNote,
  isSimilarityCandidatePath,
  notePairKey,
  scoreNoteSimilarity,
  similarityInput,
  similarityPercent,
  similarityReasons,
} from './similarity.ts';

test('a title counts for little, also where there is no text to compare', () => {
  const note = (title: string, body: string) => ({ title, body });
  expect(scoreNoteSimilarity(note('Écologie', ''), note('ecologie', '')).score).toBe(0.3529);
  const { score } = scoreNoteSimilarity(note('Écologie', 'la forêt brûle'), note('ecologie', ''));
  expect([score, similarityPercent(score)]).toEqual([0.3529, 45]);
});

test('titles that differ by a number share words, but are not the same', () => {
  const reasonOf = (a: string, b: string) =>
    similarityReasons(scoreNoteSimilarity({ title: a, body: '' }, { title: b, body: '' }));
  expect(reasonOf('Sommeil, partie 1', 'Sommeil, partie 2')).toEqual([
    { kind: 'title', shared: ['partie', 'sommeil'] },
  ]);
  expect(reasonOf('Sommeil', 'sommeil')).toEqual([{ kind: 'same-title', shared: [] }]);
});

test('links count only where both notes have some, and a direct one is told', () => {
  const a = similarityInput('Thé.md', '[[Feuille#Verte|x]] ![[Eau]] [[Thé]]');
  const b = similarityInput('Café.md', '[[feuille]] [[Thé]]');
  const result = scoreNoteSimilarity(a, b);
  expect(result.components.links).toBe(0.5);
  expect(scoreNoteSimilarity(b, a)).toEqual(result);
  expect(similarityReasons(result)).toContainEqual({ kind: 'links', shared: ['feuille'] });
  const alone = scoreNoteSimilarity(
    similarityInput('Lait.md', ''),
    similarityInput('x.md', '[[Lait]]'),
  );
  expect(similarityReasons(alone)).toEqual([{ kind: 'direct', shared: [] }]);
});

test.each([
  [0, 0],
  [0.35, 45],
  [0.6999, 89],
  [0.7, 90],
  [0.9999, 99],
  [1, 100],
])('a score of %d reads %d %%', (score, percent) => {
  expect(similarityPercent(score)).toBe(percent);
});

test.each([
  ['Journal 2024-03-01', 'Journal 2024-03-02', true],
  ['Journal 2024-03-01', 'Carnet 2024-03-02', false],
  ['Plan 2024', 'Plan 2025', false],
])('%s and %s differ by their date: %s', (a, b, expected) => {
  const note = (name: string) => ({ path: `Notes/${name}.md`, title: name });
  expect(isDatedTwinPair(note(a), note(b))).toBe(expected);
});

test.each([
  ['Notes/a.md', true],
  ['Templates/a.md', false],
  ['_archive/a.md', false],
  ['Chats/a.md', false],
  ['tasks/metrics/2026-01.md', false],
  ['Notes/_draft.md', false],
  ['Biblio/Essai/Index — 88abadaf7b7579d7.md', false],
  ['Notes/a.pdf', false],
])('%s can be like another note: %s', (path, expected) => {
  expect(isSimilarityCandidatePath(path)).toBe(expected);
});

test('what the application wrote itself is told by its mark', () => {
  expect(isGeneratedNote('<!-- Orvane-autogen:moc -->')).toBe(true);
  expect(isGeneratedNote('---\ngenerated_by: "orvane-wiki"\n---\n')).toBe(true);
  expect(isGeneratedNote('---\ngenerated_by: me and orvane\n---\n')).toBe(false);
  expect(notePairKey('b', 'a')).toBe(notePairKey('a', 'b'));
});
