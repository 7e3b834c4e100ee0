// A sentence becomes a drawing: proposed by a model, mended, kept in the vault, frozen, and seen by visitors.

import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import {
  openAIAnswer,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { openTestService } from '#features/publishing/main/hosted/test-service.ts';
import { findBrowser } from '../shell/browser/find-browser.mjs';
import { answerBoxes, launchOrvane, openNote } from './launch.ts';

const SOURCE = 'Ventes : 12 en mars, 45 en avril.';

/** The model takes one number for another at first. */
function chartOf(april: string) {
  const point = (text: string, raw: string) => ({ label: { text }, value: Number(raw), raw });
  const series = [{ points: [point('mars', '12'), point('avril', april)] }];
  return { type: 'chart', kind: 'bar', title: { text: 'Ventes' }, series };
}

const labels = {
  title: 'T',
  message: '{count}',
  messageUpdate: '{count}',
  detailPublic: 'P',
  detailExcluded: '{list}',
  detailLinks: '{links}',
  cancel: 'Non',
  editAddress: 'Adresse',
  publish: 'Oui',
  update: 'Maj',
};

test('a drawing says what its sentence says, down to the published site', async () => {
  const provider = await startStandInProvider(({ body }, response) => {
    const isRepair = JSON.stringify(body).includes('<<<SPEC');
    const proposals = `{"candidates":[${JSON.stringify(chartOf('54'))},{"type":"mind`; // cut off
    const reply = isRepair ? JSON.stringify(chartOf('45')) : proposals;
    const finish = isRepair ? 'stop' : 'length';
    sendJson(response, openAIAnswer(`Voici :\n\`\`\`json\n${reply}`, {}, finish));
  });
  onTestFinished(provider.close);
  const online = await openTestService();
  onTestFinished(online.close);
  const { page, ask, folders, close } = await launchOrvane({
    files: { 'Work/Ventes.md': `${SOURCE}\n` },
    env: { ORVANE_PUBLISH_API_URL: online.address, PATH: '' },
  });
  onTestFinished(close);
  await page.waitForSelector('#note-reader', { state: 'attached' });
  await ask(
    (orvane, url) =>
      orvane.settings.write({ qwenLocal: { url }, routing: { artifact: ['qwen-local'] } }),
    `${provider.url.replace('127.0.0.1', 'localhost')}/`,
  );
  await openNote(page, 'Work/Ventes.md');
  await page.click('#note-reader .zr-edit');
  await page.getByText(SOURCE).click({ clickCount: 3 });
  await page.click('#note-reader [data-visualize]');
  const candidate = page.locator('.zv-candidate');
  await candidate.waitFor();
  expect(await readdir(folders.vault)).not.toContain('_orvane-visuals'); // nothing is written yet
  await candidate.click();
  await page.getByText('Schéma corrigé — tu peux l').waitFor();
  await page.click('.zv-insert-block');

  const note = join(folders.vault, 'Work/Ventes.md');
  await expect
    .poll(() => readFile(note, 'utf8'))
    .toMatch(/avril\.\n\n!\[\[ventes-[0-9a-f]{6}\]\]\n$/);
  const figure = page.locator('#note-reader .zv-figure[data-state="ready"]');
  await figure.hover();
  await figure.locator('[data-action="snapshot"]').click();
  await page.getByText('Copie figée').waitFor();

  await answerBoxes(folders, 2);
  const request = { target: { kind: 'folder', path: 'Work/' }, lang: 'fr', labels } as const;
  const { url = '' } = (await ask(
    (orvane, request) => orvane.publish.oneClick(request as never),
    request,
  )) as { url?: string };
  const browser = await chromium.launch({ executablePath: findBrowser() ?? '' });
  onTestFinished(() => browser.close());
  const visitor = await browser.newPage();
  await visitor.goto(url);
  await visitor.locator('.zr-content img').waitFor();
  const width = () =>
    visitor.$eval('.zr-content img', (image) => (image as HTMLImageElement).naturalWidth);
  await expect.poll(width).toBeGreaterThan(300);
});
