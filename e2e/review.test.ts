// Notes that are put in order as a user does it, and the way back.

import { appendFile, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import {
  openAIAnswer,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { type LaunchedOrvane, launchOrvane } from './launch.ts';

const files = {
  'A/Écologie.md': '---\ntags: [x]\n---\n# Écologie\n\n## Sources\n\n- un\n- deux\n',
  'B/ecologie.md': '---\ntags: [y]\n---\n# ecologie\n\n## Sources\n\n- deux\n- trois\n',
  'C.md': 'Voir [[B/ecologie]], [[Écologie]] et [[Écologie]].\n',
  'Loose.md': '[[x]] [[y]]\n',
  'Projects/x.md': '[l](../Loose.md)\n',
  'Projects/y.md': '',
};
let app: LaunchedOrvane;

beforeAll(async () => {
  app = await launchOrvane({ settings: { general: { uiLanguage: 'en' } }, files });
  await app.page.waitForSelector('#note-reader', { state: 'attached' });
});
afterAll(() => app.close());

const disk = (path: string) => readFile(join(app.folders.vault, path), 'utf8').catch(() => null);

async function expectAllBack(): Promise<void> {
  for (const [path, text] of Object.entries(files)) await expect.poll(() => disk(path)).toBe(text);
}

test('two notes become one that all links lead to, and two again', async () => {
  const { page } = app;
  await page.evaluate(() => {
    const detail = { a: 'A/Écologie.md', b: 'B/ecologie.md' };
    window.dispatchEvent(new CustomEvent('orvane:merge-open', { detail }));
  });
  await page.click('#review [data-mwb="apply"]:enabled');
  await expect
    .poll(() => disk('C.md'))
    .toBe('Voir [[A/Écologie|B/ecologie]], [[Écologie]] et [[Écologie]].\n');
  expect(await disk('A/Écologie.md')).toContain('- un\n- deux\n\n- trois\n');
  expect(await readdir(join(app.folders.vault, '_archive'))).toHaveLength(2);
  await page.click('#review [data-rv="undo"]');
  await expectAllBack();
  await expect.poll(() => readdir(app.folders.vault)).not.toContain('_archive');
});

test('a loose note goes where its links lead by the keyboard alone, and back', async () => {
  const { page } = app;
  await page.click('#review [data-filter="ranger"]');
  await page.click('#review .rv-row:has-text("Projects")');
  await page.waitForSelector('#review .rv-integrity');
  await page.focus('#review [role="listbox"]');
  await page.keyboard.press('Enter');
  await expect.poll(() => disk('Projects/Loose.md')).toBe('[[x]] [[y]]\n');
  await expect.poll(() => disk('Projects/x.md')).toBe('[l](Loose.md)\n');
  await page.click('#review [data-rv="undo"]');
  await expectAllBack();
});

test('what was put in order can be taken back after a new start, with the folder that it made', async () => {
  const first = await launchOrvane({
    settings: { general: { uiLanguage: 'en' } },
    files: { 'Loose.md': 'alone\n', 'Projects/x.md': 'x\n' },
  });
  onTestFinished(first.close);
  const { page, folders } = first;
  const names = async () => (await readdir(folders.vault)).filter((name) => /^\w|^\d/.test(name));
  await page.waitForSelector('#note-reader', { state: 'attached' });
  const before = await names();
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('orvane:inbox-open')));
  await page.click('#review [data-filter="ranger"]');
  await page.click('#review .rv-row:has-text("Inbox")');
  await page.waitForSelector('#review .rv-integrity');
  await page.focus('#review [role="listbox"]');
  await page.keyboard.press('Enter');
  await expect.poll(names).toEqual(['Inbox', 'Projects']);
  await page.waitForSelector('#review [data-rv="undo"]');
  await first.end();

  const second = await launchOrvane({ folders });
  onTestFinished(second.close);
  await second.page.waitForSelector('#note-reader', { state: 'attached' });
  await second.page.evaluate(() => window.dispatchEvent(new CustomEvent('orvane:inbox-open')));
  await second.page.click('#review [data-rv="undo"]');
  await expect.poll(names).toEqual(before);
  expect(await readFile(join(folders.vault, 'Loose.md'), 'utf8')).toBe('alone\n');
});

test('links that were accepted go back with the rest, but for a note that was written in since', async () => {
  const provider = await startStandInProvider((_request, response) =>
    sendJson(response, openAIAnswer('[{"title":"Teapot"}]')),
  );
  onTestFinished(provider.close);
  const notes = {
    'Tea/Oolong.md': 'Oolong wants a small teapot.\n',
    'Tea/Sencha.md': 'Sencha wants a wide teapot.\n',
    'Tea/Teapot.md': 'A teapot for oolong and sencha.\n',
    'Loose.md': '[[Oolong]] [[Sencha]]\n',
  };
  const vault = await launchOrvane({
    files: notes,
    settings: {
      general: { uiLanguage: 'en' },
      qwenLocal: { url: provider.url },
      routing: { quick: ['qwen-local'] },
    },
  });
  onTestFinished(vault.close);
  const { page, folders } = vault;
  const read = (path: string) => readFile(join(folders.vault, path), 'utf8').catch(() => null);
  const acceptAll = async () => {
    await page.click('#review [data-rv="search"]');
    await page.waitForSelector('#review .rv-row:has-text("Sencha")');
    for (const name of ['To Tea', 'Oolong → Teapot', 'Sencha → Teapot']) {
      await page.click(`#review .rv-row:has-text("${name}") [role="checkbox"]`);
    }
    await page.click('#review [data-rv="validate-selected"]');
    await expect.poll(() => read('Tea/Sencha.md')).toContain('[[Teapot]]');
    await expect.poll(() => read('Tea/Loose.md')).toBe(notes['Loose.md']);
  };
  await page.waitForSelector('#note-reader', { state: 'attached' });
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('orvane:inbox-open')));
  await page.click('#review [data-filter="tout"]');
  await acceptAll();
  await page.click('#review [data-rv="undo"]:enabled');
  await page.waitForSelector('#review :text("everything is back")');
  for (const [path, text] of Object.entries(notes)) expect(await read(path)).toBe(text);

  await acceptAll();
  await appendFile(join(folders.vault, 'Tea/Sencha.md'), 'Mine.\n');
  await page.click('#review [data-rv="undo"]:enabled');
  await page.waitForSelector('#review :text("changed since: Sencha")');
  expect(await read('Tea/Sencha.md')).toContain('Mine.');
  for (const path of ['Tea/Oolong.md', 'Loose.md'] as const) {
    expect(await read(path)).toBe(notes[path]);
  }
});

test('links that were found can be decided on while no model answers, and the window says that none does', async () => {
  let isAway = false;
  const prompts: string[] = [];
  const provider = await startStandInProvider(({ body }, response) => {
    if (isAway) return sendJson(response, {}, 503);
    prompts.push(body.messages[0].content);
    isAway = prompts.some((prompt) => prompt.includes('agent de liaison'));
    return sendJson(response, openAIAnswer('[{"title":"Teapot"}]'));
  });
  onTestFinished(provider.close);
  const vault = await launchOrvane({
    files: {
      'Tea/Oolong.md': 'Oolong wants a small teapot.\n',
      'Tea/Sencha.md': 'Sencha wants a wide teapot.\n',
      'Tea/Teapot.md': 'A teapot for oolong and sencha.\n',
    },
    settings: {
      general: { uiLanguage: 'en' },
      qwenLocal: { url: provider.url },
      routing: { quick: ['qwen-local'] },
    },
  });
  onTestFinished(vault.close);
  const { page } = vault;
  await page.waitForSelector('#note-reader', { state: 'attached' });
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('orvane:inbox-open')));
  await page.click('#review [data-filter="lier"]');
  for (let search = 1; search <= 2; search++) {
    await page.click('#review [data-rv="search"]');
    await page.waitForSelector('#review :text("The model does not answer")');
    await page.waitForSelector('#review .rv-row:has-text("→ Teapot")');
  }
  expect(prompts.find((prompt) => prompt.includes('agent de liaison'))).toContain(
    'STRICTLY in English',
  );
});

test('notes on their way when Orvane is killed are back after the next start', async () => {
  const notes = Array.from({ length: 80 }, (_, at) => `Loose ${at}.md`);
  const first = await launchOrvane({
    settings: { general: { uiLanguage: 'en' } },
    files: {
      ...Object.fromEntries(notes.map((name, at) => [name, `[[x]] [[y]] ${at}\n`])),
      'Projects/x.md': '[[Loose 1]] [l](../Loose%202.md)\n',
      'Projects/y.md': '',
    },
  });
  onTestFinished(first.close);
  const { page, folders } = first;
  const loose = async () =>
    (await readdir(folders.vault)).filter((name) => notes.includes(name)).length;
  await page.waitForSelector('#note-reader', { state: 'attached' });
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('orvane:inbox-open')));
  await page.click('#review [data-filter="ranger"]');
  await page.click('#review .rv-row:has-text("Projects")');
  await page.waitForSelector('#review .rv-integrity');
  await page.focus('#review [role="listbox"]');
  await page.keyboard.press('Enter');
  while ((await loose()) === notes.length) await delay(5);
  first.process.kill('SIGKILL');
  await first.exited;
  expect(await loose()).toBeGreaterThan(0);

  const second = await launchOrvane({ folders });
  onTestFinished(second.close);
  await second.page.waitForSelector('.toast:has-text("was undone")');
  expect(await loose()).toBe(notes.length);
  const links = await readFile(join(folders.vault, 'Projects/x.md'), 'utf8');
  expect(links).toBe('[[Loose 1]] [l](../Loose%202.md)\n');
});

test('what could not go back at first goes back once its place is free', async () => {
  const { page, folders } = app;
  await page.click('#review [data-filter="ranger"]');
  await page.click('#review .rv-row:has-text("Projects")');
  await page.waitForSelector('#review .rv-integrity');
  await page.focus('#review [role="listbox"]');
  await page.keyboard.press('Enter');
  await expect.poll(() => disk('Projects/x.md')).toBe('[l](Loose.md)\n');
  await writeFile(join(folders.vault, 'Loose.md'), 'another\n');
  await page.click('#review [data-rv="undo"]');
  await page.waitForSelector('#review :text("old place is taken")');
  expect(await disk('Projects/x.md')).toBe('[l](Loose.md)\n');
  await rm(join(folders.vault, 'Loose.md'));
  await page.click('#review [data-rv="undo"]');
  await expectAllBack();
});
