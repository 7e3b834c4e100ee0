import { expect, test, vi } from 'vitest';
import { runThrough } from '#base/common/steps.ts';
import { newCheckpoint, validateCheckpoint } from '../../common/checkpoint.ts';
import { planNotionNotes } from '../../common/placement.ts';
import { claim, planOf } from '../../common/testing.ts';
import type { IngestWriteGate } from './gate.ts';
import { startCheckpoint, writeFromCheckpoint } from './write.ts';

const folder = 'Biblio/Essai';

function gateOn(files: Map<string, string>, onWritten = () => {}): IngestWriteGate {
  const read = async (path: string) => files.get(path) ?? null;
  return {
    read,
    readExisting: read,
    locate: async (notes) => notes.map(({ path }) => (files.has(path) ? path : null)),
    async create(path, content) {
      if (files.has(path)) throw new Error('WRITE_TARGET_EXISTS');
      files.set(path, content);
      onWritten();
      return { path, content };
    },
    async update(path, content, expected) {
      if (files.get(path) !== expected) throw new Error('WRITE_CONFLICT');
      files.set(path, content);
      onWritten();
      return { path, content };
    },
    progress() {},
    stopped: () => false,
  };
}

test('whenever a run is cut off, the next one writes, links and lists the rest', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const titles = ['Un', 'Deux', 'Trois'];
  const { notes, proposals } = runThrough(
    planNotionNotes({
      notions: titles.map((title) => ({
        title,
        body: 'Voir [[Deux]] et [[Trois]].',
        claims: [claim(title)],
        aliases: [],
      })),
      images: [],
      vault: [],
      meta: {
        bookCluster: 'Biblio',
        folderName: 'Essai',
        sourceTitle: 'Essai',
        date: '2026-03-01',
        lang: 'fr',
      },
    }),
  );
  const plan = planOf(...titles);
  const reading = { plan, notes, proposals, passages: 1, unread: [] };
  const run = { sourceKey: 'key', vaultId: '/vault', folder, ...reading };
  const files = new Map<string, string>();
  const left: Map<string, string>[] = [];
  await writeFromCheckpoint(
    startCheckpoint(run),
    gateOn(files, () => left.push(new Map(files))),
  );
  expect(left.length).toBeGreaterThan(2);
  const { checkpointPath } = newCheckpoint(run);
  for (const disk of left) {
    const kept = validateCheckpoint(disk.get(checkpointPath)!, 'key', '/vault', folder)!;
    const { notices } = await writeFromCheckpoint(kept, gateOn(disk));
    expect(notices).toEqual([]);
    for (const { path } of notes) expect(disk.get(path)).toBe(files.get(path));
    expect([...disk.keys()].sort()).toEqual([...files.keys()].sort()); // one index, not two
  }
});
