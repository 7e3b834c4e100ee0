import { expect, test } from 'vitest';
import { composeHotText, type HotEntry, makeHotId, survivingPlaces } from './hot-memory-core.ts';

test('a long question leaves room for its answer', () => {
  const fields = { question: 'q'.repeat(400), answer: 'a'.repeat(400) };
  const text = composeHotText('exchange', { fields });
  expect(text).toBe(`Question : ${'q'.repeat(160)} — Réponse : ${'a'.repeat(216)}`);
  expect(composeHotText('note', { fields: { title: 'Projet' } })).toBe('Note touchée : Projet');
  expect(composeHotText('tension', {})).toBe('');
});

test('the first that came goes first, whatever the clock said', () => {
  const entry = (at: number): HotEntry => ({
    id: `${at}`,
    kind: 'note',
    text: 'x'.repeat(400),
    at,
  });
  const entries = Array.from({ length: 61 }, (_entry, place) => entry(1000 - place));
  expect(survivingPlaces(entries, 1000)[0]).toBe(1);
  expect(survivingPlaces([entry(0), entry(1), entry(9e9)], 43_200_001)).toEqual([1, 2]);
});

test('names of entries keep their order', () => {
  const ids = [0, 37, 1296].map((turn) => makeHotId(1_700_000_000_000, turn));
  expect(ids).toEqual(['loyw3v2800', 'loyw3v2811', 'loyw3v28100']);
});
