import { mkdir, mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { beforeEach, expect, onTestFinished, test } from 'vitest';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { DEFAULT_VAULT_FOLDERS, scaffoldVaultStructure } from './standalone.ts';

let folder: string;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'orvane-standalone-'));
  setUserDataFolder(join(folder, 'data'));
  onTestFinished(() => rm(folder, { recursive: true }));
});

test('a new vault begins with its folders, once', async () => {
  const vault = join(folder, 'vault');
  const made = await scaffoldVaultStructure(vault);
  expect(made).toEqual({ root: vault, scaffolded: true, folders: [...DEFAULT_VAULT_FOLDERS] });
  expect(await readdir(join(vault, '01. Knowledge'))).toEqual(['Bibliothèque', 'Sources']);
  expect(await scaffoldVaultStructure(vault)).toMatchObject({ scaffolded: false });
});

test('a vault that holds a note keeps its own order', async () => {
  await mkdir(join(folder, 'vault/.obsidian'), { recursive: true });
  await writeFile(join(folder, 'vault/a.md'), 'x');
  await scaffoldVaultStructure(join(folder, 'vault'));
  expect((await readdir(join(folder, 'vault'))).filter((name) => !name.startsWith('.'))).toEqual([
    'a.md',
  ]);
});
