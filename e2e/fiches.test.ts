import { rename, utimes } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import {
  openAIAnswer,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { launchOrvane, until } from './launch.ts';

const SENTENCES = [
  'Le manque de sommeil ralentit la mémoire de travail dès la première nuit courte.',
  "Une sieste de vingt minutes restaure une partie de l'attention perdue.",
  "Le café pris après seize heures retarde l'endormissement d'environ quarante minutes.",
] as const;
const CARD = {
  ideas: [
    { idea: 'Dormir peu ralentit la mémoire.', passage: SENTENCES[0] },
    { idea: "Une courte sieste rend de l'attention.", passage: SENTENCES[1] },
    { idea: 'Inventée.', passage: "Cette phrase n'est pas dans la note." },
  ],
  claims: [
    {
      claim: "Le café tardif retarde l'endormissement de quarante minutes.",
      evidence: SENTENCES[2],
    },
    { claim: 'Trois mots seulement', evidence: SENTENCES[1] },
  ],
  summary: 'effet '.repeat(42),
};

test('a note gets a card that says only what the note says, and keeps it when it moves', async () => {
  const provider = await startStandInProvider((_request, response) =>
    sendJson(response, openAIAnswer(`\`\`\`json\n${JSON.stringify(CARD)}\n\`\`\``)),
  );
  onTestFinished(provider.close);
  const { ask, folders, close } = await launchOrvane({
    files: { 'Sommeil.md': SENTENCES.join(' ') },
  });
  onTestFinished(close);
  await ask(
    ({ settings }, url) =>
      settings.write({ qwenLocal: { url }, routing: { quick: ['qwen-local'] } }),
    provider.url,
  );

  const cardOf = (path: string) => ask(({ fiche }, path) => fiche.get(path), path);
  await until(async () => (await cardOf('Sommeil.md')) !== null, 60_000);
  const card = await cardOf('Sommeil.md');
  expect(card?.source).toBe('llm');
  expect(card?.ideas.map(({ id }) => id)).toEqual(['k1', 'k2']);
  expect(card?.claims.map(({ id }) => id)).toEqual(['c1']);
  expect(card?.summary).toBe(`${Array(33).fill('effet').join(' ')}…`);
  expect(await ask(({ vault }) => vault.queryContext('effet'))).toMatchObject([
    { path: 'Sommeil.md', score: 2 },
  ]);

  await utimes(join(folders.vault, 'Sommeil.md'), 1_700_000_000, 1_700_000_000);
  const entry = async () => (await ask(({ fiche }) => fiche.list()))[0];
  await until(async () => (await entry())?.mtime === 1_700_000_000_000, 40_000);
  await rename(join(folders.vault, 'Sommeil.md'), join(folders.vault, 'Nuit.md'));
  await until(async () => (await entry())?.path === 'Nuit.md', 20_000);
  expect(await cardOf('Nuit.md')).toEqual(card);
  const asked = provider.requests.filter(({ body }) =>
    JSON.stringify(body).includes('Tu prépares la fiche'),
  );
  expect(asked).toHaveLength(1);
}, 120_000);
