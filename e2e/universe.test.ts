import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import {
  ACCEPTED_TERMS,
  type Folders,
  type LaunchOptions,
  launchOrvane,
  makeFolders,
  pageOf,
  until,
} from './launch.ts';

const legal = ACCEPTED_TERMS;

/** A start on the vault that the settings name, without an override. */
async function startOn(choose: (folders: Folders) => string, onboarded = true) {
  const folders = await makeFolders();
  const vaultPath = choose(folders);
  const options: LaunchOptions = { folders, onboarded, env: { ORVANE_VAULT: undefined } };
  const settings = { version: 2, data: { vaultPath }, legal };
  const app = await launchOrvane({ ...options, settings });
  onTestFinished(app.close);
  return { ...app, vaultPath };
}

test('a deleted universe is never created again', async () => {
  const { page, ask, vaultPath } = await startOn(({ root }) => join(root, 'gone'));
  expect(page.url()).toBe('https://app.orvane.invalid/onboarding.html?mode=pickUniverse');
  expect(await ask((orvane) => orvane.app.info())).toMatchObject({ vaultRoot: vaultPath });
  expect(existsSync(vaultPath)).toBe(false);
});

test.each([
  ['sensitive-vault-root', ({ home }: Folders) => join(home, '.ssh/v')],
  ['universes-root', ({ universes }: Folders) => `${universes}/`],
] as const)('a folder that can be no vault is refused: %s', async (reason, choose) => {
  const { ask, vaultPath } = await startOn(choose);
  expect(await ask((orvane) => orvane.universe.missingInfo())).toMatchObject({ reason });
  expect(existsSync(vaultPath)).toBe(false);
});

test('a universe that was only announced is created, with its folders', async () => {
  const { page, folders, vaultPath } = await startOn(({ root }) => join(root, 'new'), false);
  expect(page.url()).toBe('https://app.orvane.invalid/onboarding.html');
  const made = (await readdir(vaultPath)).filter((name) => !name.startsWith('.'));
  expect(made).toEqual(['00. Inbox', '01. Knowledge', '02. Projects', '03. Areas', '04. Journal']);
  expect(await readdir(join(vaultPath, '01. Knowledge'))).toEqual(['Bibliothèque', 'Sources']);
  const { universes } = JSON.parse(await readFile(join(folders.data, 'universes.json'), 'utf8'));
  expect(universes).toMatchObject([{ path: vaultPath }]);
  expect(universes[0].materializedAt).toBe(universes[0].lastOpenedAt);
});

test('another universe can be opened in place of a lost one', async () => {
  const app = await startOn(({ universes }) => join(universes, 'Lost'));
  const other = join(app.folders.universes, 'Other');
  await mkdir(join(other, '.obsidian'), { recursive: true });
  await app.page.reload();
  await app.page.getByRole('button', { name: 'Other' }).click();
  const { ask } = await app.successor();
  expect(await ask((orvane) => orvane.app.info())).toMatchObject({ vaultRoot: other });
  expect(await app.exited).toBe(0);
});

test('a vault that vanishes in use gives way to the picker, which opens it again once it is back', async () => {
  const app = await launchOrvane({ settings: { version: 2, legal }, files: { 'A.md': '' } });
  onTestFinished(app.close);
  await app.ask(({ vault }) => vault.keepDraft('A.md', { text: 'typed last', seen: '' }));
  await until(() => existsSync(join(app.folders.vault, '.orvane')));
  await rename(app.folders.vault, `${app.folders.vault}-away`);
  const picker = await pageOf(app.browser, 'mode=pickUniverse');
  await until(() => app.page.isClosed());
  await picker.getByText(app.folders.vault).waitFor();
  expect(existsSync(app.folders.vault)).toBe(false);

  await rename(`${app.folders.vault}-away`, app.folders.vault);
  await picker.locator('header [data-act="choose"]').press('Enter'); // a question would be cancelled
  const { page } = await app.successor();
  await page.waitForSelector('#note-reader', { state: 'attached' });
  const note = join(app.folders.vault, 'A.md');
  await until(async () => (await readFile(note, 'utf8')).includes('typed last'));
});

test('an empty folder that a disk left behind is no universe, nor on the next start', async () => {
  const { vaultPath: vault, ...app } = await startOn(({ vault }) => vault);
  await until(() => existsSync(join(vault, '.orvane')));
  await writeFile(join(vault, 'Note.md'), '# Note\n');
  await until(() => app.output().includes('1 changed: Note.md'));
  await rename(vault, `${vault}-away`);
  await mkdir(vault);
  await pageOf(app.browser, 'mode=pickUniverse');
  await app.end();
  const next = await launchOrvane({ folders: app.folders, env: { ORVANE_VAULT: undefined } });
  onTestFinished(next.close);
  expect(await next.ask((orvane) => orvane.universe.missingInfo())).toMatchObject({ path: vault });
  expect(await readdir(vault)).toEqual([]);
});

test('damaged settings lose neither the vault nor themselves', async () => {
  const first = await startOn(({ vault }) => vault);
  await first.end();
  const settings = join(first.folders.data, 'settings.json');
  await writeFile(settings, '{"data": {"vaultPa');
  const env = { ORVANE_VAULT: undefined };
  const app = await launchOrvane({ folders: first.folders, env });
  onTestFinished(app.close);
  expect(app.output()).toContain('settings.json est illisible');
  expect(await app.ask((orvane) => orvane.app.info())).toMatchObject({
    vaultRoot: first.vaultPath,
  });
  expect(await readFile(settings, 'utf8')).toBe('{"data": {"vaultPa');

  // As after a reset that was killed before it had saved anything.
  await app.end();
  await rm(settings);
  const next = await launchOrvane({ folders: first.folders, env, onboarded: false });
  onTestFinished(next.close);
  expect(await next.ask((orvane) => orvane.app.info())).toMatchObject({
    vaultRoot: first.vaultPath,
  });
});
