import { expect, test } from 'vitest';
import { crossSourceSynthesis } from './cross-source.ts';

test.each([
  ['five of the notes it rests on', 'Vert [2], en [2024].', 5],
  ['as many as it cites', 'Vert [7].', 7],
])('a synthesis lists %s', async (_case, markdown, listed) => {
  const hits = Array.from({ length: 8 }, (_, at) => ({
    path: `${at}.md`,
    snippet: '',
    score: -at,
  }));
  const { sources, inspectedCount } = await crossSourceSynthesis({
    query: 'Quel thé ?',
    searchVault: async () => hits,
    synthesizeLLM: async () => markdown,
  });
  expect([sources.length, inspectedCount]).toEqual([listed, 8]);
});
