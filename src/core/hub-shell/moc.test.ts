/*
 * Regenerates the map of one folder in a vault held in memory, and compares every note before and
 * after. The mocked builder writes a fixed text to whatever path it is handed, so the final
 * contents show which path the writer chose and whether the write went through. The vault is
 * reached through the global bridge, which each run sets and the hook afterwards clears.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createMocWriter } from './moc.ts';
import type { Opener } from './open.ts';
import type { Shell } from './shell.ts';

// The builder of maps, as far as it matters here: it writes to the path that it is given.
vi.mock('./factories.ts', () => ({
  async regenerateMoc(
    { mocPath }: { mocPath: string },
    { writeNote }: { writeNote(path: string, text: string): Promise<unknown> },
  ) {
    // A refused write comes back as null instead of a rejection, so the writer under test sees a
    // builder that made nothing.
    try {
      await writeNote(mocPath, 'new <!-- orvane-autogen:moc -->');
      return { mocPath, noteCount: 2 };
    } catch {
      return null;
    }
  },
}));

afterEach(() => {
  globalThis.orvane = undefined;
});

async function regenerate(notes: Record<string, string>): Promise<Record<string, string>> {
  const vault = new Map(Object.entries(notes));
  // Lists direct children only: 'K/Sub/one.md' is cut to 'K/Sub' and matches that folder, not 'K'.
  // A path without a slash belongs to the folder ''.
  const listNotes = async (folder: string) =>
    [...vault.keys()]
      .filter((path) => path.slice(0, Math.max(0, path.lastIndexOf('/'))) === folder)
      .map((path) => ({ path, name: path.split('/').pop(), isDir: false }));
  const write = async (path: string, text: string) => void vault.set(path, text);
  globalThis.orvane = {
    vault: {
      listNotes,
      readSafe: async (path: string) => vault.get(path) ?? null,
      writeNote: write,
      // Unlike writeNote, which replaces, this throws on a path that is taken.
      createNote: async (path: string, text: string) => {
        if (vault.has(path)) throw new Error('WRITE_TARGET_EXISTS');
        await write(path, text);
      },
    },
  } as never;
  const done = vi.fn();
  const shell = { seedTreeFromDisk: done } as unknown as Shell;
  const writer = createMocWriter(shell, { note: done } as unknown as Opener);
  expect(await writer.ofFolder('K/Sub')).toBe('ok');
  // Leaves time for work that goes on after ofFolder has resolved, before the vault is read.
  await new Promise((resolve) => setTimeout(resolve, 20));
  return Object.fromEntries(vault);
}

const fresh = 'new <!-- orvane-autogen:moc -->';
const generated = 'old <!-- orvane-autogen:moc -->';
const one = { 'K/Sub/one.md': 'x' };

test.each([
  [
    'a map that a person wrote beside the folder stays',
    { 'K/MOC — Idées.md': 'Mine' },
    { 'K/MOC — Idées.md': 'Mine', 'K/Sub/MOC — Sub.md': fresh },
  ],
  [
    'a map of ours is written anew',
    { 'K/Sub/MOC — Old.md': generated },
    { 'K/Sub/MOC — Old.md': fresh },
  ],
  [
    'a taken name is left alone',
    { 'K/Sub/MOC — Sub.md': 'Mine' },
    { 'K/Sub/MOC — Sub.md': 'Mine' },
  ],
])('%s', async (_case, before, after) => {
  // The note in the folder is added to both sides, and whole vaults are compared, so a stray extra
  // file fails the case too.
  expect(await regenerate({ ...one, ...before })).toEqual({ ...one, ...after });
});
