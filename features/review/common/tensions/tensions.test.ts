import { expect, test, vi } from 'vitest';
import {
  clusterTensionPairs,
  isTensionCandidatePath,
  titleTokens,
  titleTokenTensionPairs,
} from './candidates.ts';
import { detectSourceTension, excerptForPrompt } from './classifier.ts';
import { reconcilesPair, shortParentFolder, tensionNoteLabel } from './notes.ts';

test.each([
  ['idee.md', true],
  ['Archive 2023/idee.md', true],
  ['Notes/2024-5-1 reunion.md', true],
  ['Notes/2024-05-01 reunion.md', false],
  ['01 - Inbox/idee.md', false],
  ['2023 Archive/idee.md', false],
  ['Mémoires/idee.md', false],
  ['Projets/_brouillons/idee.md', false],
  ['Orvane — Guide/6 Relire.md', false],
  ['05. Modèles/Réunion.md', false],
  ['Projets/Modèle mental.md', true],
])('%s may hold a tension: %s', (path, expected) => {
  expect(isTensionCandidatePath(path)).toBe(expected);
});

test('pairs come from the newest notes of a folder or of a word, and known ones are left out', () => {
  const notes = ['A/1.md', 'A/2.md', 'B/3.md', 'x.md', 'y.md'].map((path, mtime) => ({
    path,
    mtime,
  }));
  expect(clusterTensionPairs(notes, { maxPairs: 9 })).toEqual([
    { a: 'x.md', b: 'y.md' },
    { a: 'A/1.md', b: 'A/2.md' },
  ]);
  const known = new Set(['x.md\u001fy.md']);
  expect(clusterTensionPairs(notes, { maxPairs: 9, known })).toHaveLength(1);
  const many = Array.from({ length: 7 }, (_, mtime) => ({ path: `A/Prix ${mtime}.md`, mtime }));
  expect(titleTokenTensionPairs(many, { maxPairs: 99 })).toHaveLength(15);
  expect(titleTokens('Plus que les limites de la méthode')).toEqual(['limites', 'methode']);
});

test.each([
  ['Bien sûr : {"tension": true, "reason": "Non."}', { reason: 'Non.' }],
  ['{"tension": true, "reason": " "}', null],
  ['{"tension": false, "reason": "Non."}', null],
  ['peut-être', null],
])('the answer %s is read as %j', async (reply, expected) => {
  const complete = vi.fn(async () => reply);
  const pair = { aExcerpt: 'a', bExcerpt: 'b' };
  expect(await detectSourceTension(pair, { complete })).toEqual(expected);
  expect(await detectSourceTension({ ...pair, bExcerpt: ' ' }, { complete })).toBeNull();
  expect(complete).toHaveBeenCalledOnce();
});

test('an excerpt is what a note says of the subject of the other one, in one line', () => {
  expect(excerptForPrompt('---\na: 1\n---\n# T\n\nUn  deux\ntrois\n\nquatre', 'x')).toBe(
    'Un deux trois quatre',
  );
  expect(excerptForPrompt('# T\n\n## U\n', 'x')).toBe('');
  const chat = 'Nous avons parlé longtemps de la pluie et du beau temps à venir. '.repeat(20);
  const noteOf = (price: string) =>
    `Mars\n\n${chat}\n\nLe stage de poterie coûte ${price} €, repas compris.`;
  expect(excerptForPrompt(noteOf('420'), noteOf('380'))).toBe(
    'Le stage de poterie coûte 420 €, repas compris.',
  );
});

test('a reconciliation links both notes, not in code or comments', () => {
  const pair = { a: 'I/A.md', b: 'B.md' };
  expect(reconcilesPair('[[I/A.md|A]] [[B#x]]', pair)).toBe(true);
  for (const link of ['`[[B]]`', '![[B]]', '\\[[B]]', '<!-- [[B]] -->', '\n```\n[[B]]\n```']) {
    expect(reconcilesPair(`[[I/A]] ${link}`, pair), link).toBe(false);
  }
});

test('the sheet of a source is named by what it tells', () => {
  const sheet = '---\ntitle: Titre\nauthor: Nom\n---\n';
  expect(tensionNoteLabel('L/Livre/_source.md', sheet)).toBe('Titre — Nom');
  expect(tensionNoteLabel('L/Livre/_source.md', null)).toBe('Livre');
  expect(shortParentFolder(`${'a'.repeat(20)}${'b'.repeat(20)}/x.md`)).toBe(
    `${'a'.repeat(18)}…${'b'.repeat(17)}`,
  );
});
