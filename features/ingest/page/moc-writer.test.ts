import { afterEach, expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { createMocWriter } from './moc-writer.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

async function regenerate(
  notes: Record<string, string>,
  answer?: object,
): Promise<Record<string, string>> {
  const vault = new Map(Object.entries(notes));
  const listNotes = async (folder: string) =>
    [...vault.keys()]
      .filter((path) => path.slice(0, Math.max(0, path.lastIndexOf('/'))) === folder)
      .map((path) => ({ path, name: path.split('/').pop(), isDir: false }));
  const write = async (path: string, text: string) => void vault.set(path, text);
  globalThis.orvane = {
    llm: { complete: async () => answer },
    vault: {
      listNotes,
      readSafe: async (path: string) => vault.get(path) ?? null,
      writeNote: write,
      createNote: async (path: string, text: string) => {
        if (vault.has(path)) throw new Error('WRITE_TARGET_EXISTS');
        await write(path, text);
      },
    },
  } as never;
  const told = vi.fn();
  const unsubscribe = (['toast:success', 'toast:error'] as const).map((topic) =>
    eventBus.on(topic, told),
  );
  const nothing = () => {};
  const selectedNote = () => 'K/Sub/one.md';
  createMocWriter({ selectedNote, openNote: nothing, onWritten: nothing })();
  await expect.poll(() => told.mock.calls.length).toBe(1);
  for (const end of unsubscribe) end();
  return Object.fromEntries(vault);
}

const generated = 'old <!-- orvane-autogen:moc -->';
const one = { 'K/Sub/one.md': 'x' };

test.each([
  [
    'a map that a person wrote beside the folder stays',
    { 'K/MOC — Idées.md': 'Mine' },
    'K/Sub/MOC — Sub.md',
  ],
  [
    'the map of the folder above stays, though it is ours',
    { 'K/MOC — K.md': generated },
    'K/Sub/MOC — Sub.md',
  ],
  ['a map of ours is written anew', { 'K/Sub/MOC — Old.md': generated }, 'K/Sub/MOC — Old.md'],
  ['a taken name is left alone', { 'K/Sub/MOC — Sub.md': 'Mine' }, undefined],
])('%s', async (_case, before, written) => {
  const { [written ?? '']: map, ...others } = await regenerate({ ...one, ...before });
  const { [written ?? '']: _old, ...untouched } = { ...one, ...before } as Record<string, string>;
  expect(others).toEqual(untouched);
  if (written) expect(map).toMatch(/<!-- orvane-autogen:moc -->[\s\S]*\[\[one\]\]/);
});

test('a map that a model left half-way is written without it', async () => {
  const text = `## I. Half\n\n${'- a note\n'.repeat(40)}`;
  const written = async (code?: string) =>
    (await regenerate(one, { ok: true, text, code }))['K/Sub/MOC — Sub.md'];
  expect(await written()).toContain('Half');
  expect(await written('truncated')).not.toContain('Half');
});
