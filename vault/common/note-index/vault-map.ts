// How the notes of a vault hang together, in a few lines for a model's prompt.

import { noteBaseName } from '../paths/entries.ts';
import { isKivoBlindPath } from '../paths/index-infra.ts';
import { type Communities, findCommunities } from './communities.ts';
import { type NoteGraph, noteGraphOf } from './graph.ts';
import type { NoteIndexManifest } from './model.ts';

/** By number of notes: how much is said of each cluster, and how long all of it may be. */
const SIZES = [
  { below: 50, chars: 800 },
  { below: 500, chars: 2000, clusters: 12, hubs: 5 },
  { below: 3000, chars: 3200, clusters: 15, hubs: 3 },
  { below: Number.POSITIVE_INFINITY, chars: 4000, clusters: 10, hubs: 2 },
] as const;
const MOST_BRIDGES = 8;
const { compare } = new Intl.Collator('fr-FR');
const maps = new WeakMap<NoteIndexManifest, string>();

/**
 * Without what Kivo must not see. Worked out once for each state of the index; empty without notes.
 * Yields often: a large vault takes some time.
 */
export function* getVaultMap(manifest: NoteIndexManifest | null): Generator<void, string> {
  if (!manifest) return '';
  let map = maps.get(manifest);
  if (map === undefined) {
    map = yield* renderVaultMap(seenGraph(noteGraphOf(manifest)));
    maps.set(manifest, map);
  }
  return map;
}

function seenGraph({ nodes, edges }: NoteGraph): NoteGraph {
  const hidden = new Set(nodes.map(({ id }) => id).filter(isKivoBlindPath));
  if (hidden.size === 0) return { nodes, edges };
  return {
    nodes: nodes.filter(({ id }) => !hidden.has(id)),
    edges: edges.filter(({ source, target }) => !hidden.has(source) && !hidden.has(target)),
  };
}

export function* renderVaultMap(graph: NoteGraph): Generator<void, string> {
  const { length } = graph.nodes;
  if (length === 0) return '';
  const size = SIZES.find(({ below }) => length < below)!;
  const communities = yield* findCommunities(graph);
  yield;
  const lines =
    size.below === 50
      ? flatLines(communities)
      : length < 3000
        ? clusterLines(communities, size as (typeof SIZES)[1 | 2])
        : largeLines(communities, graph, size as (typeof SIZES)[3]);
  return cutAtLine(`${lines.join('\n')}\n`, size.chars);
}

function flatLines({ degrees }: Communities): string[] {
  const notes = [...degrees]
    .map(([id, degree]) => ({ name: noteBaseName(id), degree }))
    .sort((one, other) => other.degree - one.degree || compare(one.name, other.name));
  const head = `## Vault map (${notes.length} notes, structure plate)`;
  return [head, '', ...notes.map(({ name }) => `- ${name}`)];
}

interface Shown {
  clusters: number;
  hubs: number;
}

function clusterLines({ groups, degrees }: Communities, { clusters, hubs }: Shown): string[] {
  const lines = groups.slice(0, clusters).map(({ members, topDegree }) => {
    const names = members.slice(0, hubs).map(noteBaseName).sort(compare);
    const rest = members.length - names.length;
    const more = rest > 0 ? ` _+${rest} autres_` : '';
    const label = clusterLabel(members, topDegree, degrees);
    return `- **${label}** (${members.length} nœuds) → ${names.join(' · ')}${more}`;
  });
  const left = groups.length - lines.length;
  const rest = `_…et ${left} cluster${left > 1 ? 's' : ''} plus petits non listés._`;
  return [
    `## Vault map (${groups.length} clusters)`,
    '',
    ...lines,
    ...(left > 0 ? ['', rest] : []),
  ];
}

function largeLines(
  { groups, groupOf, degrees }: Communities,
  { edges }: NoteGraph,
  { clusters, hubs }: Shown,
): string[] {
  const lines = groups.slice(0, clusters).map(({ members, topDegree }) => {
    const names = members.slice(0, hubs).map(noteBaseName).join(' · ');
    return `- **${clusterLabel(members, topDegree, degrees)}** (${members.length}) → ${names}`;
  });
  const sizes = groups.slice(0, 5).map(({ members }) => members.length);
  const bridges = new Map<string, number>();
  for (const { source, target, weight } of edges) {
    if (groupOf.get(source) === groupOf.get(target)) continue;
    const bridge = `${noteBaseName(source)} ↔ ${noteBaseName(target)}`;
    bridges.set(bridge, (bridges.get(bridge) ?? 0) + (weight || 1));
  }
  const strongest = [...bridges].sort(([, one], [, other]) => other - one).slice(0, MOST_BRIDGES);
  return [
    ...[`## Vault map (vault large : ${groups.length} clusters)`, '', ...lines, ''],
    `_Top ${lines.length} clusters affichés sur ${groups.length} total. Plus grands : ${sizes.join(', ')}._`,
    ...(strongest.length > 0 ? ['', '### Ponts inter-clusters'] : []),
    ...strongest.map(([bridge]) => `- _${bridge}_`),
  ];
}

/** Its one or two best linked notes. */
function clusterLabel(
  members: readonly string[],
  topDegree: number,
  degrees: Communities['degrees'],
): string {
  const best = members.slice(0, 2).filter((id) => degrees.get(id) === topDegree);
  return best.map(noteBaseName).sort(compare).join(' · ');
}

function cutAtLine(text: string, most: number): string {
  if (text.length <= most) return text;
  const cut = text.slice(0, most);
  const end = cut.lastIndexOf('\n');
  return `${end > most * 0.7 ? cut.slice(0, end) : cut}\n…`;
}
