/*
 * Runs the index of meanings against a real vault in a temporary folder, with small test models in
 * place of the real ones. Each test changes notes on disk, calls update or rebuild, then looks at
 * the counts, the manifest or the search results. The vault and its index file outlive each test,
 * while the list of notes starts afresh. Two tests put in an embedding service that always fails,
 * to show what is kept without the model.
 */
import { mkdir, mkdtemp, readFile, rename, rm, stat, utimes, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { writeTestModels } from '../../../../tools/make-test-models.ts';
import type { EmbedService } from '../embed/service.ts';
import { neighboursOf, searchByMeaning } from './query.ts';
import { lastSemanticError, setEmbedService } from './runtime.ts';
import { createSemanticIndex } from './semantic-index.ts';

const folder = await mkdtemp(join(tmpdir(), 'orvane-semantic-'));
const vaultRoot = join(folder, 'vault');
await mkdir(vaultRoot);
setUserDataFolder(join(folder, 'data'));
vi.stubEnv('ULMAR_SEMANTIC_MODEL_DIR', join(folder, 'models'));
await writeTestModels(join(folder, 'models'));
afterAll(() => rm(folder, { recursive: true, force: true, maxRetries: 3 }));

const files = new Set<string>();
/**
 * A new index object knows only what is on disk, so a second call stands for a restart.
 */
const open = () =>
  createSemanticIndex({
    vaultRoot,
    listNotes: async () =>
      Promise.all(
        [...files].map(async (path) => {
          const { mtimeMs } = await stat(join(vaultRoot, path));
          return [path, Math.round(mtimeMs)] as const;
        }),
      ),
  });

async function write(path: string, text: string): Promise<void> {
  await writeFile(join(vaultRoot, path), text);
  // A note on disk that is not in this set is not listed.
  files.add(path);
}

beforeEach(async () => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  setEmbedService(undefined); // the model runs in this very process
  files.clear();
  await write('Auto.md', 'Une voiture.');
  await write('Car.md', 'An automobile.');
  await write('Mer.md', 'Un ocean.');
});

test('changes are taken over one by one, and survive a restart', async () => {
  const notes = open();
  expect(await notes.update()).toMatchObject({ ok: true, indexed: 3 });
  expect(await notes.update()).toMatchObject({ indexed: 0, deleted: 0 });
  // The set still names Mer.md, whose stat now fails, so a full listing would reject here.
  await rm(join(vaultRoot, 'Mer.md'));
  await write('Bus.md', 'Un vehicule.');
  // Bus.md counts once although sent twice. The path out of the vault, the image, the hidden
  // folder and the number are passed over, which leaves one indexed and one deleted.
  const sent = ['Mer.md', 'Bus.md', 'Bus.md', '../x.md', 'a.png', '.orvane/y.md', 7];
  expect(await notes.update(sent)).toMatchObject({ indexed: 1, deleted: 1 });

  const again = open();
  const manifest = (await again.current())!.manifest;
  // Still 3 rows, not 4: Bus.md came without making the matrix longer, since Mer.md had left its
  // row.
  expect([manifest.rows, Object.keys(manifest.entries)]).toEqual([
    3,
    ['Auto.md', 'Car.md', 'Bus.md'],
  ]);
  const near = await neighboursOf(again, 'Auto.md', 5);
  expect(near.map(({ path }) => path).sort()).toEqual(['Bus.md', 'Car.md']);
  expect(near[0]!.score).toBeGreaterThan(0.5);
});

test('a folder that moves keeps what the model read of its notes', async () => {
  await mkdir(join(vaultRoot, 'Old'));
  await write('Old/Bus.md', 'Un vehicule.');
  const notes = open();
  await notes.update();
  await rename(join(vaultRoot, 'Old'), join(vaultRoot, 'New'));
  files.delete('Old/Bus.md');
  files.add('New/Bus.md');
  // Any attempt to embed fails, so the update can succeed only with the vector already stored
  // under the old path. The new path still counts as indexed and the old one as deleted.
  const embed = async () => Promise.reject(new Error('read again'));
  const unread = { load: async () => ({ nativePaths: [], threadCap: '' }), embed, dispose() {} };
  setEmbedService({ ...unread, isAlive: true } as unknown as EmbedService);
  expect(await notes.update()).toMatchObject({ ok: true, indexed: 1, deleted: 1 });
  const near = await neighboursOf(notes, 'New/Bus.md', 1);
  expect(near[0]!.score).toBeGreaterThan(0.5);
});

test('conversations leave their room to notes', async () => {
  await mkdir(join(vaultRoot, 'Chats'), { recursive: true });
  // Four conversations match the question better than any note. With a count of 1, leaving them
  // out after the ranking would return nothing; their rows have to be skipped before it.
  for (let i = 0; i < 4; i++) await write(`Chats/${i}.md`, 'Auto');
  const notes = open();
  await notes.update();
  const [best] = await searchByMeaning(notes, 'Auto', { count: 1 });
  expect(best?.path).toBe('Auto.md');
  expect(await neighboursOf(notes, 'Mer.md', 2)).toHaveLength(2);
  // Nine are asked for and seven are indexed, but only the three notes may come back.
  expect(await searchByMeaning(notes, 'Auto', { count: 9 })).toHaveLength(3);
});

test('vectors that are not those of the list are made again', async () => {
  await open().rebuild(false);
  const file = join(vaultRoot, '.orvane/semantic-index.bin');
  const vectors = await readFile(file);
  // The length is unchanged, so only a check of the content can notice the damage.
  await writeFile(file, vectors.reverse()); // as long as before
  const notes = open();
  expect(await notes.current()).toBeUndefined();
  expect(lastSemanticError()).toContain('index corrompu');
  expect(await notes.update()).toMatchObject({ ok: true, total: 3 });
  expect(lastSemanticError()).toBeNull();
});

test('a rebuild that fails half-way leaves the index as it was', async () => {
  const notes = open();
  await notes.rebuild(false);
  const before = await notes.current();
  // As isAlive stays true, a failed embed does not drop the loaded extractor, and the update below
  // meets the same failing service.
  const failing = { load: async () => ({ nativePaths: [], threadCap: '' }), isAlive: true };
  const embed = async () => Promise.reject(new Error(`no memory in ${folder}/x`));
  setEmbedService({ ...failing, embed, dispose() {} } as unknown as EmbedService);
  expect(await notes.rebuild(true)).toMatchObject({ ok: false, reason: 'error' });
  // A time far from the recorded one makes Auto.md count as changed; otherwise the update would
  // have nothing to embed and could not fail.
  await utimes(join(vaultRoot, 'Auto.md'), 1, 1);
  expect(await notes.update()).toMatchObject({ ok: false, reason: 'error' });
  // The very same object, so neither failure replaced the index in memory.
  expect(await notes.current()).toBe(before);
  // The folder in the message is cut to an ellipsis, so the status shows no path of the machine.
  expect(lastSemanticError()).toBe('delta échoué : no memory in …');
});
