import { expect, test } from 'vitest';
import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import type { Fiche, FicheEntry } from '../../common/fiche.ts';
import { normalizeFicheSummary, parseFicheAnswer } from './answer.ts';
import { type FicheServices, updateNoteFiche } from './builder.ts';

const SENTENCES = [
  'Le manque de sommeil ralentit la mémoire dès la première nuit courte.',
  "Une sieste de vingt minutes restaure une partie de l'attention perdue.",
  "Le café pris après seize heures retarde l'endormissement de quarante minutes.",
] as const;
const BODY = SENTENCES.join(' ');
const IDEAS = [
  { idea: 'Dormir peu ralentit la mémoire.', passage: SENTENCES[0] },
  { idea: "Une courte sieste rend de l'attention.", passage: SENTENCES[1] },
];
const COFFEE = { claim: 'Boire un expresso tard repousse la nuit.', evidence: SENTENCES[2] };

test.each([
  ['is kept when it adds something', COFFEE, 1],
  ['of three words is none', { ...COFFEE, claim: 'Trois mots seulement' }, 0],
  ['in capitals is a label', { ...COFFEE, claim: 'Café Tardif Mauvais Sommeil' }, 0],
  ['must not repeat an idea', { ...COFFEE, claim: 'Dormir peu ralentit vraiment la mémoire' }, 0],
  ['needs evidence', { ...COFFEE, evidence: 'Le thé ne retarde rien du tout.' }, 0],
  ['needs more than nothing', null, 0],
])('a claim %s', (_case, claim, count) => {
  const card = parseFicheAnswer({ ideas: IDEAS, claims: [claim] }, BODY);
  expect([card.claims.length, card.dropped]).toEqual([count, 1 - count]);
});

test.each([
  ['effet '.repeat(42), `${Array(33).fill('effet').join(' ')}…`],
  ['x'.repeat(301), null],
  ['deux\n lignes', 'deux lignes'],
  [7, null],
])('a summary is one line that ends with a word', (value, summary) => {
  expect(normalizeFicheSummary(value)).toBe(summary);
});

const stored: { path: string; fiche: Fiche; mtime: number; viaHosted: boolean }[] = [];
function update(text: string, changes: Partial<FicheServices> = {}, entry?: FicheEntry) {
  stored.length = 0;
  return updateNoteFiche({ path: 'Notes/Sommeil.md', mtime: 2 }, entry, {
    readNote: async () => text,
    getFiche: async () => null,
    async putFiche(path, fiche, mtime, viaHosted) {
      stored.push({ path, fiche, mtime, viaHosted });
      return true;
    },
    askModel: async () => `Voici :\n\`\`\`json\n${JSON.stringify({ ideas: IDEAS })}\n\`\`\``,
    lang: 'fr',
    isHosted: true,
    now: () => 5,
    ...changes,
  });
}

test('a model makes the card of a note, and the note alone where the model is of no use', async () => {
  expect(await update(BODY)).toBe('written');
  expect(stored[0]).toMatchObject({
    viaHosted: true,
    fiche: { source: 'llm', summary: 'Sommeil' },
  });
  await update(BODY, { askModel: async () => '[]' });
  expect(stored[0]).toMatchObject({ viaHosted: true, fiche: { source: 'heuristic' } });
  await update('Une note trop courte pour un modèle.');
  expect(stored[0]).toMatchObject({ viaHosted: false, fiche: { source: 'heuristic' } });
  expect(await update('---\na: 1\n---\n \n')).toBe('skipped');
  await expect(update(BODY, { askModel: () => Promise.reject(new Error('no')) })).rejects.toThrow();
});

test('a note that still says the same costs no call', async () => {
  await update(BODY);
  const { fiche } = stored[0]!;
  const entry = { path: 'Notes/Sommeil.md', hash: textFingerprint(BODY), mtime: 1 } as FicheEntry;
  const known = { getFiche: async () => fiche, askModel: () => Promise.reject(new Error('asked')) };
  const outcome = update(`---\na: 1\n---\n${BODY}`, known, { ...entry, lang: 'fr', source: 'llm' });
  expect(await outcome).toBe('touched');
  expect(stored[0]).toEqual({ path: 'Notes/Sommeil.md', fiche, mtime: 2, viaHosted: false });
});
