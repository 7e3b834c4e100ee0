import {
  mkdir,
  mkdtemp,
  open,
  readdir,
  readFile,
  realpath,
  rm,
  utimes,
  writeFile,
} from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { closeCatalogues } from '../catalogue/catalogue.ts';
import { settleRegistries } from '../registry/index.ts';
import { initProposalJournal } from '../registry/journal.ts';
import { createIgnoreRule } from '../universe/ignore-filters.ts';
import { registerVaultFileHandlers } from './files.ts';

const { ask } = openTestPage();
const context = { actor: 'user', tool: 'editor', approvedPaths: ['.'] };
const bytes = new Uint8Array([1, 2, 3]);
let scratch: string;
let root: string;

beforeAll(async () => {
  scratch = await realpath(await mkdtemp(join(tmpdir(), 'orvane-files-')));
  root = join(scratch, 'vault');
  setUserDataFolder(join(scratch, 'data'));
  initProposalJournal(root);
  registerVaultFileHandlers(root, createIgnoreRule([]));
});
afterAll(async () => {
  await settleRegistries();
  await closeCatalogues();
  await rm(scratch, { recursive: true });
});
beforeEach(async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  await rm(root, { recursive: true, force: true });
  await mkdir(root);
});

async function write(path: string, content: string | Uint8Array = bytes): Promise<void> {
  await mkdir(dirname(join(root, path)), { recursive: true });
  await writeFile(join(root, path), content);
}

test.each([
  [' report.pdf ', 'report.pdf', null],
  ['a/b.txt', 'a_b.txt', null],
  ['. .env', 'env', null],
  ['taken.tar.gz', 'taken.tar (3).gz', 'taken.tar (3).gz'],
  ['README', 'README (2)', 'README (2)'],
])('a dropped file %j is filed as %j', async (name, leaf, renamedTo) => {
  for (const taken of ['taken.tar.gz', 'taken.tar (2).gz', 'README'])
    await write(`In/${taken}`, 'x');
  const filed = await ask('vault:importFile', { name, dest: 'In', bytes: bytes.buffer }, context);
  expect(filed).toEqual({ path: `In/${leaf}`, size: 3, renamedTo });
  expect([...(await readFile(join(root, 'In', leaf)))]).toEqual([1, 2, 3]);
  expect(await readFile(join(root, 'In/README'), 'utf8')).toBe('x');
});

test('a file dropped again is not filed twice', async () => {
  const drop = (name: string, text: string) =>
    ask('vault:importFile', { name, dest: 'In', bytes: Buffer.from(text) }, context);
  await write('In/a.png', 'one');
  expect(await drop('a.png', 'two')).toMatchObject({ path: 'In/a (2).png' });
  expect(await drop('a.png', 'two')).toMatchObject({ path: 'In/a (2).png' });
  await drop('a.md', '# A\n');
  expect(await drop('a.md', '# A\n')).toMatchObject({ path: 'In/a.md', renamedTo: null });
  expect(await readdir(join(root, 'In'))).toEqual(['a (2).png', 'a.md', 'a.png']);
});

test.each([
  ['vault:importFile', [{ name: ' .. ', bytes }], 'name required'],
  ['vault:importFile', [{ name: 'a', dest: '../x', bytes }], 'PATH_DENIED'],
  ['vault:importFile', [{ name: 'a', bytes: 'text' }], 'INVALID_INPUT'],
  ['vault:appendSourcesLog', ['line', '..'], 'expected a top-level vault folder name'],
  ['vault:writeBinary', ['', bytes], 'rel required'],
])('%s refuses what it cannot file: %3$s', async (channel, args, refusal) => {
  await expect(ask(channel, ...args, context)).rejects.toThrow(refusal);
  expect(await readdir(root)).toEqual([]);
});

test('bytes take no note’s place', async () => {
  await write('a.md', 'mine');
  await expect(ask('vault:writeBinary', 'a.md', bytes, context)).rejects.toThrow(
    'WRITE_TARGET_EXISTS',
  );
  expect(await readFile(join(root, 'a.md'), 'utf8')).toBe('mine');
});

test('each line of the ingest log stands alone', async () => {
  await write('K/Sources/log.md', 'no line feed');
  for (const line of ['one', 'two']) await ask('vault:appendSourcesLog', line, 'K', context);
  expect(await readFile(join(root, 'K/Sources/log.md'), 'utf8')).toMatch(
    /\nno line feed\none\ntwo\n$/,
  );
  await ask('vault:appendSourcesLog', 'first', 'New', context);
  expect(await readFile(join(root, 'New/Sources/log.md'), 'utf8')).toMatch(
    /\n# Sources — log d'ingestion\n\nfirst\n$/,
  );
});

test('images are listed, newest first', async () => {
  for (const path of ['a/old.png', 'b/new.SVG', '_wiki/x.png', '.trash/x.png', 'x.pdf']) {
    await write(path);
  }
  await utimes(join(root, 'a/old.png'), 1000, 1000);
  expect(await ask('vault:listAssets')).toEqual([
    { path: 'b/new.SVG', ext: '.svg', bytes: 3, mtime: expect.any(Number) },
    { path: 'a/old.png', ext: '.png', bytes: 3, mtime: 1_000_000 },
  ]);
});

test('a preview decides on the size before it reads', async () => {
  await write('a.bin');
  const scanner = await open(join(root, 'a.bin'), 0x10000000); // UV_FS_O_EXLOCK, which Windows alone knows
  setTimeout(() => void scanner.close(), 300);
  expect(await ask('vault:readBinary', 'a.bin', 0)).toMatchObject({ ok: true, size: 3 });
  expect(await ask('vault:readBinary', 'a.bin', 2)).toEqual({
    ok: false,
    reason: 'too-large',
    size: 3,
    limit: 2,
  });
  expect(await ask('vault:readBinary', 'none')).toMatchObject({ reason: 'missing', size: 0 });
  await expect(ask('vault:readBinary', '../data/x')).rejects.toThrow('PATH_DENIED');
  await expect(ask('vault:reveal', 'none')).rejects.toThrow('NOT_FOUND');
});
