import { copyFile, mkdir, mkdtemp, realpath, rm, truncate, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { createOcrService } from './ocr/service.ts';
import { registerOcrHandlers } from './ocr-channels.ts';
import { runPdfTask } from './pdf/task.ts';
import { makePdf } from './pdf/testing-pdf.ts';

const FRENCH = '@tesseract.js-data/fra/4.0.0_best_int/fra.traineddata.gz';

const { ask } = openTestPage();
const service = createOcrService();
let scratch: string;

beforeAll(async () => {
  scratch = await realpath(await mkdtemp(join(tmpdir(), 'orvane-ocr-')));
  const languages = join(scratch, 'data/ocr/tessdata');
  await mkdir(languages, { recursive: true });
  await copyFile(fileURLToPath(import.meta.resolve(FRENCH)), join(languages, 'fra.traineddata.gz'));
  setUserDataFolder(join(scratch, 'data'));
  registerOcrHandlers(scratch, service);
});
afterAll(async () => {
  service.cancel();
  await rm(scratch, { recursive: true });
});

const read = (source: object) => ask('ocr:recognize', { source, langs: ['fra'] });

test('pages and pictures are read on this machine', async () => {
  const pages = [{}, { text: 'Une page de papier' }, { text: 'La lettre du notaire' }];
  const path = join(scratch, 'Scan.pdf');
  await writeFile(path, makePdf({ pages }));
  const picture = await runPdfTask({ path, kind: 'page', page: 3, scale: 3 });
  await writeFile(join(scratch, 'Photo.PNG'), picture!.data);

  const scan = { kind: 'pdf', rel: 'Scan.pdf' };
  expect(await read({ ...scan, page: 2 })).toMatchObject({
    text: 'Une page de papier',
    pages: 3,
    width: 500,
    height: 500,
  });
  expect(await read({ ...scan, page: 1 })).toMatchObject({ text: '' });
  expect(await read({ kind: 'image', rel: 'Photo.PNG' })).toMatchObject({
    text: 'La lettre du notaire',
    pages: 1,
    width: 0,
  });
  await expect(read({ ...scan, page: 4 })).rejects.toThrow(/ 4 .*\(3 pages\)/);
}, 60_000);

test('what may not be read is refused before anything starts', async () => {
  await writeFile(join(scratch, 'G.png'), '');
  await truncate(join(scratch, 'G.png'), 45 << 20);
  await expect(read({ kind: 'image', rel: 'G.png' })).rejects.toThrow(/40 M[Bo]/);
  await expect(read({ kind: 'image', rel: '../x.png' })).rejects.toThrow('PATH_DENIED');
});
