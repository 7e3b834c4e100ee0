import { expect, test } from 'vitest';
import type { TensionRecord } from '#vault/common/tensions.ts';
import { pickDumpFile, readDumpText } from './input.ts';
import { pickDumpRelation } from './relation.ts';
import { FIRST_STEPS, followIngest, withStep } from './steps.ts';

const MIB = 1024 * 1024;

test.each([
  ['  ', 'empty'],
  ['court', 'tooShort'],
  ['revue.example', 'tooShort'],
  ['www.revue.example', { kind: 'url', title: 'https://www.revue.example/' }],
  ['voir https://a.example', { kind: 'text', title: 'voir https://a.example' }],
  ['## Une idée\n\nqui me travaille', { kind: 'text', title: 'Une idée' }],
  [
    'La nuit range les souvenirs. Le matin les réveille et les mêle à ceux de la veille, sans bruit.',
    { kind: 'text', title: 'La nuit range les souvenirs' },
  ],
  [
    `茶は薬として始まり、やがて飲み物になった。${'その後の歴史は長い。'.repeat(9)}`,
    { kind: 'text', title: '茶は薬として始まり、やがて飲み物になった' },
  ],
  ['#\nsans titre mais assez long', { kind: 'text', title: 'Texte' }],
  ['---\nsans titre mais assez long', { kind: 'text', title: 'Texte' }],
])('what "%s" is taken for', (typed, expected) => {
  const found = readDumpText(typed, 'Texte');
  if (typeof expected === 'string') expect(found).toBe(expected);
  else expect(found).toMatchObject(expected);
});

test('a PDF goes before a text, unless it is too large', () => {
  const pdf = { name: 'a.PDF', type: '', size: 60 * MIB };
  const text = { name: 'a.md', type: '', size: 1 };
  expect(pickDumpFile([text, { ...pdf, size: 1 }])).toMatchObject({ kind: 'pdf' });
  expect(pickDumpFile([pdf, text])).toMatchObject({ kind: 'text' });
  expect(pickDumpFile([pdf])).toBe('pdfTooBig');
  expect(pickDumpFile([{ name: 'a.png', type: 'image/png', size: 1 }])).toBe('unsupported');
});

test('steps only go on', () => {
  const linking = followIngest(FIRST_STEPS, { phase: 'linking-notes', current: 1, total: 4 });
  expect(linking).toMatchObject({
    notes: { status: 'done' },
    questions: { status: 'done' },
    links: { status: 'active', current: 1, total: 4 },
  });
  expect(followIngest(linking, { phase: 'atomizing' })).toBe(linking);
  expect(withStep(linking, 'links', { status: 'skipped' }).links.status).toBe('skipped');
});

const note = (name: string, content = '') => ({ path: `N/${name}.md`, title: name, content });
const tension: TensionRecord = {
  a: 'N/A.md',
  b: 'N/B.md',
  reason: 'Non.',
  detectedAt: 1,
  resolved: false,
};

test('the most telling relation is shown', async () => {
  const earlier = new Map([['Notes/Vieille.md', 'Vieille']]);
  const relate = (...fresh: ReturnType<typeof note>[]) =>
    pickDumpRelation({ fresh, earlier, tensions: [] });
  const linked = note('B', '---\nconnects_to:\n  - "[[Vieille]]"\n---\n[[A]]');
  expect(await pickDumpRelation({ fresh: [linked], earlier, tensions: [tension] })).toMatchObject({
    kind: 'tension',
    a: { path: 'N/B.md' },
    b: { path: 'N/A.md' },
    reason: 'Non.',
  });
  expect(await relate(note('A', '[[Vieille]]'), linked)).toMatchObject({
    via: 'connects',
    a: { title: 'B' },
    b: { title: 'Vieille' },
  });
  expect(await relate(note('A', '[[Vieille]]'))).toMatchObject({ via: 'wikilink' });
  expect(await relate(note('A', '[[C]] [[B]]'), note('B', '[[A]]'), note('C'))).toMatchObject({
    via: 'internal',
    a: { title: 'A' },
    b: { title: 'B' },
  });
  expect(await relate(note('A'))).toBeUndefined();
  const neighborsOf = async () => [{ path: 'Notes/Vieille.md', score: 0.4 }];
  const near = { fresh: [note('A')], earlier, tensions: [], neighborsOf };
  expect(await pickDumpRelation(near)).toMatchObject({ via: 'similarity' });
});
