import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { addLinksToNote } from '../common/connections.ts';
import { withMapSign } from '../common/map-sign.ts';
import { createMocWriter } from './moc-writer.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

interface Circumstances {
  answer?: object;
  /** What the journal says of maps without a sign. */
  isOwnWork?: boolean;
  /** Happens while the model is asked. */
  meanwhile?(vault: Map<string, string>): void;
  openNote?(path: string): void;
}

async function regenerate(
  notes: Record<string, string>,
  { answer, isOwnWork = false, meanwhile, openNote = () => {} }: Circumstances = {},
): Promise<Record<string, string>> {
  const vault = new Map(Object.entries(notes));
  const listNotes = async (folder: string) =>
    [...vault.keys()]
      .filter((path) => path.slice(0, Math.max(0, path.lastIndexOf('/'))) === folder)
      .map((path) => ({ path, name: path.split('/').pop(), isDir: false }));
  globalThis.orvane = {
    llm: {
      async complete() {
        meanwhile?.(vault);
        return answer;
      },
    },
    vault: {
      listNotes,
      isOwnWork: async () => isOwnWork,
      readSafe: async (path: string) => vault.get(path) ?? null,
      async writeNote(path: string, text: string, _by: object, seen: { expectedContent: string }) {
        if (vault.get(path) !== seen.expectedContent) throw new Error('WRITE_CONFLICT');
        vault.set(path, text);
      },
      async createNote(path: string, text: string) {
        if (vault.has(path)) throw new Error('WRITE_TARGET_EXISTS');
        vault.set(path, text);
      },
    },
  } as never;
  const told = vi.fn();
  const unsubscribe = (['toast:success', 'toast:error'] as const).map((topic) =>
    eventBus.on(topic, told),
  );
  const selectedNote = () => 'K/Sub/one.md';
  createMocWriter({ selectedNote, openNote, onWritten() {} })();
  await expect.poll(() => told.mock.calls.length).toBe(1);
  for (const end of unsubscribe) end();
  return Object.fromEntries(vault);
}

const unsigned = '---\ntags: [MOC]\norigin: ai\n---\n<!-- orvane-autogen:moc -->\n\nOld map.\n';
const ours = withMapSign(unsigned);
const one = { 'K/Sub/one.md': 'x' };
const [OWN, BESIDE] = ['K/Sub/MOC — Sub.md', 'K/Sub/MOC — Sub (2).md'];

test.each<[string, Record<string, string>, string, Circumstances?]>([
  ['a map that a person wrote beside the folder stays', { 'K/MOC — Idées.md': 'Mine' }, OWN],
  ['the map of the folder above stays, though it is ours', { 'K/MOC — K.md': ours }, OWN],
  ['a map of ours is written anew', { 'K/Sub/MOC — Old.md': ours }, 'K/Sub/MOC — Old.md'],
  ['a taken name is left alone', { [OWN]: 'Mine' }, BESIDE],
  ['a sentence keeps its map', { [OWN]: ours.replace('map.', 'map. Mine.') }, BESIDE],
  ['a sentence at its end does, too', { [OWN]: `${ours}\nMine.\n` }, BESIDE],
  ['so does a field', { [OWN]: ours.replace('tags', 'publish: false\ntags') }, BESIDE],
  ['so does a reader who answers for it', { [OWN]: ours.replace('n: ai', 'n: mixed') }, BESIDE],
  ['a map of an earlier version that somebody wrote in stays', { [OWN]: unsigned }, BESIDE],
  ['one that nobody touched is written anew', { [OWN]: unsigned }, OWN, { isOwnWork: true }],
  [
    'a sentence that is typed while a model is asked keeps its map',
    { [OWN]: ours },
    BESIDE,
    { meanwhile: (vault) => vault.set(OWN, `${ours}Mine.`) },
  ],
])('%s', async (_case, before, written, circumstances) => {
  const { [written]: map, ...others } = await regenerate({ ...one, ...before }, circumstances);
  const known = new Map(Object.entries({ ...one, ...before }));
  circumstances?.meanwhile?.(known);
  known.delete(written);
  expect(others).toEqual(Object.fromEntries(known));
  expect(map).toMatch(/<!-- orvane-autogen:moc -->[\s\S]*\[\[one\]\]/);
});

test('a map that is written anew keeps what the library and accepted links put there', async () => {
  const biography = ours.replace('tags', 'bio: "Romancier."\ntags');
  const linked = addLinksToNote(biography, [{ title: 'Zola' }]);
  const { [OWN]: map } = await regenerate({ ...one, [OWN]: linked });
  expect(map).toContain('\nbio: "Romancier."\n');
  expect(map).toContain('\n- [[Zola]]\n');
  const { [OWN]: again } = await regenerate({
    ...one,
    [OWN]: map!.replace('---\n', '---\norigin: ai\n'),
  });
  expect(again).toContain('\n- [[Zola]]\n');
});

test('a map opens itself, but waits for a click while somebody writes', async () => {
  const openNote = vi.fn();
  let open = () => {};
  const stop = eventBus.on('toast:success', ({ action }) => (open = action?.onClick ?? open));
  const text = document.body.appendChild(document.createElement('textarea'));
  onTestFinished(() => {
    stop();
    text.remove();
  });
  await regenerate(one, { openNote });
  expect(openNote).toHaveBeenCalledExactlyOnceWith(OWN);
  await regenerate(one, { openNote, meanwhile: () => text.focus() });
  expect(openNote).toHaveBeenCalledOnce();
  open();
  expect(openNote).toHaveBeenCalledTimes(2);
});

test('a map that a model left half-way is written without it', async () => {
  const text = `## I. Half\n\n${'- a note\n'.repeat(40)}`;
  const written = async (code?: string) =>
    (await regenerate(one, { answer: { ok: true, text, code } }))['K/Sub/MOC — Sub.md'];
  expect(await written()).toContain('Half');
  expect(await written('truncated')).not.toContain('Half');
});
