import { expect, test } from 'vitest';
import { buildResearchNotes, researchFolderName } from './research-notes.ts';

const source = (id: string, more = {}) => ({
  id,
  status: 'read',
  url: 'https://www.revue.example/heure',
  title: 'L’heure [unique]',
  score: 0.5,
  queryIds: ['q1'],
  chunks: [{ text: 'Un.' }],
  claims: [],
  ...more,
});
const notesOf = (...sources: ReturnType<typeof source>[]) =>
  buildResearchNotes(
    {
      researchId: 'r',
      question: 'Pourquoi https://a.example midi ?',
      sources,
      queries: [{ id: 'q1', query: 'midi légal' }],
    },
    { date: '2026-12-24', say: (label) => label },
  );

test('a passage becomes a note that says where it comes from', () => {
  expect(notesOf(source('s1'))).toEqual([
    {
      path: 'Recherche/Pourquoi midi/L’heure unique.md',
      title: 'L’heure unique',
      content: `---
title: "L’heure unique"
tags: [recherche-web]
source: "https://www.revue.example/heure"
created: 2026-12-24
---

# L’heure unique

> source : [L’heure unique](https://www.revue.example/heure)
> query : « midi légal »
> score : 0.50

Un.
`,
    },
  ]);
});

test('proofs go before passages, and no two notes share a name', () => {
  const claims = [{ claim: 'Midi a bougé', quote: 'midi bougea', numbers: ['1891'] }];
  const notes = notesOf(
    source('s1', { claims }),
    source('s2', { claims }),
    source('s3', { status: 'skip' }),
  );
  expect(notes.map(({ path }) => path)).toEqual([
    'Recherche/Pourquoi midi/Midi a bougé.md',
    'Recherche/Pourquoi midi/Midi a bougé 2.md',
  ]);
  expect(notes[0]!.content).toMatch(/\n\n> « midi bougea »\n\n1891\n$/);
});

test('a question that is only an address has a folder all the same', () => {
  expect(researchFolderName('https://a.example/x')).toBe('Recherche');
});
