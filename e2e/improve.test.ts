// A passage is rewritten by a model, down to the bytes in the vault.

import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import {
  openAIDelta,
  sendEvents,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { launchOrvane, openNote } from './launch.ts';

const SOURCE = 'Une horloge ne mesure pas le temps, elle fait un compte de retours.';
const BETTER = 'Une horloge ne mesure pas le temps, elle compte des retours.';

test('a rewrite reaches the note only when it is accepted, and can be taken back', async () => {
  const provider = await startStandInProvider((_request, response) => {
    for (const word of BETTER.split(/(?<= )/)) sendEvents(response, openAIDelta(word));
    sendEvents(response, '[DONE]');
    response.end();
  });
  onTestFinished(provider.close);
  const { page, ask, folders, close } = await launchOrvane({
    files: { 'Temps.md': `---\ntags: [heures]\n---\n# Temps\n\n${SOURCE}\n` },
  });
  onTestFinished(close);
  await page.waitForSelector('#note-reader', { state: 'attached' });
  await openNote(page, 'Temps.md');
  await page.click('#note-reader .zr-edit');
  await page.getByText(SOURCE).click({ clickCount: 3 });
  await page.click('#note-reader [data-improve]');
  const panel = page.locator('.zi-panel');
  await panel.locator('[data-intent="clarify"]').click();
  await panel.getByText(/pas encore choisi d’IA/).waitFor();
  await ask(
    (orvane, url) =>
      orvane.settings.write({ qwenLocal: { url }, routing: { quick: ['qwen-local'] } }),
    `${provider.url.replace('127.0.0.1', 'localhost')}/`,
  );
  await panel.locator('.zi-retry').click();
  await panel.getByText(/mots retirés/).waitFor();
  const note = join(folders.vault, 'Temps.md');
  expect(await readFile(note, 'utf8')).toContain(SOURCE);
  await panel.locator('.zi-accept').click();
  await expect.poll(() => readFile(note, 'utf8')).toContain(BETTER);
  await page.keyboard.press('ControlOrMeta+z');
  await expect.poll(() => readFile(note, 'utf8')).toContain(SOURCE);

  // Who selects all of a note means its text.
  await page.keyboard.press('ControlOrMeta+a');
  await page.click('#note-reader [data-improve]');
  await panel.locator('[data-intent="clarify"]').click();
  await panel.getByText(/mots retirés/).waitFor();
  await panel.locator('.zi-accept').click();
  await expect.poll(() => readFile(note, 'utf8')).not.toContain('# Temps');
  expect(await readFile(note, 'utf8')).toMatch(/^---\ntags: \[heures\]/);
});
