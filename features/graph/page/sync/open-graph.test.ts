import { expect, test } from 'vitest';
import { runThrough } from '#base/common/steps.ts';
import { wikilinkIndexFor } from '#vault/common/links/wikilinks.ts';
import { renameKnownNotes } from '#vault/page/known-notes.ts';
import { packNotes, unpackGraph } from '../../common/packed.ts';
import { openGraph } from './open-graph.ts';

/** More than two chunks; some link both ways, to themselves never. */
function packedNotes(): string {
  const ids = Array.from({ length: 250 }, (_, i) => `${i % 7}. Thé/${i}.md`);
  const notes = ids.map((id, i) => ({
    id,
    title: i % 3 === 0 ? `Thé ${i}` : String(i),
    tags: i % 2 === 0 ? ['thé'] : [],
    frontmatter: { cup: `${i}`, ...(i % 50 === 7 && { icon: '🍵' }) } as Record<string, string>,
    outgoing_links: [...new Set([i + 1, i * 7, i - 1, 0].map((to) => (to + 250) % 250))]
      .filter((to) => to !== i && i % 10 !== 0)
      .map((to) => ids[to]!),
    mtime: i,
  }));
  return runThrough(packNotes(notes, new Map(ids.map((id, i) => [id, i]))));
}

test('a graph that is opened tells the same as one that was unpacked', () => {
  const text = packedNotes();
  const { nodes, edges } = runThrough(openGraph(new TextEncoder().encode(text)));
  const whole = runThrough(unpackGraph(text));
  const fields = Object.keys(whole.nodes[0]!) as (keyof (typeof nodes)[0])[];
  const told = nodes.map((node) => Object.fromEntries(fields.map((field) => [field, node[field]])));
  expect(told).toEqual(whole.nodes);
  expect([...edges]).toEqual(whole.edges);
  expect(nodes.flatMap(({ icon }, i) => (icon ? [i] : []))).toEqual([7, 57, 107, 157, 207]);
});

test('a note that was moved is found by its other names before the next graph', () => {
  const note = { id: 'Tea.md', title: 'Tea', tags: [], outgoing_links: [], mtime: 0 };
  const text = runThrough(packNotes([{ ...note, frontmatter: { aliases: 'Thé' } }], new Map()));
  const { nodes } = runThrough(openGraph(new TextEncoder().encode(text)));
  const notes = { nodes, nodeById: new Map(nodes.map((node) => [node.id, node])), left: [] };
  renameKnownNotes(notes, { oldPath: 'Tea.md', newPath: 'Drinks/Tea.md', kind: 'note' });
  expect(wikilinkIndexFor(notes.nodeById).resolve('Thé')).toBe('Drinks/Tea.md');
});

test.each([
  ['cut', (text: string) => text.slice(0, text.length / 2)],
  ['not written to its end', (text: string) => text.slice(0, -20) + '\0'.repeat(20)],
  ['of another making', () => '[]\n[]\n[]'],
  ['of an earlier version', () => Array(12).fill('[["a.md",0,[],[]]]').join('\n')],
])('a graph that is %s is none', (_case, damage) => {
  const bytes = new TextEncoder().encode(damage(packedNotes()));
  expect(() => runThrough(openGraph(bytes))).toThrow();
});
