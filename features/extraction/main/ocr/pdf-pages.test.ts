import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { makePdf } from '../pdf/testing-pdf.ts';
import { createPdfPages } from './pdf-pages.ts';

test('a document that was scanned again is not read from memory', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-ocr-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const path = join(folder, 'scan.pdf');
  const pages = createPdfPages();
  await writeFile(path, makePdf({ pages: [{}] }));
  expect((await pages.draw(path, 1, 1)).pages).toBe(1);
  await writeFile(path, makePdf({ pages: [{}, {}] }));
  expect((await pages.draw(path, 1, 1)).pages).toBe(2);
});
