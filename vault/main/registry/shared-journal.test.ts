import { cp, mkdir, readdir, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { confirmed, openTestVault } from './testing.ts';

const all = confirmed('.');

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

type BringBack = (journal: string, older: string) => Promise<unknown>;

const aKey = JSON.stringify({ v: 1, key: Buffer.alloc(32, 'k').toString('base64') });
const theirLines = `${'b'.repeat(16)}.jsonl`;

const put =
  (name: string, text: string): BringBack =>
  (journal) =>
    writeFile(join(journal, name), text);
const putOlder: BringBack = (journal, older) =>
  cp(older, journal, { recursive: true, force: true });

/** What this computer wrote last loses against an older copy, and is kept beside it. */
const loseLines: BringBack = async (journal, older) => {
  const own = (await readdir(journal)).find((name) => name.endsWith('.jsonl'))!;
  const copy = own.replace('.jsonl', '.sync-conflict-20261226-041944-ABCDEF7.jsonl');
  await rename(join(journal, own), join(journal, copy));
  await putOlder(journal, older);
};

test.each<['git' | 'a sync', string, BringBack]>([
  ['git', 'an older journal', putOlder],
  ['git', 'no journal', (journal) => rm(journal, { recursive: true })],
  ['git', 'no key', (journal) => rm(join(journal, 'key.json'))],
  ['git', 'the key of another computer', put('key.json', aKey)],
  ['git', 'a key in conflict', put('key.json', '<<<<<<< HEAD\n')],
  ['a sync', 'the key of another computer, and its lines later', put('key.json', aKey)],
  ['a sync', 'an older journal, and a copy in conflict', loseLines],
  [
    'a sync',
    'the key under another name only',
    (journal) => rename(join(journal, 'key.json'), join(journal, 'key (Copie en conflit).json')),
  ],
])(
  '%s brings back %s: saving goes on, and every change can still be undone',
  async (bringer, _case, bringBack) => {
    const vault = await openTestVault({ 'Notes/a.md': 'a' });
    if (bringer === 'git') await mkdir(join(vault.root, '.git'));
    const journal = join(vault.root, '.orvane/journal');
    const [older, newer] = [join(vault.userData, 'older'), join(vault.userData, 'newer')];

    const before = vault.start();
    await before.write('Notes/a.md', 'b', all);
    await cp(journal, older, { recursive: true });
    await before.write('Notes/a.md', 'c', all);
    await before.write('Notes/b.md', 'taken back', all);
    await before.undo('', all);
    await expect(
      before.write('Notes/a.md', 'x', all, { expectedHash: '0'.repeat(64) }),
    ).rejects.toThrow();
    const history = await before.history();
    await cp(journal, newer, { recursive: true });
    await bringBack(journal, older);

    const after = vault.start();
    expect(await after.status()).toEqual({ state: 'ok' });
    expect(await after.history()).toEqual(history);
    await after.write('Notes/c.md', 'saved', all);
    await after.undo('', all);
    await after.undo('', all);
    expect(await vault.read('Notes/a.md')).toMatch(/b$/);

    const told = await vault.events();
    expect(await vault.start().status()).toEqual({ state: 'ok' });
    expect(await vault.events()).toEqual(told);

    // The way back to the first branch, or the first key.
    if (bringer === 'a sync') await writeFile(join(journal, theirLines), '');
    await cp(newer, journal, { recursive: true, force: true });
    expect(await vault.start().status()).toEqual({ state: 'ok' });
    expect((await vault.start().history()).filter(({ action }) => action !== 'undo')).toHaveLength(
      1,
    );
  },
);
