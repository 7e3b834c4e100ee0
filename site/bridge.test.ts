import { expect, test } from 'vitest';
import { createWebBridge } from './bridge.ts';

const notes = [
  { id: 'A/MOC — Midi.md', file: 'notes/n00001.md', slug: 'a/moc-midi' },
  { id: 'b.md', file: 'notes/n00002.md', slug: 'b' },
];
const site = { v: 1, title: 'Midi', description: '', lang: 'fr', notes } as const;

test('notes are read from the site, and nothing can be changed', async () => {
  let isOnline = false;
  const asked: string[] = [];
  const { bridge, reads } = createWebBridge({
    site: { ...site, notes },
    graph: { nodes: [], edges: [] },
    async fetchText(file) {
      asked.push(file);
      if (!isOnline) throw new Error('HTTP 503');
      return file;
    },
  });
  const vault = bridge.vault!;
  await expect(vault.readNote!('b.md')).rejects.toThrow('HTTP 503');
  isOnline = true;
  await vault.readNote!('b.md');
  expect(await vault.readNote!('b.md')).toBe('notes/n00002.md');
  await expect(vault.readNote!('c.md')).rejects.toThrow('ENOENT: c.md');
  expect([asked.length, reads()]).toEqual([2, 3]);

  expect(await Promise.all(['A/', 'b.md', 'c'].map((path) => vault.exists!(path)))).toEqual([
    ...[true, true, false],
  ]);
  expect(await vault.scanMOCs!()).toEqual([{ path: 'A/MOC — Midi.md', topic: 'Midi' }]);
  const refusal = { name: 'ReadOnlyError', code: 'read-only', method: 'vault.deleteNote' };
  await expect(vault.deleteNote!('b.md', {} as never)).rejects.toMatchObject(refusal);
});
