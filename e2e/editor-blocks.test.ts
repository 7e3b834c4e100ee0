// Images and tables in notes, written in the running application.

import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type LaunchedOrvane, launchOrvane, openNote } from './launch.ts';

let app: LaunchedOrvane;

beforeAll(async () => {
  app = await launchOrvane({
    settings: {
      general: { uiLanguage: 'en' },
    },
    files: { 'F/N.md': '', 'T.md': 'Clocks\n\n' },
  });
  await app.page.waitForSelector('#note-reader', { state: 'attached' });
});
afterAll(() => app.close());

const disk = (path: string) => readFile(join(app.folders.vault, path), 'utf8');

async function edit(id: string): Promise<void> {
  await openNote(app.page, id);
  await app.page.click('#note-reader .zr-edit');
}

/** Runs in the page. */
async function pasteTwoImages(): Promise<void> {
  const canvas = document.createElement('canvas');
  const images = [];
  for (const side of [20, 30]) {
    canvas.width = canvas.height = side;
    const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve));
    images.push(new File([blob!], 'image.png', { type: 'image/png' }));
  }
  for (const image of images) {
    const clipboardData = new DataTransfer();
    clipboardData.items.add(image);
    const paste = { clipboardData, bubbles: true, cancelable: true };
    document
      .querySelector('#note-reader .cm-content')!
      .dispatchEvent(new ClipboardEvent('paste', paste));
  }
}

test('two images of one name, pasted at once, are both kept, linked and shown', async () => {
  await edit('F/N.md');
  await app.page.evaluate(pasteTwoImages);
  const assets = async () => {
    const names = await readdir(join(app.folders.vault, 'F/assets')).catch(() => []);
    return names.filter((name) => !name.startsWith('.')); // while it is written it has another name
  };
  await expect.poll(assets).toHaveLength(2);
  const names = await assets();
  const widths = names.map(async (name) => {
    const bytes = await readFile(join(app.folders.vault, 'F/assets', name));
    return bytes.readUInt32BE(16);
  });
  expect((await Promise.all(widths)).sort()).toEqual([20, 30]);
  for (const name of names) {
    expect(name).toMatch(/^\d{8}-\d{6}-image(-\d+)?\.png$/);
    await expect
      .poll(async () => (await disk('F/N.md')).split(`![image](assets/${name})`).length)
      .toBe(2);
  }
  await app.page.click('#note-reader .zr-edit');
  const image = app.page.locator('#note-reader .zr-content img').last();
  await expect.poll(() => image.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(30);
});

test('a table is typed cell by cell', async () => {
  await edit('T.md');
  const { keyboard } = app.page;
  await keyboard.press('Control+End');
  await keyboard.type('|||Clock');
  await keyboard.press('Tab');
  await keyboard.type('Drift');
  await keyboard.press('Tab');
  await keyboard.type('**Quartz**');
  await keyboard.press('Tab');
  await keyboard.type('0.5 s');
  await keyboard.press('Control+s');
  const table = '| Clock      | Drift |\n| ---------- | ----- |\n| **Quartz** | 0.5 s |\n';
  await expect.poll(() => disk('T.md')).toContain(table);
});
