/*
 * Puts French questions to runSearch over one small index of six notes and checks the notes found,
 * the passage shown, the reasons given and the marks for late help. The index is filled once at
 * load and the tests only read it; those that need other notes build their own. Meaning and
 * reranking are played by plain functions handed in as channels, so each test decides what they
 * answer and when.
 */
import { setTimeout as delay } from 'node:timers/promises';
import { expect, test } from 'vitest';
import type { VaultSearchRequest } from '../../common/types.ts';
import { DEFAULT_SEARCH_BUDGET } from '../budget.ts';
import { parseNote } from './chunker.ts';
import { LexicalIndex } from './lexical-index.ts';
import { runSearch, type SearchChannels } from './query.ts';

const index = new LexicalIndex();
for (const [path, text] of Object.entries({
  'Fatigue.md':
    'Le sommeil manque depuis mars.\n\n## Causes\nLa lumière du soir et le café après le repas.',
  'Sport/Musculation.md': 'Trois séances par semaine, puis le repos et le sommeil.',
  'Décision — passer à quatre séances.md': 'La musculation devient trop lourde en hiver.',
  'Sport/Vélo.md': 'Le vélo du dimanche, par tous les temps.',
  'Journal.md': 'Un arrêt de bus, la pluie, un café.',
  'Recettes.md': 'Du levain et de la patience.',
})) {
  index.upsert(parseNote(path, text, 1));
}

/**
 * The deadlines are short so that a test of late help waits 20 ms for its answer.
 */
const budget = { ...DEFAULT_SEARCH_BUDGET, vectorDeadlineMs: 20, rerankDeadlineMs: 20 };
/**
 * Reranking stays off unless a test passes 'small', so a rerank channel alone changes nothing. The
 * cast is there because `size` is inferred as a plain string.
 */
const search = (request: VaultSearchRequest, channels: SearchChannels = {}, size = 'off') =>
  runSearch(index, request, channels, { ...budget, reranker: size as 'small' });
/**
 * It never settles, so only the deadline can end the wait.
 */
const never = () => new Promise<never>(() => {});

test('a question without an answer in the vault has none', async () => {
  for (const query of ['la cryptographie quantique', 'le la et', ' ']) {
    expect(await search({ query })).toMatchObject({ hits: [], noRelevant: true });
  }
});

test('a note comes with the passage that answers, and with why it was found', async () => {
  const { hits } = await search({ query: 'Quelle lumière le soir ?' });
  expect(hits[0]).toMatchObject({
    path: 'Fatigue.md',
    heading: 'Causes',
    content: 'La lumière du soir et le café après le repas.',
    channels: ['lexical'],
    why: { terms: ['lumière', 'soir'], heading: 'Causes' },
  });
  expect((await search({ query: 'fatigue' })).hits[0]?.why.title).toBe(true);
});

test('many names that share a common word with a question do not hide its answer', async () => {
  const meetings = new LexicalIndex();
  for (let note = 0; note < 1000; note++) {
    const name = note < 100 ? 'Réunion budget' : 'Courses';
    meetings.upsert(parseNote(`${name} ${note}.md`, 'Pain et lait.', 1));
  }
  // Dupont stands in one note of 1001 and weighs ln(1 + 1000.5 / 1.5), about 6.5, while a word
  // held by 100 notes weighs about 2.3. The rare word and one common word thus cover more of the
  // question than the two common ones.
  meetings.upsert(parseNote('Mars.md', 'Dupont trouve le budget trop court.', 1));
  const query = 'réunion budget Dupont';
  const { hits } = await runSearch(meetings, { query }, {}, budget);
  expect(hits.map(({ path }) => path)).toEqual(['Mars.md']);
});

test('a decision answers a question about a change', async () => {
  const { hits } = await search({ query: 'arrêter la musculation' });
  expect(hits.map(({ path }) => path)).toContain('Décision — passer à quatre séances.md');
  expect(hits.map(({ path }) => path)).not.toContain('Journal.md');
  const decision = hits.find(({ path }) => path.startsWith('Décision'));
  // The note never says "arrêter": its name marks it as a decision, which answers a verb of
  // change, and shownTerms then shows "décision" in place of the verb.
  expect(decision?.why.terms).toEqual(['décision', 'musculation']);
});

test('meaning finds what no word does, if it comes in time', async () => {
  // Each entry meets another rule: 0.5 is close enough, Gone.md is not in the index despite its
  // high score, and 0.2 is too faint to pass the gate.
  const vector = async () => [
    { path: 'Recettes.md', score: 0.5 },
    { path: 'Gone.md', score: 0.9 },
    { path: 'Journal.md', score: 0.2 },
  ];
  const query = 'boulangerie';
  const { hits } = await search({ query }, { vector });
  expect(hits.map(({ path, why }) => [path, why.semantic])).toEqual([['Recettes.md', true]]);
  expect((await search({ query }, { vector: never })).degraded).toEqual(['vector']);
  // A channel that fails counts as one that found nothing, and unlike a late one it leaves no
  // mark.
  const failing = { vector: () => Promise.reject(new Error()) };
  expect((await search({ query }, failing)).degraded).toBeUndefined();
});

test('a second reading changes the order of the first notes', async () => {
  const query = 'le sommeil';
  const paths = async (channels: SearchChannels) => {
    const { hits, degraded } = await search({ query }, channels, 'small');
    return [...hits.map(({ path }) => path), ...(degraded ?? [])];
  };
  const usual = await paths({});
  expect(usual).toHaveLength(2);
  // The odds go by position, so 0.9 lifts the second note above the first. A single number is too
  // few to reorder by and is ignored without a mark, while null or an answer after 100 ms counts
  // as declined.
  expect(await paths({ rerank: async () => [0.1, 0.9] })).toEqual(usual.toReversed());
  expect(await paths({ rerank: async () => [0.1] })).toEqual(usual);
  expect(await paths({ rerank: async () => null })).toEqual([...usual, 'rerank']);
  expect(await paths({ rerank: () => delay(100, [0.1, 0.9]) })).toEqual([...usual, 'rerank']);
});

test.each([
  [undefined, 6],
  [-2, 6],
  [0.4, 6],
  [2.4, 2],
  [50, 20],
])('asked for %s notes, it gives at most %i', async (topK, most) => {
  // All 30 notes match, so only the limit decides the count: 0.4 rounds to 0 and falls back to the
  // default, 50 is cut to the maximum.
  const many = new LexicalIndex();
  for (let note = 0; note < 30; note++) many.upsert(parseNote(`Tea ${note}.md`, 'tea', 1));
  const request = { query: 'tea', ...(topK !== undefined && { topK }) };
  expect((await runSearch(many, request, {}, budget)).hits).toHaveLength(most);
});
