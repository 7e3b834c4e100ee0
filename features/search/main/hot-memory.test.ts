import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { updateSettings } from '#base/main/settings/settings.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { settleRegistries } from '#vault/main/registry/index.ts';
import { hotHasEntries, hotSearch, registerHotMemoryHandlers } from './hot-memory.ts';

const CONTEXT = { actor: 'system', tool: 'test', approvedPaths: ['.orvane'], confirmed: true };
const TEA = Float32Array.of(1, 0);

const folder = await mkdtemp(join(tmpdir(), 'orvane-hot-'));
const vaultRoot = join(folder, 'vault');
await mkdir(vaultRoot);
setUserDataFolder(join(folder, 'data'));
const embed = vi.fn();
registerHotMemoryHandlers({ vaultRoot, embedTexts: embed });
const { ask } = openTestPage();

beforeEach(() => {
  for (const level of ['info', 'warn'] as const) vi.spyOn(console, level).mockReturnValue();
  embed.mockResolvedValue({ vectors: [TEA], model: 'm', dim: 2 });
});
afterEach(async () => {
  vi.useRealTimers();
  await ask('hot:purge', CONTEXT);
});

const remember = (text: string) => ask('hot:record', { text }, CONTEXT);
const found = async (model = 'm') =>
  (await hotSearch({ vector: TEA, count: 10, model })).map(({ text }) => text);
const files = async () =>
  (await readdir(join(vaultRoot, '.orvane'))).filter((name) => name.startsWith('hot.'));

test('what was said is found again for twelve hours', async () => {
  expect(await remember('## Tea')).toEqual({ ok: true, entries: 1 });
  expect(await remember('****')).toEqual({ ok: true, entries: 2 });
  expect(await remember(' ')).toEqual({ ok: false, reason: 'empty' });
  expect(await found()).toContain('Tea');
  expect(await found('another model')).toEqual([]);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 12 * 3_600_000 + 1000 });
  expect(await hotHasEntries('m', 2)).toBe(false);
});

test('what is still being read when people forget does not come back', async () => {
  const reading = Promise.withResolvers<object>();
  embed.mockReturnValue(reading.promise);
  const late = remember('secret');
  await vi.waitFor(() => expect(embed).toHaveBeenCalled());
  await updateSettings((settings) => ({
    ...settings,
    privacy: { ...settings.privacy, hotMemoryEnabled: false },
  }));
  reading.resolve({ vectors: [TEA], model: 'm', dim: 2 });
  expect(await late).toEqual({ ok: false, reason: 'disabled' });
  expect(await files()).toEqual([]);
  await updateSettings((settings) => ({
    ...settings,
    privacy: { ...settings.privacy, hotMemoryEnabled: true },
  }));
  expect(await found()).toEqual([]);
});

test('two files that a crash has parted count as forgotten', async () => {
  await remember('Tea');
  const vectors = join(vaultRoot, '.orvane/hot.bin');
  expect((await readFile(vectors)).length).toBe(8);
  await writeFile(vectors, Buffer.from(Float32Array.of(0, 1).buffer));
  await found('another model'); // what was in memory makes room
  expect(await found()).toEqual([]);
  await settleRegistries();
  await rm(folder, { recursive: true, force: true, maxRetries: 3 });
});
