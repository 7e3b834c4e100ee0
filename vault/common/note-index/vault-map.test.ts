import { expect, test } from 'vitest';
import type { NoteGraph } from './graph.ts';
import { renderVaultMap } from './vault-map.ts';

function mapOf(graph: NoteGraph): string {
  const work = renderVaultMap(graph);
  for (;;) {
    const { done, value } = work.next();
    if (done) return value;
  }
}

/** Groups of notes that each link to the first of theirs. */
function graphOf(sizes: readonly number[]) {
  const names = sizes.flatMap((size, group) =>
    Array.from({ length: size }, (_, at) => ({ id: `${group}-${at}.md`, hub: `${group}-0.md` })),
  );
  return {
    nodes: names.map(({ id }) => ({ id })),
    edges: names
      .filter(({ id, hub }) => id !== hub)
      .map(({ id, hub }) => ({ source: id, target: hub })),
  };
}

test('a small vault is a list, a larger one shows its clusters by their hubs', () => {
  expect(mapOf({ nodes: [], edges: [] })).toBe('');
  expect(mapOf(graphOf([3, 1]))).toBe(
    '## Vault map (4 notes, structure plate)\n\n- 0-0\n- 0-1\n- 0-2\n- 1-0\n',
  );
  const map = mapOf(graphOf([8, ...Array.from({ length: 12 }, () => 4)]));
  expect(map).toContain('## Vault map (13 clusters)\n\n- **0-0** (8 nœuds) → 0-0 · 0-1');
  expect(map).toContain(' _+3 autres_\n');
  expect(map).toContain('\n\n_…et 1 cluster plus petits non listés._\n');
});

test('a large vault names the links between its clusters, and stays short', () => {
  const graph = graphOf(Array.from({ length: 100 }, () => 50));
  graph.edges.push({ source: '0-0.md', target: '7-0.md' });
  const map = mapOf(graph);
  expect(map).toContain('### Ponts inter-clusters\n- _0-0 ↔ 7-0_\n');
  expect(map.length).toBeLessThan(4010);
});
