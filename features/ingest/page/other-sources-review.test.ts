import { expect, test } from 'vitest';
import { OTHER_SOURCES_PATH, otherSourcesId } from '../common/other-sources.ts';
import { readOtherSources } from './other-sources-review.ts';

test.each([
  ['of an earlier version, as the sheet of its source says', undefined, ['Journal/Bilan.pdf']],
  ['as it says itself', ['Notes/A.md'], ['Notes/A.md']],
])('a proposal is made from files %s', async (_case, madeFrom, files) => {
  const item = {
    ...{ createdAt: '2026-03-01', lang: 'fr', entry: 'Le thé.', madeFrom },
    target: { path: 'Idées/Thé.md', title: 'Thé' },
    source: { title: 'Bilan', folder: 'Biblio/Bilan' },
    notion: { path: 'Biblio/Bilan/Le thé.md', title: 'Le thé', content: 'Le thé.' },
    id: otherSourcesId('Idées/Thé.md', 'Bilan', 'Le thé'),
    similarity: { score: 1, components: { title: 1, content: 1, links: null }, reasons: [] },
  };
  const notes: Record<string, string> = {
    [OTHER_SOURCES_PATH]: JSON.stringify({ v: 1, items: [item] }),
    'Biblio/Bilan/_source.md': "---\nsource_ref: 'Journal/Bilan.pdf'\n---\n",
  };
  const write = () => Promise.reject(new Error('nothing is written'));
  globalThis.orvane = {
    vault: { createNote: write, writeNote: write, readNote: async (path: string) => notes[path] },
  } as never;
  expect(await readOtherSources()).toEqual([expect.objectContaining({ madeFrom: files })]);
});
