// Files that are no notes, in the window that shows them.

import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LaunchedOrvane, launchOrvane } from './launch.ts';

const PICTURE = '<svg xmlns="http://www.w3.org/2000/svg" width="7" height="5"/>';

/** Tries every way out, and writes what came of it into its own page. */
const HOSTILE = `<title>Site</title><link rel=stylesheet href=a.css><p>still</p><img src="a%20b.svg"><audio src="son.wav" preload="auto"></audio>
<script>
  const tries = {
    bridge: () => parent.orvane.vault, page: () => parent.document.title, own: () => window.orvane,
    storage: () => localStorage.length, top: () => (top.location = 'https://a.invalid'),
    fetch: () => fetch('https://a.invalid'), vault: () => fetch('orvane-vault://v/secret.txt'),
  };
  Promise.all(Object.entries(tries).map(async ([name, attempt]) => {
    try { return (await attempt()) === undefined ? '' : name; } catch { return ''; }
  })).then((open) => { document.querySelector('p').textContent = 'ran:' + open.join(''); });
</script>`;

/** A second of silence, 8 bits at 8000 Hz. */
function makeWav(size = 8000): Buffer {
  const head = Buffer.from(
    'UklGRgAAAABXQVZFZm10IBAAAAABAAEAQB8AAEAfAAABAAgAZGF0YQAAAAA=',
    'base64',
  );
  head.writeUInt32LE(36 + size, 4);
  head.writeUInt32LE(size, 40);
  return Buffer.concat([head, Buffer.alloc(size, 128)]);
}

let app: LaunchedOrvane;
beforeAll(async () => {
  app = await launchOrvane({
    settings: {
      general: { uiLanguage: 'en' },
    },
    files: {
      'Data.csv': 'a;b\n1;"x;y"\n2;z\n',
      'Site/index.html': HOSTILE,
      'Site/a.css': 'p { color: rgb(1, 2, 3) }',
      'Site/a b.svg': PICTURE,
      'Site/son.wav': makeWav(),
      'secret.txt': 'secret',
      'Data.bin': new Uint8Array(1536),
      'Code.ts': new Uint8Array([0x61, 0, 0x62]),
      'Deux.txt': Buffer.from('\ufeffdeux\nlignes\n', 'utf16le'),
    },
  });
  await app.page.waitForSelector('#file-preview', { state: 'attached' });
});
afterAll(() => app.close());

const preview = (selector = '') => app.page.locator(`#file-preview ${selector}`);

async function open(path: string): Promise<void> {
  const before = await preview('.fpv-sheet').getAttribute('data-fpv-painted');
  await app.page.evaluate(`__orvanePanels.open('file-preview', ${JSON.stringify(path)})`);
  await preview(`.fpv-sheet[data-fpv-painted]:not([data-fpv-painted="${before}"])`).waitFor();
}

test.each([
  ['Data.csv', 'CSV · 2 rows', '.fpv-table tbody tr >> nth=0', '1 1 x;y'],
  ['Deux.txt', 'TXT · 2 lines', '.fpv-code-body', 'deux lignes'],
  [
    'Data.bin',
    'BIN · 1.5 Ko',
    '.fpv-state-msg',
    '1.5 Ko — Orvane can’t show this type. Use Reveal or Open.',
  ],
  ['Code.ts', 'TS · 3 o', '.fpv-state-title', 'Code.ts'],
  ['gone.json', 'JSON', '.fpv-state-title', 'Unreadable file'],
])('%s shows as what it is', async (path, badge, selector, text) => {
  await open(path);
  expect(await preview('.fpv-badge').textContent()).toBe(badge);
  expect((await preview(selector).innerText()).replace(/\s+/g, ' ').trim()).toBe(text);
});

test('a page shows still; its scripts run when asked to, and reach nobody', async () => {
  await open('Site/index.html');
  const frame = app.page.frameLocator('#file-preview iframe');
  const text = frame.locator('p');
  await text.getByText('still').waitFor();
  expect(await text.evaluate((element) => getComputedStyle(element).color)).toBe('rgb(1, 2, 3)');
  await expect
    .poll(() => frame.locator('img').evaluate((img) => (img as HTMLImageElement).naturalWidth))
    .toBe(7);
  const sound = frame.locator('audio');
  await expect.poll(() => sound.evaluate((audio) => (audio as HTMLAudioElement).duration)).toBe(1);

  const run = preview('[data-slot="extra"]');
  await run.click();
  await frame.getByText('ran:').waitFor();
  expect(await text.textContent()).toBe('ran:');
  await expect
    .poll(() => frame.locator('img').evaluate((img) => (img as HTMLImageElement).naturalWidth))
    .toBe(7);
  expect(await run.getAttribute('aria-pressed')).toBe('true');
  expect(app.page.url()).toContain('https://app.orvane.invalid');
  await run.click();
  await text.getByText('still').waitFor();
});

test('each file is a tab, and Escape closes them all', async () => {
  await open('Data.csv');
  await app.page.keyboard.press('Escape');
  await preview('.fpv-modal').waitFor({ state: 'hidden' });
  await open('Data.csv');
  await open('Deux.txt');
  expect(await app.page.locator('.wm-tab-label').allInnerTexts()).toEqual(['Data.csv', 'Deux.txt']);
});
