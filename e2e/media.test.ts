import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { makePdf } from '#features/extraction/main/pdf/testing-pdf.ts';
import { launchOrvane, openNote } from './launch.ts';

const PIXEL = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
);

/** A minute of silence, 8 bits at 8000 Hz. */
function makeWav(seconds = 60, rate = 8000): Buffer {
  const head = Buffer.alloc(44);
  const size = seconds * rate;
  head.write('RIFF');
  head.writeUInt32LE(36 + size, 4);
  head.write('WAVEfmt ', 8);
  head.writeUInt32LE(16, 16);
  head.writeUInt16LE(1, 20);
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(rate, 24);
  head.writeUInt32LE(rate, 28);
  head.writeUInt16LE(1, 32);
  head.writeUInt16LE(8, 34);
  head.write('data', 36);
  head.writeUInt32LE(size, 40);
  return Buffer.concat([head, Buffer.alloc(size, 128)]);
}

test('images and sound of the vault play in the page, from any point', async () => {
  const app = await launchOrvane({ files: { 'Été (1)/é a.png': PIXEL, 'son.wav': makeWav() } });
  onTestFinished(app.close);
  const url = await app.ask((orvane) => orvane.app.fileURL('Été (1)/é a.png'));
  expect(url).toBe('orvane-vault://v/%C3%89t%C3%A9%20(1)/%C3%A9%20a.png');
  expect(await app.ask((orvane) => orvane.app.fileURL('none.png'))).toBeNull();

  const width = await app.page.evaluate(async (src) => {
    const image = new Image();
    image.src = src;
    await image.decode();
    return image.naturalWidth;
  }, url!);
  expect(width).toBe(1);

  const time = await app.page.evaluate(async () => {
    const audio = new Audio('orvane-vault://v/son.wav');
    await new Promise((resolve, reject) => {
      audio.onloadedmetadata = resolve;
      audio.onerror = () => reject(new Error(audio.error?.message));
    });
    const sought = new Promise((resolve) => (audio.onseeked = resolve));
    audio.currentTime = 50;
    await sought;
    return audio.currentTime;
  });
  expect(time).toBe(50);
});

test('a page can read and show PDFs of the vault', async () => {
  const pdf = makePdf({ pages: [{ text: 'One' }, { text: 'Two', image: 320 }] });
  const app = await launchOrvane({ files: { 'A b.pdf': pdf, 'bad.pdf': 'no' } });
  onTestFinished(app.close);
  expect(await app.ask((orvane) => orvane.vault.parsePDF('A b.pdf'))).toMatchObject({
    pageTexts: ['One', 'Two'],
    title: 'A b.pdf',
  });
  const shown = await app.ask(async (orvane) => {
    const page = await orvane.vault.renderPdfPage('A b.pdf', 2, 1);
    const image = await createImageBitmap(new Blob([new Uint8Array(page!.data)]));
    const { images } = await orvane.vault.extractPDFImages('A b.pdf');
    return [image.width, page!.total, images.length];
  });
  expect(shown).toEqual([200, 2, 1]);
  const failure = await app.ask((orvane) => orvane.vault.parsePDF('bad.pdf').catch(String));
  expect(failure).toContain('PDF illisible, endommagé ou trop complexe');
});

test('a picture that changes on the disk is shown as it is now, in the open note and when it is opened again', async () => {
  const wide = (width: number) =>
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="9"><path d="M0 0h9v9z"/></svg>`;
  const files = { 'A.md': '![[plan.svg]]', 'In/B.md': 'See ![[plan.svg]]', 'plan.svg': wide(40) };
  const { page, folders, close } = await launchOrvane({ files });
  onTestFinished(close);
  const width = () =>
    page
      .locator('#note-reader.on img[src*="plan.svg"]')
      .last()
      .evaluate((image) => (image as HTMLImageElement).naturalWidth);
  await openNote(page, 'A.md');
  await expect.poll(width).toBe(40);
  await writeFile(join(folders.vault, 'plan.svg'), wide(70));
  await expect.poll(width).toBe(70);
  await openNote(page, 'In/B.md'); // finds it by its name
  await expect.poll(width).toBe(70);
  await writeFile(join(folders.vault, 'plan.svg'), wide(90));
  await expect.poll(width).toBe(90);
});
