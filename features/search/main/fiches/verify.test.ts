import { expect, test } from 'vitest';
import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import { normalizedNoteBody } from '#vault/common/header/body.ts';
import { verifyFiche } from './verify.ts';

const NOTE =
  '---\ntags: [a]\n---\nLe **sommeil** aide la mémoire – « toujours ». Une sieste suffit.';

const idea = {
  id: 'k1',
  idea: 'Dormir aide.',
  passage: "le sommeil aide la\u00A0mémoire - 'toujours'.",
};
const claim = { id: 'c1', claim: 'Une sieste suffit.', evidence: 'Une sieste suffit' };
const fiche = {
  v: 1,
  hash: textFingerprint(normalizedNoteBody(NOTE)),
  lang: 'fr',
  ideas: [idea],
  claims: [claim],
  summary: 'Le sommeil',
  source: 'llm',
  at: 5,
};

test('a card is taken when it quotes the note, and nothing else comes along', () => {
  const sent = { ...fiche, ideas: [{ ...idea, id: 'k1-and-much-more', html: '<b>' }], extra: 1 };
  const ideas = [{ ...idea, id: 'k1-and-m' }];
  expect(verifyFiche(sent, NOTE, 9)).toEqual({ ...fiche, ideas });
  expect(verifyFiche({ ...fiche, at: undefined }, NOTE, 9)?.at).toBe(9);
  expect(verifyFiche(fiche, NOTE.replace('[a]', '[b]'), 9)).not.toBeNull();
});

test.each([
  ['of another text', { hash: textFingerprint('abc') }],
  ['with an invented passage', { ideas: [{ ...idea, passage: 'Une nuit blanche suffit' }] }],
  ['with a passage that says too little', { ideas: [{ ...idea, passage: 'aide la' }] }],
  ['with one bad claim', { claims: [claim, { ...claim, claim: 'x'.repeat(261) }] }],
  ['with too many ideas', { ideas: Array(6).fill(idea) }],
  ['from a model that found nothing', { ideas: [] }],
  ['with a long summary', { summary: 'x'.repeat(201) }],
  ['in an unknown language', { lang: 'de' }],
])('a card %s is refused', (_case, change) => {
  expect(verifyFiche({ ...fiche, ...change }, NOTE, 9)).toBeNull();
});

test('a card without ideas may come from the note alone', () => {
  const plain = { ...fiche, source: 'heuristic', ideas: [], claims: [] };
  expect(verifyFiche(plain, NOTE, 9)).toEqual(plain);
});
