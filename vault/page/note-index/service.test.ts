import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  buildNoteIndexManifest,
  carryOverSummaries,
  GENERATED_INDEX_MARKER,
} from '../../common/note-index/model.ts';
import { createVaultIndexService, type VaultIndexDependencies } from './service.ts';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

/** A service over files in memory; it writes where the application writes. */
function openVault(files: Record<string, string>, more: Partial<VaultIndexDependencies> = {}) {
  const writes: string[] = [];
  const write = (path: string) => async (content: string | Blob) => {
    writes.push(path);
    files[path] = typeof content === 'string' ? content : await content.text();
  };
  const service = createVaultIndexService({
    async scanIndex() {
      const notes = Object.entries(files).map(([path, content]) => ({ path, content, mtime: 1 }));
      const kept = JSON.parse(files['.orvane/index.json'] ?? 'null');
      const { entries } = carryOverSummaries(buildNoteIndexManifest(notes), kept);
      return { notes: Object.values(entries) };
    },
    readNote: async (path) => files[path] ?? null,
    writeSidecar: write('.orvane/index.json'),
    readIndexNote: async () => files['_INDEX.md'] ?? null,
    writeIndexNote: write('_INDEX.md'),
    ...more,
  });
  return { files, service, writes };
}

test('a change reaches the index at once and its copies after a pause', async () => {
  const { files, service, writes } = openVault({ 'a.md': 'one', 'b.md': 'two' });
  await service.init();
  await vi.advanceTimersByTimeAsync(30_000);
  await expect.poll(() => writes).toEqual(['.orvane/index.json', '_INDEX.md']);
  expect(files['_INDEX.md']).toContain('[[b]]');

  files['c.md'] = '# Three';
  await service.handleChange(['c.md', 'a.md', 'x.png']);
  expect(service.getEntry('c.md')?.title).toBe('Three');
  await service.handleChange(['c.md']); // the same text again
  await vi.advanceTimersByTimeAsync(800);
  await expect.poll(() => writes.slice(2)).toEqual(['.orvane/index.json']);
  await expect
    .poll(() => JSON.parse(files['.orvane/index.json']!).entries['c.md']?.title)
    .toBe('Three');
});

test('while one writes in a large vault, the copy of its index follows once a minute', async () => {
  const notes = Object.fromEntries(Array.from({ length: 1001 }, (_, i) => [`${i}.md`, 'x']));
  const { files, service, writes } = openVault(notes);
  await service.init();
  await expect.poll(() => writes).toHaveLength(1);
  for (let second = 0; second < 59; second++) {
    files['0.md'] += ' more';
    await service.handleChange(['0.md']);
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(writes).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1000);
  await expect.poll(() => writes).toEqual(Array(2).fill('.orvane/index.json'));
});

test('while one writes, the copy of the index follows every five minutes, and once one rests', async () => {
  const { files, service, writes } = openVault({ 'a.md': 'x' });
  const copies = () => writes.filter((path) => path === '.orvane/index.json').length;
  const writeFor = async (seconds: number) => {
    for (let second = 0; second < seconds; second += 5) {
      files['a.md'] += ' more';
      await service.handleChange(['a.md']);
      await vi.advanceTimersByTimeAsync(5000);
    }
  };
  await service.init();
  await writeFor(300);
  await expect.poll(copies).toBe(2); // that of the start, and the first
  await writeFor(5);
  await expect.poll(copies).toBe(3);
  await writeFor(60);
  expect(copies()).toBe(3);
  await vi.advanceTimersByTimeAsync(55_000);
  await expect.poll(copies).toBe(4);

  await writeFor(5);
  service.writeLastSidecar();
  expect(copies()).toBe(5);
  const { entries } = JSON.parse(files['.orvane/index.json']!);
  expect(entries['a.md'].hash).toBe(service.getEntry('a.md')!.hash);
});

test('a start after which nothing changed leaves the table of contents as it is', async () => {
  const first = openVault({ 'a.md': 'one', 'A/b.md': 'two' });
  await first.service.init();
  await first.service.flushIndexNote();
  // The registry says in a header who wrote it.
  const contents = `---\norigin: ai\nrole: system\n---\n${first.files['_INDEX.md']}`;
  const { service, writes } = openVault({ 'A/b.md': 'two', 'a.md': 'one', '_INDEX.md': contents });
  await service.init();
  await service.flushIndexNote();
  expect(writes).not.toContain('_INDEX.md');
});

test('a change during the build is not lost to older texts', async () => {
  const { files, service } = openVault({ 'a.md': '# Old' });
  await service.init();
  const rebuilding = service.rebuild(); // has read the old text
  files['a.md'] = '# New';
  await service.handleChange(['a.md']);
  await rebuilding;
  expect(service.getEntry('a.md')?.title).toBe('New');
});

test('a large folder that moves is read with one look, and keeps its summaries', async () => {
  const names = Array.from({ length: 201 }, (_, i) => `${i}.md`);
  const summarize = async () => ({ ok: true, text: 'Short' });
  const notes = Object.fromEntries(names.map((name) => [`A/${name}`, `text of ${name}`]));
  const readNote = vi.fn(async (path: string) => notes[path] ?? null);
  const { files, service } = openVault(notes, { readNote, summarize });
  await service.init();
  await service.runEnrichment();
  for (const name of names) {
    files[`B/${name}`] = files[`A/${name}`]!;
    delete files[`A/${name}`];
  }
  readNote.mockClear();
  await service.handleChange(names.flatMap((name) => [`A/${name}`, `B/${name}`]));
  expect(readNote).not.toHaveBeenCalled();
  expect(service.getEntry('A/0.md')).toBeUndefined();
  expect(service.getEntry('B/0.md')).toMatchObject({ summary: 'Short' });
});

test("someone's own index note is never replaced", async () => {
  const { files, service } = openVault({ '_INDEX.md': 'Mine\n', 'a.md': '' });
  await service.init();
  await service.flush();
  expect(files['_INDEX.md']).toBe('Mine\n');
  files['_INDEX.md'] = `${GENERATED_INDEX_MARKER}\nold`;
  files['b.md'] = '';
  await service.handleChange(['b.md']);
  await service.flushIndexNote();
  expect(files['_INDEX.md']).toContain('[[b]]');
});

test('notes are summarised a few at a time, within the budget, and once', async () => {
  let isRich = true;
  const names = Array.from({ length: 10 }, (_, i) => `${i}.md`);
  const own = ['00 Inbox/Welcome.md', 'Orvane — Guide/3 Connect.md', 'Ideas/_Model — Ideas.md'];
  own.push('Chats/Bees.md');
  const notes = Object.fromEntries([...own, ...names].map((name) => [name, `text of ${name}`]));
  const summarize = vi.fn(async ({ path }: { path: string }) => ({
    ok: true,
    text: ` On\n${path}`,
  }));
  const { files, service } = openVault(notes, { summarize, budgetOk: () => isRich });
  await service.init();
  await service.runEnrichment();
  expect(summarize).toHaveBeenCalledTimes(8);
  expect(service.getEntry('0.md')?.summary).toBe('On 0.md');
  isRich = false;
  await service.runEnrichment();
  expect(summarize).toHaveBeenCalledTimes(8);
  await service.flush();
  service.dispose();

  isRich = true;
  const next = openVault(files, { summarize }).service;
  await next.init();
  await next.runEnrichment();
  expect(summarize).toHaveBeenCalledTimes(10);
});

test('where nobody can be asked, one question is enough until the vault changes', async () => {
  const summarize = vi.fn(async (): Promise<{ ok: boolean; text?: string } | null> => null);
  const { files, service } = openVault({ 'a.md': 'one', 'b.md': 'two' }, { summarize });
  await service.init();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(summarize).toHaveBeenCalledTimes(1);
  summarize.mockImplementation(async () => ({ ok: true, text: 'Short' }));
  files['b.md'] = 'three';
  await service.handleChange(['b.md']);
  await service.runEnrichment();
  expect(service.getEntry('a.md')?.summary).toBe('Short');
});

test('a summary of an older text is not kept', async () => {
  const { files, service } = openVault(
    { 'a.md': 'one' },
    {
      summarize: async () => {
        files['a.md'] = 'two';
        await service.handleChange(['a.md']);
        return { ok: true, text: 'On one' };
      },
    },
  );
  await service.init();
  await service.runEnrichment();
  expect(service.getEntry('a.md')?.summary).toBeUndefined();
});
