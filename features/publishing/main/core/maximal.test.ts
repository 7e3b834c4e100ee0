import { expect, test } from 'vitest';
import { computeMaximal } from './maximal.ts';

const lilac = 'le lilas pousse derrière la grange rouge du voisin';
const notes = Object.entries({
  'Journal/lune.md': `Vu : ${lilac}.`,
  'Work/A.md': 'Rien.',
  'Work/B.md': `Oui, ${lilac} ! Et encore une phrase à lui, qui est assez longue.`,
  'Work/C.md': 'Et encore une phrase à lui, qui est assez longue.',
}).map(([path, source]) => ({ path, source }));

test('a note that quotes a private one is left out, and takes no other with it', () => {
  const { result, excluded, unattributed } = computeMaximal({ notes, folder: 'Work' });
  expect(result.report.published.map(({ path }) => path)).toEqual(['Work/A.md', 'Work/C.md']);
  expect(result.report.scan.passed).toBe(true);
  expect(unattributed).toEqual([]);
  const because = { privateNote: 'Journal/lune.md', term: lilac, rule: 'passage', level: 'strict' };
  expect(excluded).toEqual([
    {
      round: 1,
      path: 'Work/B.md',
      id: 'Work/B.md',
      because: [{ ...because, where: ['notes/n00002.md'] }],
    },
  ]);
  expect(() => computeMaximal({ notes, folder: 'Work' }, 1)).toThrow('nombre de tours dépassé');
});

test('what belongs to no note stops the site', () => {
  const { result, excluded, unattributed } = computeMaximal({
    notes: [
      { path: 'Work/A.md', source: '![[a.png]]' },
      { path: 'Journal/Grange secrète.md', source: '' },
    ],
    folder: 'Work',
    assets: [{ path: 'Work/a.png', bytes: Buffer.from('la grange secrète') }],
  });
  expect(result.files.size).toBe(0);
  expect(result.report.scan.findings).toEqual([
    'Contenu non publié détecté (Journal/Grange secrète.md\u00a0; titre)',
  ]);
  expect(excluded).toEqual([]);
  expect(unattributed).toMatchObject([{ term: 'Grange secrète', where: ['media/a00001.png'] }]);
});
