// The last graph of each vault, kept beside the settings so that the next start need not read notes.

import { copyFile, link, open, readFile, stat, utimes } from 'node:fs/promises';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { answerByFile } from '#base/main/ipc/json-answer.ts';
import { createPacer, inSlices } from '#base/main/slices.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { PackedGraph } from '#contract/channels/graph.ts';
import { BYTES } from '#shell/index.ts';
import { toVaultRel } from '#vault/common/paths/vault-path.ts';
import { privatePlace } from '#vault/main/private-place.ts';
import { countGraph, unpackGraph } from '../common/packed.ts';
import type { ConnectedGraph, GraphData, GraphEdge, GraphNode } from '../common/types.ts';

/** Raised whenever a field of the nodes changes its meaning: older files are then left alone. */
const GRAPH_CACHE_VERSION = 3;

const PIECE_LENGTH = 200_000;

export interface PackedText {
  revision: string;
  text: string;
}

export function graphCachePath(vaultRoot: string): string {
  return privatePlace(vaultRoot, 'sha1', (key) =>
    userDataPath(`graph-cache-v${GRAPH_CACHE_VERSION}-${key}.json`),
  );
}

/** Beside it: the same graph as text for the pages. */
function packedPath(cachePath: string): string {
  return cachePath.replace(/json$/, 'packed');
}

/** Null when there is none or it is damaged. */
export async function readGraphCache(vaultRoot: string): Promise<GraphData | null> {
  try {
    const packed = await findPackedGraph(vaultRoot);
    if (packed) return await inSlices(unpackGraph(await readPackedText(packed)));
  } catch {
    // the record may be whole
  }
  try {
    const { nodes, edges } = JSON.parse(await readFile(graphCachePath(vaultRoot), 'utf8'));
    if (!Array.isArray(nodes) || !Array.isArray(edges)) return null;
    return { nodes: nodes.map(healNode), edges: edges.map(healEdge) };
  } catch {
    return null;
  }
}

/** The graph for the pages as it lies on the disk: an answer, complete. */
export interface KeptAnswer {
  path: string;
  revision: string;
  /** Bytes of the graph itself, with which the file ends. */
  size: number;
}

/** Null when there is none as young as the cache itself, or a part of it is lost. */
export async function findPackedGraph(vaultRoot: string): Promise<KeptAnswer | null> {
  try {
    const cachePath = graphCachePath(vaultRoot);
    const path = packedPath(cachePath);
    const [cache, found] = await Promise.all([stat(cachePath), stat(path)]);
    if (found.mtimeMs < cache.mtimeMs) return null;
    const head = await readHead(path);
    const { revision, packed: mark, size } = JSON.parse(head);
    if (mark?.content !== BYTES.content) return null; // an earlier version packed in another way
    return found.size === head.length + size ? { path, revision, size } : null;
  } catch {
    return null;
  }
}

/** With a text behind it that never passes through this process. */
export async function answerKept({ path, size }: KeptAnswer): Promise<PackedGraph> {
  return answerByFile('graph', async (file) => {
    await link(path, file).catch(() => copyFile(path, file)); // some disks know no links
    const now = new Date();
    await utimes(file, now, now); // what looks old is swept away with the leftovers of killed writes
    return { bytes: size };
  });
}

async function readPackedText({ path, size }: KeptAnswer): Promise<string> {
  return (await readFile(path)).subarray(-size).toString();
}

async function readHead(path: string): Promise<string> {
  const file = await open(path);
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(200), 0, 200, 0);
    return buffer.toString('latin1', 0, buffer.indexOf('\n') + 1 || bytesRead);
  } finally {
    await file.close();
  }
}

// What follows runs in the vault's worker.

/** Never fails: without a cache the next start is slower, nothing more. */
export async function writeGraph(packed: PackedText, cachePath: string): Promise<void> {
  try {
    await atomicWriteText(cachePath, jsonPieces(await inSlices(unpackGraph(packed.text))));
  } catch (error) {
    return warn(error);
  }
  await writePacked(packed, cachePath);
}

/** Only the text for the pages, an eighth of the whole. The younger one of the two counts. */
export async function writePacked({ revision, text }: PackedText, cachePath: string) {
  const head = JSON.stringify({ revision, packed: BYTES, size: Buffer.byteLength(text) });
  await atomicWriteText(packedPath(cachePath), `${head}\n${text}`).catch(warn);
}

export function countNotesAndLinks(text: string): Promise<{ nodes: number; edges: number }> {
  return inSlices(countGraph(text));
}

function warn(error: unknown): void {
  console.warn('[orvane] graph cache write failed:', (error as Error).message);
}

/** The record as JSON, in pieces that each take a moment. */
async function* jsonPieces({ nodes, edges }: ConnectedGraph): AsyncGenerator<string> {
  const pacer = createPacer();
  for (const items of [nodes, edges]) {
    let piece = items === nodes ? '{"nodes":[' : '],"edges":[';
    for (const [i, item] of items.entries()) {
      piece += (i === 0 ? '' : ',') + JSON.stringify(item);
      if (piece.length < PIECE_LENGTH) continue;
      yield piece;
      piece = '';
      if (pacer.isDue()) await pacer.rest();
    }
    yield piece;
  }
  yield ']}';
}

/** Early Windows builds wrote paths with back-slashes. */
function healNode(node: GraphNode): GraphNode {
  return {
    ...node,
    id: toVaultRel(node.id),
    outgoing_links: (node.outgoing_links ?? []).map(toVaultRel),
    incoming_links: (node.incoming_links ?? []).map(toVaultRel),
  };
}

function healEdge({ source, target }: GraphEdge): GraphEdge {
  return { source: toVaultRel(source), target: toVaultRel(target) };
}
