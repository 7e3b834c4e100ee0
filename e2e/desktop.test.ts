import { once } from 'node:events';
import { readFile, writeFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { isoWeek } from '#features/desktop/main/pioneers-metrics.ts';
import {
  ACCEPTED_TERMS,
  answerBoxes,
  type LaunchOptions,
  launchOrvane,
  shownBoxes,
} from './launch.ts';

const legal = ACCEPTED_TERMS;

async function launch(options: LaunchOptions = {}, uiLanguage = 'fr') {
  const settings = { version: 2, general: { uiLanguage }, legal };
  const app = await launchOrvane({ files: { 'A.md': '# A' }, settings, ...options });
  onTestFinished(app.close);
  return app;
}

async function serve(answer: (request: IncomingMessage, response: ServerResponse) => unknown) {
  const server = createServer(answer).listen(0, '127.0.0.1');
  await once(server, 'listening');
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

test('background mode follows the settings, whoever changes them', async () => {
  const { ask, folders } = await launch();
  const probe = () => ask((orvane) => orvane.app.setBackgroundMode('x' as never));
  const off = { ok: true, enabled: false, tray: false };
  expect(await probe()).toEqual(off);
  for (const mode of [
    { enabled: true, labels: { open: 'a', quit: 'b', status: ' ' } },
    { enabled: 'true' },
  ]) {
    await ask((orvane, mode) => orvane.app.setBackgroundMode(mode as never), mode);
    expect(await probe()).toEqual(off);
  }
  await ask((orvane) => orvane.settings.write({ general: { backgroundEnabled: true } }));
  expect((await probe()).enabled).toBe(true);
  await answerBoxes(folders, true);
  await ask((orvane) => orvane.settings.reset());
  await expect.poll(async () => (await probe()).enabled).toBe(false);
});

test('numbers on answers are kept for those who want it, and written where they say', async () => {
  const { ask, folders } = await launch();
  const file = join(folders.data, 'pioneers-metrics.json');
  const record = (sample: object) =>
    ask((orvane, sample) => orvane.pioneers.record(sample), sample);
  expect(await record({ totalMs: 1 })).toEqual({ recorded: false });
  await expect(readFile(file)).rejects.toThrow('ENOENT');
  await ask((orvane) => orvane.settings.write({ privacy: { pioneersMetricsEnabled: true } }));
  const effort = { chosen: 'E2', finished: 'E4' };
  const sample = { firstTokenMs: 500, totalMs: 16_001, citationsClean: true, effort };
  expect(await record({ ...sample, oneAgrees: false })).toEqual({ recorded: true });
  expect(await readFile(file, 'utf8')).toBe(
    `{"version":1,"weeks":{"${isoWeek(new Date())}":{"turns":1,"firstToken":[1,0,0,0,0,0,0],"total":[0,0,0,0,0,0,1],"citations":{"clean":1,"total":1},"effort":{"judged":1,"exact":0,"over":0,"under":1},"one":{"judged":1,"agree":0}}}}`,
  );
  expect(await record({ totalMs: 1, note: 'x' })).toEqual({ recorded: false });
  await ask((orvane) =>
    Promise.all(Array.from({ length: 10 }, () => orvane.pioneers.record({ totalMs: 1 }))),
  );
  const target = join(folders.root, 'mine.json');
  await answerBoxes(folders, target);
  expect(await ask((orvane) => orvane.pioneers.export())).toEqual({ ok: true });
  expect(JSON.parse(await readFile(target, 'utf8')).weeks[0].turns).toBe(11);
});

test('a feed is asked for the newest version, and its secrets stay out of the log', async () => {
  const asked: URL[] = [];
  let answer = (response: ServerResponse): unknown => response.end("version: 'v99.1.0'");
  const feed = await serve((request, response) => {
    asked.push(new URL(request.url!, 'http://feed.test'));
    answer(response);
  });
  const { ask, folders } = await launch({
    env: {
      ORVANE_UPDATE_FEED_URL: `${feed.replace('//', '//user:geheim@')}/latest.yml?token=geheim`,
      ORVANE_UPDATE_DOWNLOAD_URL: 'https://dl.test/x',
    },
  });
  const check = () => ask((orvane) => orvane.app.checkUpdate());
  expect(await check()).toMatchObject({
    latest: '99.1.0',
    hasUpdate: true,
    downloadUrl: 'https://dl.test/x',
    autoUpdater: null,
    error: null,
  });
  expect(asked[0]!.searchParams.get('token')).toBe('geheim');
  expect(Number(asked[0]!.searchParams.get('t'))).toBeGreaterThan(0);
  answer = (response) => response.end('version: 99.1');
  expect((await check()).error).toBe('remote feed missing or malformed version field');
  answer = (response) => response.writeHead(404).end();
  expect((await check()).error).toBe('HTTP 404');
  answer = (response) => response.write('version');
  expect((await check()).error).toBe('timeout');
  const log = await readFile(join(folders.data, 'diagnostic.log'), 'utf8');
  expect(log.match(/\[updater\]/g)).toHaveLength(4);
  expect(log).not.toContain('geheim');
});

test('what is new is told once, then a button reminds of it', async () => {
  const behavior = { autoBriefingOnLaunch: false }; // the ritual would come first
  const settings = { version: 2, general: { uiLanguage: 'en' }, legal, behavior };
  const { page } = await launch({ settings });
  const dialog = page.getByRole('dialog', { name: "What's new" });
  await page.evaluate(`
    localStorage.setItem('orvane.onboarding.completed.v1', '1');
    localStorage.setItem('orvane.tour.seen.v1', '1');
    localStorage.setItem('orvane.changelog.lastSeenVersion.v1', '0.0.0');`);
  await page.reload();
  await dialog.waitFor();
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'hidden' });
  await page.reload();
  await page.getByRole('button', { name: /^What's new in version [\d.]+, unread$/ }).click();
  await dialog.waitFor();
  const key = 'orvane.changelog.unreadVersion.v1';
  expect(await page.evaluate(`localStorage.getItem('${key}')`)).toBeNull();
});

test('feedback takes a picture of the window, and the menus lead where they say', async () => {
  const received: Record<string, unknown>[] = [];
  const base = await serve(async (request, response) => {
    received.push(JSON.parse(Buffer.concat(await request.toArray()).toString()));
    response.end('{"ok":true}');
  });
  const { ask, page, folders } = await launch({ env: { ULMAR_PROXY_URL: base } });
  await page.locator('#app-menu').waitFor();
  await answerBoxes(folders, 'settings');
  await page.locator('#app-menu').click();
  await page.locator('#settings-panel.on').waitFor();
  await page.keyboard.press('Escape');
  expect((await shownBoxes(folders)).at(-1)).toMatchObject({
    kind: 'menu',
    buttons: ['kivo', 'quit'], // the other rows are in the submenu
  });

  await page.keyboard.press('Control+k');
  await page.keyboard.type('feedback');
  await page.keyboard.press('Enter');
  const form = page.locator('#feedback-modal');
  await form.locator('textarea').fill('Bonjour');
  await form.locator('[data-slot="send"]:enabled').click();
  await expect.poll(() => received.length).toBe(1);
  expect(received[0]).toMatchObject({ message: 'Bonjour', type: 'bug', language: 'fr' });
  expect(received[0]!.screenshot).toMatchObject({ mimeType: 'image/png' });
  const forged = { mimeType: 'image/png', base64: 'AAAA', width: 1, height: 1 } as const;
  const request = { message: 'x', type: 'bug', language: 'fr', theme: 'dark', screenshot: forged };
  expect(await ask((orvane, request) => orvane.feedback.send(request), request)).toEqual({
    ok: false,
    error: 'invalid_image',
  });

  const chosen = join(folders.root, 'note.txt');
  await writeFile(chosen, 'hello');
  await answerBoxes(folders, [chosen, join(folders.root, 'gone.pdf')]);
  const picked = await ask(async (orvane) => {
    const { files, skipped } = await orvane.app.pickDocuments({ extensions: ['.TXT'] });
    return [files.map(({ name, data }) => [name, new TextDecoder().decode(data)]), skipped];
  });
  expect(picked).toEqual([[['note.txt', 'hello']], [{ name: 'gone.pdf', reason: 'unreadable' }]]);
});
