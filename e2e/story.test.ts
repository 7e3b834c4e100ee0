import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import { runPdfTask } from '#features/extraction/main/pdf/task.ts';
import { makePdf } from '#features/extraction/main/pdf/testing-pdf.ts';
import {
  openAIAnswer,
  openAIDelta,
  sendEvents,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { writeTestModels } from '../tools/make-test-models.ts';
import { launchOrvane, makeFolders, until } from './launch.ts';
import { arriveAsNewcomer } from './newcomer.ts';

const FRENCH = '@tesseract.js-data/fra/4.0.0_best_int/fra.traineddata.gz';
const NOTE = '00 Inbox/Sans titre.md';
const CHANGE = 'Corrige la durée';

test('from the first start to a cited answer, and a change that is taken back', async () => {
  const operations = [{ op: 'replace', find: 'deux minutes', replace: 'trois minutes' }];
  const edit = { tool: 'propose_edit', params: { path: NOTE, operations } };
  const decisions: object[] = [];
  const provider = await startStandInProvider(({ body }, response) => {
    if (body.stream === true) {
      sendEvents(response, openAIDelta('Deux minutes [[Sans titre]], [[Bienvenue]].'), '[DONE]');
      response.end();
    } else {
      const isForKivo = JSON.stringify(body.messages).includes(CHANGE); // tensions are judged meanwhile
      const decision = (isForKivo && decisions.shift()) || { thought: 't', done: true, calls: [] };
      sendJson(response, openAIAnswer(JSON.stringify(decision)));
    }
  });
  onTestFinished(provider.close);
  const { page, universes } = await arriveAsNewcomer();
  const { keyboard } = page;
  const note = () => readFile(join(universes, 'Projet', NOTE), 'utf8').catch(() => '');

  await keyboard.press('Control+n');
  await page.locator('#note-reader .cm-content:focus').waitFor();
  await keyboard.type('Le thé vert infuse deux minutes.');
  await until(async () => (await note()).includes('infuse deux minutes.'));

  await keyboard.press('Control+,');
  await page.locator('.set-key-provider').selectOption('ollama');
  await page.locator('.set-key-endpoint').fill(provider.url);
  await page.locator('.set-key-test').press('Enter');
  await page.locator('.set-key-result.ok').waitFor();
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
  await ask(`${CHANGE} dans ma note [[Sans titre]]`);
  await page.locator('.kchat-diff-del', { hasText: 'deux' }).waitFor();
  await page.locator('.kchat-approve-yes').press('Enter');
  await until(async () => (await note()).includes('infuse trois minutes.'));
  await page.locator('.kivo-trace-head').last().press('Enter');
  await page.locator('.kivo-trace-undo').press('Enter');
  await page.locator('.kivo-trace-undo').press('Enter'); // it asks once more
  await until(async () => (await note()).includes('infuse deux minutes.'));
});

test('a document, a scan and what is said in other words are found by Ctrl+K and by Kivo', async () => {
  const heard: string[] = [];
  const provider = await startStandInProvider(({ body }, response) => {
    heard.push(JSON.stringify(body.messages));
    if (body.stream === true) {
      sendEvents(response, openAIDelta('Voilà.'), '[DONE]');
      response.end();
    } else sendJson(response, openAIAnswer('{"thought":"t","done":true,"calls":[]}'));
  });
  onTestFinished(provider.close);
  const folders = await makeFolders();
  const models = join(folders.root, 'models');
  await writeTestModels(models);
  const languages = join(folders.data, 'ocr/tessdata');
  await mkdir(languages, { recursive: true });
  await copyFile(fileURLToPath(import.meta.resolve(FRENCH)), join(languages, 'fra.traineddata.gz'));
  const letter = join(folders.root, 'letter.pdf');
  const pdf = makePdf({ pages: [{ text: 'La lettre du notaire' }] });
  await writeFile(letter, pdf);
  const scan = await runPdfTask({ path: letter, kind: 'page', scale: 3 });
  const local = ['qwen-local'];
  const app = await launchOrvane({
    folders,
    env: { ULMAR_SEMANTIC_MODEL_DIR: models },
    files: {
      'Papiers/Scan.png': scan!.data,
      'Papiers/Bail.pdf': makePdf({ pages: [{ text: 'Caution de neuf cents euros' }] }),
      'Garage.md': 'Réparer la voiture avant vendredi.',
    },
    settings: {
      qwenLocal: { url: provider.url },
      routing: { quick: local, synthesis: local, reasoning: local, artifact: local },
    },
  });
  onTestFinished(app.close);
  const { page } = app;
  const { keyboard } = page;
  await page.locator('#file-preview').waitFor({ state: 'attached' });
  for (const name of ['Scan.png', 'Bail.pdf']) {
    await page.evaluate(`__orvanePanels.open('file-preview', 'Papiers/${name}')`);
    await page.locator('.fpv-title', { hasText: name }).waitFor();
    await page.getByRole('button', { name: 'Texte', exact: true }).click();
    await page.getByRole('button', { name: 'Créer une note' }).click();
    await expect.poll(() => page.title()).toBe(`${name.split('.')[0]} · Orvane`);
  }
  await app.ask((orvane) =>
    orvane.semantic.index(undefined, {
      actor: 'user',
      tool: 'e2e',
      approvedPaths: ['.orvane'],
      confirmed: true,
    }),
  );

  await keyboard.press('Control+l');
  await page.locator('.kchat-field:focus').waitFor();
  for (const [words, title, text] of [
    ['notaire', 'Scan', 'La lettre du notaire'],
    ['caution', 'Bail', 'Caution de neuf cents euros'],
    ['coche', 'Garage', 'Réparer la voiture'],
  ] as const) {
    await keyboard.press('Control+k');
    await keyboard.type(words);
    await page.locator('#cmdbar-listbox [role="option"]', { hasText: title }).waitFor();
    await keyboard.press('Escape');
    heard.length = 0;
    await page.locator('.kchat-field').fill(`Que disent mes notes de : ${words} ?`);
    await keyboard.press('Enter');
    await until(() => heard.some((messages) => messages.includes(text)));
    await page.locator('.kchat-msg-kivo', { hasText: 'Voilà' }).last().waitFor();
  }
});
