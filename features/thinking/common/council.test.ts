/*
 * Follows a Council from the choice of its models to the saved note, without asking any model. The
 * choice is tested with router answers as they may arrive, fenced, wrapped in prose, useless or
 * absent, and then with words alone. After that come the note's exact text and its slug, including
 * questions that were handed over from a note, and last the prompt that joins the readings.
 */
import { expect, test } from 'vitest';
import {
  councilNoteMarkdown,
  councilNoteSlug,
  councilSynthesisPrompt,
  pickCouncilModels,
} from './council.ts';
import { noteHandOff, shownNoteHandOff } from './hand-off.ts';
import { BUILTIN_FIRMWARES } from './models.ts';

// In the first case 'nope' is unknown and the second 'bayes' a repeat, so four ids are left and
// the cut at three drops 'ooda'. One known id is enough to count as an answer: the list is not
// filled up with models found by words.
test.each([
  [
    'an answer in a fence, with a stranger and a repeat',
    '```json\n{"proposals":[{"id":"bayes"},{"id":"nope"},{"id":"inversion"},{"id":"bayes"},{"id":"pareto"},{"id":"ooda"}]}\n```',
    ['bayes', 'inversion', 'pareto'],
    'llm',
  ],
  ['a bare list in prose', 'Voici : [{"id":" ooda "}] !', ['ooda'], 'llm'],
  [
    'no known model',
    '{"proposals":[{"id":"x"}]}',
    ['bayes', 'inversion', 'first-principles'],
    'keywords',
  ],
  ['no answer', null, ['bayes', 'inversion', 'first-principles'], 'keywords'],
])('the Council after %s', (_case, text, proposals, source) => {
  // Capitals and accents must not matter to the word search, hence 'CROYANCE' and 'probabilité'.
  const question = 'Quelle probabilité donner à cette CROYANCE ?';
  expect(pickCouncilModels(text, question, BUILTIN_FIRMWARES)).toEqual({ proposals, source });
});

test('a question without a known word still gets three models', () => {
  const { proposals } = pickCouncilModels(null, 'Zzz ?', BUILTIN_FIRMWARES);
  // 'zzz' is long enough to be searched but matches nothing. All scores are 0, and the first three
  // of the catalogue come out in their own order.
  expect(proposals).toEqual(['inversion', 'first-principles', 'circle-of-competence']);
});

test('a Council note keeps its question on one line, and says who read it', () => {
  const models = [
    { id: 'bayes', name: 'Mise à Jour Bayésienne' },
    { id: 'inversion', name: 'Inversion' },
  ];
  const question = 'Dire "oui"\nou non ?';
  const note = { question, models, body: ' Fusion. ', date: '2026-03-01' };
  expect(councilNoteMarkdown({ ...note, kind: 'synthesis' })).toBe(`---
title: "Dire \\"oui\\" ou non ?"
tags: [Conseil]
source: orvane-conseil
created: 2026-03-01
question: "Dire \\"oui\\" ou non ?"
firmwares: [bayes, inversion]
---

# Dire "oui" ou non ?

> Mise à Jour Bayésienne · Inversion

Fusion.
`);
  // A single reading is signed by the first model only.
  expect(councilNoteMarkdown({ ...note, kind: 'reading' })).toContain('> Mise à Jour Bayésienne\n');
  expect(councilNoteSlug('Faut-il quitter mon job ?')).toBe('faut-il-quitter-mon-job');
  expect(councilNoteSlug('?!')).toBe('conseil');
});

test.each([noteHandOff, shownNoteHandOff])(
  'a note that is handed over gives its title',
  (handOff) => {
    const question = handOff({
      title: 'Réunion "de" mars',
      path: 'Journal/a.md',
      text: 'Paul part.',
    });
    expect(councilNoteSlug(question)).toBe('reunion-de-mars');
  },
);

test('the readings are fused in the order of their models', () => {
  const readings = [
    { id: 'a', name: 'A', text: 'un' },
    { id: 'b', name: 'B', text: 'deux' },
  ];
  expect(councilSynthesisPrompt(' Q ', readings, 'fr').user).toBe(
    'QUESTION :\nQ\n\nLECTURES :\n\n### Lecture — A\n\nun\n\n---\n\n### Lecture — B\n\ndeux',
  );
});
