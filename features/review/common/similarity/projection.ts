// The index of near notes as it is kept in the vault, so that the next start compares nothing again.

import { fnv1a32 } from '#base/common/fnv1a.ts';
import { isRecord, recordOf } from '#base/common/records.ts';
import { scoreNoteSimilarity, similarityInput } from '#vault/common/similarity.ts';
import { KEEP_SCORE, NEIGHBOURS_KEPT, type NearIndex, type Neighbour } from './near-index.ts';
import { documentOfRecord, type SimilarityRecord, similarityRecordOf } from './record.ts';

const FORMAT = 1;
/** To be raised when scores change and the samples do not show it. */
const ENGINE_REVISION = 2;
/** Notes in one piece of the file: the whole would be too long for one text. */
const PIECE = 256;

export interface Projection {
  notes: Map<string, SimilarityRecord>;
  near: Map<string, Neighbour[]>;
  /** Notes that the application writes itself, by their hashes. */
  skipped: Map<string, string>;
}

/** Pieces of JSON, to be joined by nothing. */
export function* writeProjection(
  index: NearIndex,
  skipped: ReadonlyMap<string, string>,
): Generator<string> {
  const paths = index.paths();
  yield `{"v":${FORMAT},"engine":${JSON.stringify(engineSignature())},"notes":{`;
  yield* entries(paths, (path) => index.recordOf(path));
  yield '},"near":{';
  yield* entries(paths, (path) => index.neighbours(path).map(({ path, score }) => [path, score]));
  yield `},"skipped":${JSON.stringify(Object.fromEntries(skipped))}}`;
}

function* entries(paths: readonly string[], entryOf: (path: string) => unknown) {
  for (let at = 0; at < paths.length; at += PIECE) {
    const some = paths.slice(at, at + PIECE);
    const list = some.map((path) => `${JSON.stringify(path)}:${JSON.stringify(entryOf(path))}`);
    yield (at === 0 ? '' : ',') + list.join(',');
  }
}

/** Null for a text that another engine wrote, or that is no such file. */
export function readProjection(text: string): Projection | null {
  let file: unknown;
  try {
    file = JSON.parse(text);
  } catch {
    return null;
  }
  const { v, engine, notes, near, skipped } = recordOf(file);
  if (v !== FORMAT || engine !== engineSignature() || !isRecord(notes) || !isRecord(near)) {
    return null;
  }
  const records = new Map<string, SimilarityRecord>();
  for (const [path, value] of Object.entries(notes)) {
    const { h, t, l, w, s } = recordOf(value);
    if (typeof h !== 'string' || typeof w !== 'string' || typeof t !== 'string') continue;
    const links = Array.isArray(l) ? l.filter((link) => typeof link === 'string') : [];
    records.set(path, { h, t, l: links, w, s: typeof s === 'string' ? s : '' });
  }
  const neighbours = new Map<string, Neighbour[]>();
  for (const [path, list] of Object.entries(near)) {
    if (!Array.isArray(list)) continue;
    const sound = list.filter(
      (pair) => Array.isArray(pair) && records.has(pair[0]) && typeof pair[1] === 'number',
    );
    neighbours.set(
      path,
      sound.map(([path, score]) => ({ path, score })),
    );
  }
  const hashes = Object.entries(recordOf(skipped)).filter(([, hash]) => typeof hash === 'string');
  return { notes: records, near: neighbours, skipped: new Map(hashes as [string, string][]) };
}

let signature: string | undefined;

/** Changes whenever the same notes would get other scores. */
function engineSignature(): string {
  signature ??= [
    ...['p3', FORMAT, ENGINE_REVISION, NEIGHBOURS_KEPT, KEEP_SCORE],
    fnv1a32(sampleScores()).toString(36),
  ].join(':');
  return signature;
}

const SAMPLES = {
  'Notes/Forêts anciennes.md': `---
tags: [forêt, climat]
links:
  - "[[Climat]]"
---

# Forêts anciennes

Les forêts anciennes abritent des arbres remarquables. Un forestier y marque chaque arbre, puis
[[Climat|le climat]] change ![[carte.png]] et \`mesure()\` le montre : [rapport](rapport.pdf).

> [!quote] Un gardien
> Les arbres anciens se souviennent.
`,
  'Notes/Ancient forests.md': `# Ancient forests

Ancient forests shelter remarkable trees. Since 2024-03-01 a forester marks each tree, while the
climate is changing: see [[Forêts anciennes]] and [[Climat]].
`,
  'Cuisine/Pain au levain.md': 'Une pâte souple, deux heures de repos, un four très chaud.',
};

function sampleScores(): string {
  const records = Object.entries(SAMPLES).map(
    ([path, text]) => [path, similarityRecordOf(path, text) as SimilarityRecord] as const,
  );
  const notes = records.map(([path, record]) => documentOfRecord(path, record));
  const pairs = notes.flatMap((a, at) => notes.slice(at + 1).map((b) => scoreNoteSimilarity(a, b)));
  const written = records.map(([, { s }]) => s);
  return JSON.stringify([pairs, similarityInput('a.md', '# b').title, written]);
}
