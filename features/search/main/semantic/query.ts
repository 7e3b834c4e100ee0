// What is close in meaning: to a question, or to a note. Never waits for the index to be built.

import type { SemanticHit, SemanticStatus } from '#contract/channels/semantic.ts';
import { isChatPath } from '#vault/common/chat-note.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import {
  dotTopK,
  mergeRankedHits,
  rowToPathMap,
  type SemanticManifest,
} from '../../common/semantic-core.ts';
import { briefReason } from '../embed/brief-reason.ts';
import { resolveModel } from '../embed/models.ts';
import { hotHasEntries, hotSearch } from '../hot-memory.ts';
import { embedBatch, lastSemanticError, loadExtractor, noteSemanticError } from './runtime.ts';
import type { SemanticNotes } from './semantic-index.ts';
import type { SemanticIndex } from './store.ts';

/**
 * The best first; `withMemories` adds those of the day. Conversations hold the words of earlier questions,
 * and would come before every note.
 */
export async function searchByMeaning(
  notes: SemanticNotes,
  query: unknown,
  { count, withMemories = false }: { count: number; withMemories?: boolean },
): Promise<SemanticHit[]> {
  const model = resolveModel();
  if (typeof query !== 'string' || query.trim() === '' || !model) return [];
  // The model takes several hundred megabytes: not for a search in nothing.
  const hasMemories = withMemories && (await hotHasEntries(model.id, model.dim));
  if (!(await notes.current()) && !hasMemories) return [];
  const extractor = await loadExtractor();
  if (!extractor) return [];
  try {
    const vector = await embedBatch(extractor, [query.trim()]);
    const index = await notes.current();
    const found = index ? closestNotes(index, vector, count, ({ hidden }) => hidden) : [];
    if (!hasMemories) return found;
    return mergeRankedHits(found, await hotSearch({ vector, count, model: model.id }), count);
  } catch (error) {
    noteSemanticError(`search échouée : ${briefReason(error)}`);
    return [];
  }
}

/** Needs no model: the vectors are there. */
export async function neighboursOf(
  notes: SemanticNotes,
  path: unknown,
  count: number,
): Promise<SemanticHit[]> {
  const index = await notes.current();
  if (!index || typeof path !== 'string' || !Object.hasOwn(index.manifest.entries, path)) return [];
  const { row } = index.manifest.entries[path]!;
  const { dim } = index.manifest;
  const vector = index.matrix.slice(row * dim, (row + 1) * dim);
  return closestNotes(index, vector, count, ({ chats }) => new Set([row, ...chats]));
}

export async function semanticStatus(
  notes: SemanticNotes,
  enabled: boolean,
): Promise<SemanticStatus> {
  const model = resolveModel();
  const manifest = (await notes.current())?.manifest;
  return {
    enabled,
    modelPresent: model !== null,
    modelId: model?.id ?? null,
    ...notes.progress,
    indexed: manifest ? Object.keys(manifest.entries).length : 0,
    dim: manifest?.dim ?? model?.dim ?? 0,
    builtAt: manifest?.builtAt ?? 0,
    lastError: lastSemanticError(),
  };
}

function closestNotes(
  { manifest, matrix }: SemanticIndex,
  vector: Float32Array,
  count: number,
  leftOut: (rows: KnownRows) => ReadonlySet<number>,
): SemanticHit[] {
  const known = rowsOf(manifest);
  const skipRows = new Set([...manifest.freeRows, ...leftOut(known)]);
  const rows = matrix.subarray(0, manifest.rows * manifest.dim);
  return dotTopK(vector, rows, { count, skipRows }).flatMap(({ row, score }) => {
    const path = known.paths.get(row);
    return path === undefined ? [] : [{ path, score }];
  });
}

interface KnownRows {
  paths: ReadonlyMap<number, string>;
  /** Of conversations. */
  chats: ReadonlySet<number>;
  /** Of all that Kivo never sees as a source, conversations among them. */
  hidden: ReadonlySet<number>;
}

const knownRows = new WeakMap<SemanticManifest, KnownRows>();

/** Made once for each state of the index: each search would take as long for it as for the rest. */
function rowsOf(manifest: SemanticManifest): KnownRows {
  const known = knownRows.get(manifest);
  if (known) return known;
  const paths = rowToPathMap(manifest);
  const rowsWith = (isWanted: (path: string) => boolean) =>
    new Set([...paths].flatMap(([row, path]) => (isWanted(path) ? [row] : [])));
  const rows = { paths, chats: rowsWith(isChatPath), hidden: rowsWith(isKivoBlindPath) };
  knownRows.set(manifest, rows);
  return rows;
}
