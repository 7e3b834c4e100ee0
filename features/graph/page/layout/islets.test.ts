/*
 * Checks how a domain is divided into islets, mostly by running the whole planner on small made-up
 * vaults. Notes are bare paths and links are stars around a first note, so the expected hubs and
 * sizes can be counted by hand. One test feeds the record of a first plan into a second, to show
 * that places are kept. The last two go below the planner, to the merging of small groups and the
 * choice between similarity and links.
 */
import { expect, test } from 'vitest';
import { buildAdjacency } from './graph.ts';
import { planIslets } from './islets.ts';
import { mergeSmallGroups } from './partition.ts';
import { buildIsletSources, chooseLayoutWeighting, parseSimilarity } from './weights.ts';

/**
 * Numbers start at 10, so up to 90 notes have two digits and sort alike as text and as numbers.
 */
const notesOf = (folder: string, count: number) =>
  Array.from({ length: count }, (_, i) => `D/${folder}/${i + 10}.md`);
/**
 * The first note gets a link to each of the others, hence the highest degree: 24 in a star of 25.
 */
const star = (ids: string[]) => ids.slice(1).map((id) => ({ source: ids[0]!, target: id }));

function plan(ids: string[], edges: { source: string; target: string }[], cached?: unknown) {
  return planIslets(
    {
      ids,
      hubId: null,
      adjacency: buildAdjacency(edges),
      isRealNote: () => true,
      sources: buildIsletSources(
        ids.map((id) => ({ id, title: `Note ${id}` })),
        null,
      ),
    },
    cached,
  ).plan;
}

test('the sub-folders of a domain are its islets; a tiny one joins the notes it is linked to', () => {
  const [sea, sky, odd] = [notesOf('Sea', 24), notesOf('Sky', 12), notesOf('Odd', 2)];
  // One odd note is linked into Sky, which grows from 12 to 13; the other has no link at all.
  const bridge = { source: odd[0]!, target: sky[3]! };
  const islets = plan([...sea, ...sky, ...odd], [...star(sea), ...star(sky), bridge])!.islets;
  expect(islets.map(({ name, ids, hubId }) => [name, ids.length, hubId])).toEqual([
    ['Sea', 25, sea[0]], // the odd note without links goes to the largest
    ['Sky', 13, sky[0]],
  ]);
});

test('without folders, notes gather around hubs and the islets bear their names', () => {
  const all = notesOf('all', 40);
  const [left, right] = [all.slice(0, 25), all.slice(25)];
  const islets = plan(all, [...star(left), ...star(right)])!.islets;
  expect(islets.map(({ name, ids }) => [name, ids.length])).toEqual([
    [`Note ${left[0]}`, 25],
    [`Note ${right[0]}`, 15],
  ]);
  // One star offers no second hub, and a plan needs at least two islets.
  expect(plan(left.slice(0, 19), star(left))).toBeNull();
});

test('a new note takes the last place of its islet, wherever its links lead', () => {
  const [sea, sky] = [notesOf('Sea', 24), notesOf('Sky', 12)];
  const edges = [...star(sea), ...star(sky)];
  const before = plan([...sea, ...sky], edges)!;
  // By its id this note would come first in Sea, so a last place can't come from sorting.
  const added = 'D/Sea/00.md';
  const linked = [...edges, { source: added, target: sea[0]! }];
  // The round trip through JSON hands the record over as plain data, as a stored one would be.
  const after = plan([added, ...sea, ...sky], linked, JSON.parse(JSON.stringify(before.record)))!;
  expect(after.orders[0]).toEqual([...before.orders[0]!, added]);
  expect(after.orders[1]).toEqual(before.orders[1]);
});

test('groups that are too small dissolve; when all are, the largest stays', () => {
  // With no weights, no link can draw a dissolved group anywhere, so the 2 notes join the 10.
  const none = chooseLayoutWeighting([], new Set(), new Map(), null);
  const merge = (sizes: number[]) => {
    const groups = sizes.map((size, i) => notesOf(String(i), size));
    const keys = groups.map((_, i) => String(i));
    return mergeSmallGroups(groups, keys, none, 'coarse').groups.map(({ length }) => length);
  };
  expect(merge([10, 2, 8])).toEqual([12, 8]);
  expect(merge([2, 2, 1])).toEqual([5]);
});

test('similar contents decide only where they are known for most notes', () => {
  const ids = Array.from({ length: 10 }, (_, i) => `${i}`);
  const modeWith = (known: number) => {
    // `i ^ 1` pairs neighbours: 0 with 1, 2 with 3. Six of ten notes known is enough, four is not.
    const near = Object.fromEntries(ids.slice(0, known).map((id, i) => [id, [[ids[i ^ 1], 0.9]]]));
    const similarity = parseSimilarity(JSON.stringify({ v: 1, near }));
    return chooseLayoutWeighting(ids, new Set(ids), new Map(), similarity).mode;
  };
  expect([modeWith(6), modeWith(4)]).toEqual(['similarity', 'links']);
  // In turn: empty, not JSON, no object, another version, and a list where `near` should be a
  // record.
  for (const text of ['', 'nope', '[]', '{"v":2,"near":{}}', '{"v":1,"near":[]}']) {
    expect(parseSimilarity(text)).toBeNull();
  }
});
