import { expect, test } from 'vitest';
import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import type { Fiche } from '#features/search/common/fiche.ts';
import { ficheGroundedParts, noteContentBlock } from './fiches.ts';

const NOTE = 'Le sommeil aide la mémoire.\n\nUne sieste de vingt minutes suffit.';
const FICHE: Fiche = {
  v: 1,
  hash: textFingerprint(NOTE),
  lang: 'fr',
  ideas: [{ id: 'k1', idea: 'Dormir aide.', passage: 'Le sommeil aide la mémoire' }],
  claims: [{ id: 'c1', claim: 'Courte sieste', evidence: 'vingt minutes suffit' }],
  summary: 'Le repos',
  source: 'llm',
  at: 1,
};

test('a card says only what its note still holds', () => {
  const idea = { text: 'Dormir aide.', quote: 'Le sommeil aide la mémoire' };
  expect(ficheGroundedParts(FICHE, NOTE, 'fr')).toMatchObject({
    fresh: true,
    summary: 'Le repos',
    ideas: [idea],
    dropped: 0,
  });
  expect(ficheGroundedParts(FICHE, NOTE.replace('vingt', 'trente'), 'fr')).toMatchObject({
    fresh: false,
    summary: null,
    ideas: [idea],
    claims: [],
    dropped: 1,
  });
  expect(ficheGroundedParts(FICHE, NOTE, 'en')).toMatchObject({
    summary: null,
    ideas: [{ ...idea, text: '' }],
  });
  expect(
    ficheGroundedParts({ ...FICHE, ideas: [], claims: [], summary: ' ' }, NOTE, 'fr'),
  ).toBeNull();
});

test('a long note comes as its card and the passages closest to the question', () => {
  const paragraph = (subject: string) => `Ce paragraphe parle longuement de ceci : ${subject}.`;
  const raw = ['le jardin', 'la cuisine', 'le sommeil'].map(paragraph).join('\n\n');
  const note = { title: 'N', path: 'N.md', raw, focus: 'sommeil, jardin', maxChars: 130 };
  expect(noteContentBlock({ ...note, fiche: null })).toBe(
    `Contenu de N (N.md) :\n${paragraph('le jardin')}\n\n[…]\n\n${paragraph('le sommeil')}\n(note tronquée ici)`,
  );
  const fiche = ficheGroundedParts(FICHE, NOTE, 'fr');
  expect(noteContentBlock({ ...note, maxChars: 1000, fiche })).toBe(
    [
      'Contenu de N (N.md) :',
      'En bref : Le repos',
      'Idées clés :',
      '- Dormir aide. — « Le sommeil aide la mémoire »',
      'Affirmations :',
      '- Courte sieste — « vingt minutes suffit »',
      '',
      raw,
    ].join('\n'),
  );
});
