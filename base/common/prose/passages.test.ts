import { expect, test } from 'vitest';
import { segmentPassages, selectPassages } from './passages.ts';

const SENTENCE = 'Le thé vert vient de loin, et il se boit sans lait ni sucre.';

test('a heading stays with its paragraph, and a long paragraph is cut behind a sentence', () => {
  const long = Array(33).fill(SENTENCE).join(' ');
  const passages = segmentPassages(`## Thé\n\n${SENTENCE}\n\n${long}\n`);
  expect(passages[0]!.text).toBe(`## Thé\n\n${SENTENCE}`);
  expect(passages.length).toBe(4);
  for (const { text } of passages) {
    expect(text.length).toBeLessThanOrEqual(700);
    expect(text.endsWith('sucre.')).toBe(true);
  }
});

test('a text without blanks is cut between its characters', () => {
  const passages = segmentPassages(`a${'🌿'.repeat(1000)}`);
  expect(passages.every(({ text }) => text.length <= 700 && text.isWellFormed())).toBe(true);
  expect(passages.map(({ text }) => text).join('')).toBe(`a${'🌿'.repeat(1000)}`);
});

test('a line of a million dots is no more work than any other', () => {
  const passages = segmentPassages(`Voici.\n${'.'.repeat(1_000_000)}\nFin.`);
  expect(passages.every(({ text }) => text.length <= 700)).toBe(true);
});

test('the passages closest to the question come first, in the order of the text', () => {
  const text = ['café noir le matin', 'sommeil et café', 'jardin en été', 'sommeil léger']
    .map((subject) => `Ce paragraphe parle surtout de ceci : ${subject}.`)
    .join('\n\n');
  const chosen = selectPassages(text, 'le sommeil et le café', 120);
  expect(chosen.passages.map(({ index }) => index)).toEqual([0, 1]);
  expect([chosen.whole, chosen.omitted]).toEqual([false, 2]);
  expect(selectPassages(text, 'café', 10).passages).toHaveLength(1);
  expect(selectPassages(text, '', 1000)).toMatchObject({ whole: true, omitted: 0 });
});
