import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { TERMS_VERSION } from '#features/first-run/common/legal-docs.ts';
import {
  openAIAnswer,
  openAIDelta,
  sendEvents,
  sendJson,
  startStandInProvider,
} from '#features/models/main/stand-in-provider.ts';
import { launchOrvane, until } from './launch.ts';

const SCREENS = [
  ...['essentials', 'context', 'goal', 'domains', 'sources', 'archetype', 'noteform', 'topics'],
  ...['pains', 'universe', 'proposition'],
];
const NOTE = '00 Inbox/Sans titre.md';

test('from the first start to a cited answer, and a change that is taken back', async () => {
  const operations = [{ op: 'replace', find: 'deux minutes', replace: 'trois minutes' }];
  const edit = { tool: 'propose_edit', params: { path: NOTE, operations } };
  const decisions: object[] = [];
  const provider = await startStandInProvider(({ body }, response) => {
    if (body.stream === true) {
      sendEvents(response, openAIDelta('Deux minutes [[Sans titre]], [[Bienvenue]].'), '[DONE]');
      response.end();
    } else {
      const decision = decisions.shift() ?? { thought: 't', done: true, calls: [] };
      sendJson(response, openAIAnswer(JSON.stringify(decision)));
    }
  });
  onTestFinished(provider.close);
  const first = await launchOrvane({
    settings: {
      version: 2,
      general: { uiLanguage: 'fr' },
      legal: { termsAcceptedVersion: TERMS_VERSION, termsAcceptedAt: 1 },
    },
    onboarded: false,
    env: { ORVANE_VAULT: undefined },
  });
  onTestFinished(first.close);
  const next = first.page.locator('#onboarding-setup [data-action="next"]');
  for (const screen of SCREENS) {
    await next.press('Enter');
    await first.page.locator(`[data-screen="${screen}"]`).waitFor();
  }
  await next.press('Enter');
  await expect.poll(() => next.textContent()).toBe('Ouvrir ORVANE');
  const successor = first.successor();
  await next.press('Enter');

  const { page } = await successor;
  const { keyboard } = page;
  const universe = join(first.folders.universes, 'Projet');
  const note = () => readFile(join(universe, NOTE), 'utf8').catch(() => '');
  await expect.poll(() => page.title()).toBe('Bienvenue · Orvane');

  await keyboard.press('Control+n');
  await page.locator('#note-reader .cm-content:focus').waitFor();
  await keyboard.type('Le thé vert infuse deux minutes.');
  await until(async () => (await note()).includes('infuse deux minutes.'));

  await keyboard.press('Control+,');
  await page.locator('.set-key-provider').selectOption('ollama');
  await page.locator('.set-key-endpoint').fill(provider.url);
  await keyboard.press('Tab');
  await page.locator('[data-tier="synthesis"] li').waitFor(); // it has something to do
  await keyboard.press('Escape');

  const ask = async (question: string) => {
    await page.locator('.kchat-field').fill(question);
    await keyboard.press('Enter');
  };
  await keyboard.press('Control+l');
  await ask('Combien de temps infuse le thé vert dans mes notes ?');
  await page.locator('.kchat-msg-kivo a', { hasText: 'Bienvenue' }).click();
  await expect.poll(() => page.title()).toBe('Bienvenue · Orvane');

  decisions.push({ thought: 't', done: false, calls: [edit] });
  await ask('Corrige la durée dans ma note [[Sans titre]]');
  await page.locator('.kchat-approve-yes').press('Enter');
  await until(async () => (await note()).includes('infuse trois minutes.'));
  await page.locator('.kivo-trace-head').last().press('Enter');
  await page.locator('.kivo-trace-undo').press('Enter');
  await page.locator('.kivo-trace-undo').press('Enter'); // it asks once more
  await until(async () => (await note()).includes('infuse deux minutes.'));
});
