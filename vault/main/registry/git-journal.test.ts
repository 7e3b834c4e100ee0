import { cp, mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { confirmed, openTestVault } from './testing.ts';

const all = confirmed('.');

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

const aKey = (letter: string) =>
  JSON.stringify({ v: 1, key: Buffer.alloc(32, letter).toString('base64') });

test.each<[string, (journal: string, older: string) => Promise<unknown>]>([
  ['an older journal', (journal, older) => cp(older, journal, { recursive: true, force: true })],
  ['no journal', (journal) => rm(journal, { recursive: true })],
  ['no key', (journal) => rm(join(journal, 'key.json'))],
  ['the key of another computer', (journal) => writeFile(join(journal, 'key.json'), aKey('k'))],
  ['a key in conflict', (journal) => writeFile(join(journal, 'key.json'), '<<<<<<< HEAD\n')],
])(
  'git brings back %s: saving goes on, and every change can still be undone',
  async (_case, checkOut) => {
    const vault = await openTestVault({ 'Notes/a.md': 'a' });
    await mkdir(join(vault.root, '.git'));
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
    await checkOut(journal, older);

    const after = vault.start();
    expect(await after.status()).toEqual({ state: 'ok' });
    expect(await after.history()).toEqual(history);
    await after.write('Notes/c.md', 'saved', all);
    await after.undo('', all);
    await after.undo('', all);
    expect(await vault.read('Notes/a.md')).toMatch(/b$/);

    // The way back to the first branch.
    await cp(newer, journal, { recursive: true, force: true });
    expect(await vault.start().status()).toEqual({ state: 'ok' });
    expect((await vault.start().history()).filter(({ action }) => action !== 'undo')).toHaveLength(
      1,
    );
  },
);
