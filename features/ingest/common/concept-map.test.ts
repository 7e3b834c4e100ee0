import { expect, test } from 'vitest';
import type { IngestCheckpoint } from './checkpoint.ts';
import { conceptMapParts } from './concept-map.ts';

function outcome(count: number, family: string | null) {
  const concepts = Array.from({ length: count }, (_, at) => ({
    id: `c${at}`,
    title: `Notion ${at}`,
    family,
  }));
  const notes = concepts.map(({ id, title }) => ({
    conceptId: id,
    receipt: { path: `Biblio/${title}.md`, content: '' },
  }));
  const plan = { concepts, sourceTitle: 'Essai', lang: 'fr' };
  return { checkpoint: { plan, notes } as unknown as IngestCheckpoint };
}

const labels = (family: string | null, count = 23) =>
  conceptMapParts(outcome(count, family)).parts.map(({ root }) =>
    root.children!.map(({ label }) => label.text),
  );

test('concepts are drawn by family, seven at once and three groups a part', () => {
  expect(labels('Mémoire')).toEqual([['Mémoire', 'Mémoire', 'Mémoire'], ['Mémoire']]);
  expect(labels('x'.repeat(61))).toEqual([['1–7', '8–14', '15–21'], ['22–23']]);
});

test('a few concepts without a family hang on the source itself', () => {
  expect(labels(null, 2)).toEqual([['Notion 0', 'Notion 1']]);
  expect(conceptMapParts(outcome(0, null))).toEqual({ parts: [], total: 0 });
});
