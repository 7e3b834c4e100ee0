/*
 * Runs the universe and vault channels against real folders below a temporary home. Requests go
 * through ask as from a page, and only the folder picker is replaced. The tests share that home
 * and run in order: the universe made in the second one is expected in the lists of the third.
 */
import {
  mkdir,
  mkdtemp,
  readdir,
  readFile,
  realpath,
  rename,
  rm,
  writeFile,
} from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';

const { ask } = openTestPage();
/**
 * Picks nothing unless a test queues an answer, which stands for a cancelled dialog.
 */
const pickPaths = vi.fn(async (): Promise<string[]> => []);
let home: string;
let universes: string;
let settle: () => Promise<void>;

beforeAll(async () => {
  // The system's temporary folder may be a symbolic link, as on macOS. Expected paths are compared
  // as text, so they start from the resolved one.
  home = await realpath(await mkdtemp(join(tmpdir(), 'orvane-universes-')));
  universes = join(home, 'Documents/ORVANE');
  // The environment and the data folder are set before channels.ts is imported, so nothing it
  // reads on loading can point to the user's real folders.
  vi.stubEnv('ORVANE_UNIVERSES_DIR', universes);
  (await import('#base/main/user-data.ts')).setUserDataFolder(join(home, 'data'));
  await mkdir(join(home, 'data'));
  const { registerSecondaryVaultHandlers, registerUniverseHandlers } = await import(
    './channels.ts'
  );
  registerUniverseHandlers();
  registerSecondaryVaultHandlers(join(home, 'open'), { pickPaths });
  settle = (await import('#vault/main/registry/index.ts')).settleRegistries;
});
afterAll(async () => {
  // Comes before the removal, so that registry work still under way does not meet a deleted
  // folder.
  await settle();
  await rm(home, { recursive: true });
});
// The void matters: Vitest would treat a returned function, which a spy is, as a cleanup to call
// after the test.
beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());

test('a name is judged, and nothing is made', async () => {
  const judge = (request: object) => ask('vault:universeCandidate', request);
  const path = join(universes, 'abcd');
  // Spaces at the ends and characters unfit for a folder name are dropped, so this becomes "abcd".
  expect(await judge({ name: ' a/b:c*d ' })).toEqual({
    parent: universes,
    ok: true,
    path,
    name: 'abcd',
  });
  const refused = { ok: false, path: '', name: '', code: 'invalid-name' };
  for (const request of [{ name: '..' }, { name: '???' }, { path: 'a/b' }, {}]) {
    expect(await judge(request)).toMatchObject(refused);
  }
  // Neither the folder of the universes nor a folder that contains it may become a universe.
  for (const place of [universes, home]) {
    expect(await judge({ path: place })).toMatchObject({ ok: false, code: 'universes-root' });
  }
  expect(await judge({ path: join(home, 'data') })).toMatchObject({ code: 'exists' });
  // The folder of the universes does not even exist yet, which shows that judging left the disk
  // alone.
  await expect(readdir(universes)).rejects.toThrow('ENOENT');
});

test('a universe is made once, with the folders that it can have', async () => {
  const root = join(universes, 'abcd');
  // Approval names the cleaned folder "Inbox", whereas the request spells it with a space at the
  // end.
  const context = { actor: 'user', tool: 'vault-switcher', approvedPaths: [root, 'Inbox'] };
  const request = { name: 'a/b:c*d', folders: ['Inbox ', '../x', '/x', 'C:x', ''] };
  const create = (...more: object[]) => ask('vault:createUniverse', request, ...more);
  await expect(create()).rejects.toThrow('WRITE_CONTEXT_REQUIRED');
  // Refused folders are reported one by one and do not prevent the universe itself.
  expect(await create(context)).toEqual({
    ok: true,
    root,
    name: 'abcd',
    createdFolders: ['Inbox'],
    failed: [
      { folder: '../x', reason: 'traversal segment denied' },
      { folder: '/x', reason: 'absolute path not allowed' },
      { folder: 'C:x', reason: 'absolute path not allowed' },
      { folder: '', reason: 'empty or > 200 chars' },
    ],
  });
  expect(await create(context)).toMatchObject({ ok: false, code: 'exists', createdFolders: [] });
});

test('universes put there by hand are known, also while their disk is away', async () => {
  const list = async () => {
    const vaults = (await ask('app:listSecondaryVaults')) as { name: string }[];
    return vaults.map(({ name }) => name).sort();
  };
  const stored = () => readFile(join(home, 'data/secondary-vaults.json'), 'utf8');
  await mkdir(join(universes, 'Mine/01 Notes'), { recursive: true });
  await writeFile(join(universes, 'Mine/01 Notes/a.md'), '');
  // "abcd" comes from the test before. The plain sort puts capitals ahead of small letters.
  expect(await list()).toEqual(['Mine', 'abcd']);
  const before = await stored();
  await rename(join(universes, 'Mine'), join(home, 'away'));
  expect(await list()).toEqual(['abcd']);
  await rename(join(home, 'away'), join(universes, 'Mine'));
  expect(await list()).toEqual(['Mine', 'abcd']);
  // The stored list is the same text as before the move, so an absent folder is hidden from the
  // list but not forgotten.
  expect(await stored()).toBe(before);
});

test('a folder is connected once, and only if it is another vault', async () => {
  const add = (path: string) => {
    // Queued for the next call only; after that the picker gives an empty list again.
    pickPaths.mockResolvedValueOnce([path]);
    return ask('app:addSecondaryVault', { lang: 'fr' });
  };
  const path = join(home, 'work');
  expect(await ask('app:addSecondaryVault')).toBeNull();
  expect(await add(universes)).toEqual({ error: 'universes-root' });
  expect(await add(join(home, '.ssh'))).toEqual({ error: 'sensitive-vault-root' });
  // This folder was registered as the primary vault in beforeAll.
  expect(await add(join(home, 'open'))).toEqual({ error: "C'est déjà le vault primaire" });
  expect(await add(path)).toMatchObject({ vault: { name: 'work', absPath: path } });
  expect(await add(path)).toMatchObject({ error: 'Ce vault est déjà connecté' });
  const { vaults } = (await ask('app:removeSecondaryVault', path)) as { vaults: object[] };
  expect(vaults).not.toContainEqual(expect.objectContaining({ absPath: path }));
});
