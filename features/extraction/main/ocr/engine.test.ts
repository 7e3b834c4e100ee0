import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import { makePdf } from '../pdf/testing-pdf.ts';
import { createOcrEngine } from './engine.ts';

const FRENCH = '@tesseract.js-data/fra/4.0.0_best_int/fra.traineddata.gz';

test('a page that was scanned upside down is read all the same', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'orvane-ocr-'));
  onTestFinished(() => rm(folder, { recursive: true }));
  const path = join(folder, 'letter.pdf');
  const text = 'La lettre du notaire';
  await writeFile(path, makePdf({ pages: [{ text, isUpsideDown: true }] }));
  const { text: found } = await createOcrEngine().run({
    source: { kind: 'pdf', page: 1 },
    scale: 3,
    path,
    langs: ['fra'],
    langPath: dirname(fileURLToPath(import.meta.resolve(FRENCH))),
  });
  expect(found).toBe(text);
});
