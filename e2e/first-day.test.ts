// The first day: someone is shown around, their first text becomes a note, and its card waits the next morning.

import { onTestFinished, test } from 'vitest';
import {
  openAIAnswer,
  openAIDelta,
  sendEvents,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { arriveAsNewcomer } from './newcomer.ts';

const QUOTE = 'Le sommeil profond consolide les souvenirs pendant la nuit.';
const IDEA = {
  titre: 'La nuit range les souvenirs du jour',
  evidence: QUOTE,
  tags: ['sommeil'],
  corps: 'Pendant la nuit, le cerveau rejoue la journée. '.repeat(5),
};
const CONCEPT = {
  id: 'new-1',
  title: 'Nuit utile',
  aliases: [],
  claimIds: ['c1'],
  family: null,
  sections: [],
  relations: [],
  ambiguities: [],
};
const ANSWERS: readonly (readonly [RegExp, unknown])[] = [
  [/^Tu classes une SOURCE/m, { type: 'article' }],
  [/^AUTHOR:/m, [IDEA]],
  [/INGEST_CONCEPT_PLAN_V1/, { concepts: [CONCEPT], exclusions: [] }],
  [/^Tu reçois PLUSIEURS idées/m, `# Note\n\n${IDEA.corps.repeat(2)}`],
  [/flashcards atomiques/, { cards: [{ front: 'Que fait la nuit ?', back: 'Elle trie.' }] }],
];

test('a newcomer is shown around, writes, and finds a card the next morning', async () => {
  const provider = await startStandInProvider(({ body }, response) => {
    const texts: string[] = body?.messages.map(({ content }: { content: string }) => content) ?? [];
    const answer = ANSWERS.find(([words]) => words.test(texts.join('\n')))?.[1] ?? '';
    const text = typeof answer === 'string' ? answer : JSON.stringify(answer);
    if (!body?.stream) return sendJson(response, openAIAnswer(text));
    sendEvents(response, openAIDelta(text), '[DONE]');
    response.end();
  });
  onTestFinished(provider.close);
  const local = ['qwen-local'];
  const { page } = await arriveAsNewcomer({
    behavior: { autoBriefingOnLaunch: false },
    qwenLocal: { url: provider.url },
    routing: { quick: local, synthesis: local, reasoning: local, artifact: local },
  });
  const { keyboard } = page;
  await keyboard.press('Control+h');
  const steps = ['Ton tableau de bord', 'Ajouter un document', 'Écrire une note', 'Parler à Kivo'];
  for (const step of steps) {
    await page.locator('.ot-bubble', { hasText: step }).waitFor();
    await keyboard.press('Enter');
  }
  await page.locator('.ot-bubble').waitFor({ state: 'hidden' });

  await page.getByText('Rien n’a bougé depuis hier.').waitFor(); // all notes came with Orvane
  const card = page.locator('.tf-root');
  await card.locator('textarea:focus').press('Control+Enter');
  await card.locator('[role="alert"]').waitFor();
  await card
    .locator('textarea:focus')
    .fill(`${QUOTE} ${'Le reste parle de jardinage. '.repeat(15)}`);
  await card.locator('[role="alert"]').waitFor({ state: 'hidden' });
  await keyboard.press('Control+Enter');
  await card.getByText('Orvane a écrit 1 note.').waitFor();
  await card.getByText('Que fait la nuit ?').waitFor();
  await page.getByText('2 notes ont bougé depuis hier.').waitFor(); // the text, and what came of it

  await page.getByText('Une note à trier').waitFor({ state: 'hidden' }); // its notes have their places

  await page.clock.setFixedTime(new Date(Date.now() + 86_400_000));
  await page.reload();
  await page.locator('.vh-rail [data-action="open-sr"]').press('Enter');
  await page.locator('.fr-deck-name:focus').press('Enter');
  await page.locator('#flashcards-reviewer').getByText('Que fait la nuit ?').waitFor();
});
