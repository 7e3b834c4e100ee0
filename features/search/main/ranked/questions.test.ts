// What people ask of their notes finds the right one.

import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { writeTestModels } from '../../../../tools/make-test-models.ts';
import { plainText } from '../../common/plain-text.ts';
import { dotTopK } from '../../common/semantic-core.ts';
import { ASKED_NOTES, QUESTIONS } from '../../common/testing-questions.ts';
import { DEFAULT_SEARCH_BUDGET } from '../budget.ts';
import { openModel } from '../embed/model.ts';
import { parseNote } from './chunker.ts';
import { LexicalIndex } from './lexical-index.ts';
import { runSearch, type SearchChannels } from './query.ts';

test('the right note is among the first five for 90 of 100 questions, and more by meaning', async () => {
  const byWords = await countFound({});
  expect(byWords).toBeGreaterThanOrEqual(90);
  // The count must be strictly greater, so vectors that come too late or add no right note fail
  // the test.
  expect(await countFound({ vector: await openVectors() })).toBeGreaterThan(byWords);
});

/**
 * Each count starts from an index of its own, so the two runs share nothing but the notes. A
 * question counts when its note is anywhere among the five hits, whatever its place.
 */
async function countFound(channels: SearchChannels): Promise<number> {
  const index = new LexicalIndex();
  for (const [path, text] of Object.entries(ASKED_NOTES)) index.upsert(parseNote(path, text, 1));
  let found = 0;
  for (const [query, path] of QUESTIONS) {
    const { hits } = await runSearch(index, { query, topK: 5 }, channels, DEFAULT_SEARCH_BUDGET);
    if (hits.some((hit) => hit.path === path)) found++;
  }
  return found;
}

async function openVectors(): Promise<NonNullable<SearchChannels['vector']>> {
  const modelsDir = await mkdtemp(join(tmpdir(), 'orvane-models-'));
  // Registered before the models are written, so the folder goes even if writing or opening them
  // fails.
  onTestFinished(() => rm(modelsDir, { recursive: true }));
  await writeTestModels(modelsDir);
  const modelId = 'paraphrase-multilingual-MiniLM-L12-v2';
  const model = await openModel({ modelsDir, modelId, ortThreads: 1 });
  const paths = Object.keys(ASKED_NOTES);
  // The texts keep the order of `paths`: row 3 of the matrix belongs to paths[3], which is how the
  // search below turns rows back into notes. The name is put before the text so that it counts in
  // the meaning too.
  const texts = paths.map(
    (path) => `${noteBaseName(path)}. ${plainText(ASKED_NOTES[path]!, 1000)}`,
  );
  const { data: matrix } = await model.embed(texts);
  // The notes are embedded once, and each call embeds only its question.
  return async (query, count) => {
    const { data: vector } = await model.embed([query]);
    const closest = dotTopK(vector, matrix, { count });
    return closest.map(({ row, score }) => ({ path: paths[row]!, score }));
  };
}
