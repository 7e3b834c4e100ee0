import { expect, test } from 'vitest';
import { applyIndexDelta } from '../../common/note-index/delta.ts';
import { buildNoteIndexManifest } from '../../common/note-index/model.ts';
import { createManifestJson } from './manifest-json.ts';

const note = (name: string, content: string) => ({ path: `${name}.md`, content, mtime: 1 });
const vault = buildNoteIndexManifest(
  Array.from({ length: 300 }, (_, i) => note(`é "${i}"`, `text ${i}`)),
  { vaultName: 'V', now: 5 },
);
const entryOf = (name: string, content: string) =>
  buildNoteIndexManifest([note(name, content)]).entries[`${name}.md`]!;

test('the file says what the index says, after every kind of change', async () => {
  const toJson = createManifestJson();
  let manifest = vault;
  const written = async () => (await toJson(manifest)).text();
  expect(await written()).toBe(JSON.stringify(manifest));

  const changes: Parameters<typeof applyIndexDelta>[1][] = [
    [{ type: 'modify', entry: entryOf('é "128"', 'new') }], // first of its piece
    [{ type: 'delete', path: 'é "0".md' }],
    [{ type: 'rename', from: 'é "200".md', entry: entryOf('moved', 'text 200') }],
    [{ type: 'add', entry: entryOf('one more', '') }],
    Object.keys(vault.entries).map((path) => ({ type: 'delete', path })),
  ];
  for (const deltas of changes) {
    manifest = applyIndexDelta(manifest, deltas, 9);
    expect(await written()).toBe(JSON.stringify(manifest));
  }
});
