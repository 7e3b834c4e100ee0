import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { type LaunchOptions, launchOrvane, until } from './launch.ts';

async function launch(options: LaunchOptions) {
  const app = await launchOrvane(options);
  onTestFinished(app.close);
  return app;
}

test('notes are found by their words, as they are at this moment', async () => {
  const { ask, folders } = await launch({
    files: {
      'Graphe.md': 'graphe graphe',
      'Autre.md': 'Le graphe, un GRAPHE.',
      'Paragraphes.md': 'rien',
      'Chats.md': 'graphe',
      'Chats/Graphe.md': 'graphe',
      '_wiki/Graphe.md': 'graphe',
    },
  });
  const find = (question: string, topK?: number) =>
    ask(
      async ({ vault }, { question, topK }) =>
        (await vault.queryContext(question, topK)).map(({ path, score }) => `${path} ${score}`),
      { question, topK },
    );
  expect(await find('graphe graphe')).toEqual([
    'Graphe.md 8',
    'Autre.md 4',
    'Paragraphes.md 4',
    'Chats.md 2',
  ]);
  expect(await find('graphe graphe', 2)).toEqual(['Graphe.md 8', 'Autre.md 4']);
  expect(await find('le la et')).toEqual([]);

  await ask(({ vault }) =>
    vault.writeNote('Neuf.md', 'pollen', { actor: 'user', tool: 'e2e', approvedPaths: ['.'] }),
  );
  expect(await find('pollen')).toEqual(['Neuf.md 1']);
  await writeFile(join(folders.vault, 'Autre.md'), 'pollen, pollen');
  await rm(join(folders.vault, 'Chats.md'));
  expect(await find('pollen')).toEqual(['Autre.md 2', 'Neuf.md 1']);
  expect(await find('graphe')).toEqual(['Graphe.md 4', 'Paragraphes.md 2']);
});

test('the open note lifts its neighbours, and adds none', async () => {
  const { ask } = await launch({
    files: {
      'Budget.md': 'Le budget annuel prévoit douze mille euros.',
      'Ouverte.md': 'Voir [[Budget]].',
      'Bus.md': 'Prochain arrêt dans dix minutes.',
    },
  });
  const search = (contextPath?: string) =>
    ask(
      ({ vault }, contextPath) =>
        vault.hybridSearch({ query: 'budget annuel', ...(contextPath && { contextPath }) }),
      contextPath,
    );
  expect(await search()).toMatchObject({ engine: 'legacy', reason: 'flag' });
  await ask(({ settings }) => settings.write({ kivo: { searchEngine: 'v2' } }));
  expect(await search()).toMatchObject({ engine: 'legacy', reason: 'index-building' });
  await until(async () => (await search()).engine === 'v2');

  const hit = { path: 'Budget.md', score: 0.016393, channels: ['lexical'] };
  const channels = ['lexical', 'context'];
  for (const [open, expected] of [
    [undefined, hit],
    ['Ouverte.md', { ...hit, score: 0.02459, channels, why: { context: 'link' } }],
    ['Bus.md', { ...hit, score: 0.020492, channels, why: { context: 'folder' } }],
    ['../Ouverte.md', hit],
  ] as const) {
    const { hits } = await search(open);
    expect(hits).toHaveLength(1);
    expect(hits[0]).toMatchObject(expected);
  }
});
