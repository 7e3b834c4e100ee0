import { mkdir, mkdtemp, readdir, realpath, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { utcDateIso } from '#base/common/local-date.ts';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { updateSettings } from '#base/main/settings/settings.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { settleRegistries } from '#vault/main/registry/index.ts';
import { initProposalJournal } from '#vault/main/registry/journal.ts';
import { registerPdfHandlers } from './pdf-channels.ts';

const { ask } = openTestPage();
const context = { actor: 'user', tool: 'editor', approvedPaths: ['.'] };
const bytes = new Uint8Array([1, 2, 3]);
let scratch: string;
let root: string;

beforeAll(async () => {
  scratch = await realpath(await mkdtemp(join(tmpdir(), 'orvane-pdf-')));
  root = join(scratch, 'vault');
  await mkdir(root);
  setUserDataFolder(join(scratch, 'data'));
  initProposalJournal(root);
  registerPdfHandlers(root);
});
afterAll(async () => {
  await settleRegistries();
  await rm(scratch, { recursive: true });
});

test('an uploaded PDF never replaces another, and is kept once', async () => {
  const save = (sent = bytes, name = 'Rapport: Q1/2.PDF') =>
    ask('vault:savePDF', name, sent, ' 01. Knowledge ', context);
  const stem = `01. Knowledge/Sources/PDF/${utcDateIso()}-Rapport_ Q1_2`;
  expect(await save()).toEqual({ path: `${stem}.pdf`, size: 3 });
  expect(await save(new Uint8Array([1, 2, 4]))).toEqual({ path: `${stem} (2).pdf`, size: 3 });
  expect(await save(bytes, 'Copie.pdf')).toEqual({ path: `${stem}.pdf`, size: 3 });
});

test.each([
  ['a folder below the top', bytes, 'A/B', 'expected a top-level vault folder name'],
  ['too large a file', new Uint8Array(51 << 20), 'A', '51 Mo (maximum 50 Mo)'],
])('%s is refused', async (_case, sent, folder, refusal) => {
  await expect(ask('vault:savePDF', 'a.pdf', sent, folder, context)).rejects.toThrow(refusal);
  expect(await readdir(root)).not.toContain('A');
});

test('who cannot see a PDF reads why in their own language', async () => {
  await updateSettings((now) => ({ ...now, general: { ...now.general, uiLanguage: 'es' } }));
  await writeFile(join(root, 'broken.pdf'), '%PDF-1.7');
  await expect(ask('vault:renderPdfPage', 'broken.pdf', 1)).rejects.toThrow(/^El PDF es ilegible/);
});
