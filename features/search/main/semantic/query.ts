// What is close in meaning: to a question, or to a note. Never waits for the index to be built.

import type { SemanticHit, SemanticStatus } from '#contract/channels/semantic.ts';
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

/** Notes and memories of the day, the best first. */
export async function searchByMeaning(
  notes: SemanticNotes,
  query: unknown,
  count: number,
): Promise<SemanticHit[]> {
  const model = resolveModel();
  if (typeof query !== 'string' || query.trim() === '' || !model) return [];
  // The model takes several hundred megabytes: not for a search in nothing.
  if (!(await notes.current()) && !(await hotHasEntries(model.id, model.dim))) return [];
  const extractor = await loadExtractor();
  if (!extractor) return [];
  try {
    const vector = await embedBatch(extractor, [query.trim()]);
    const index = await notes.current();
    const found = index ? closestNotes(index, vector, count) : [];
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
  return closestNotes(index, index.matrix.slice(row * dim, (row + 1) * dim), count, row);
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
  ownRow?: number,
): SemanticHit[] {
  const skipRows = new Set(manifest.freeRows);
  if (ownRow !== undefined) skipRows.add(ownRow);
  const rows = matrix.subarray(0, manifest.rows * manifest.dim);
  const paths = pathsOfRows(manifest);
  return dotTopK(vector, rows, { count, skipRows }).flatMap(({ row, score }) => {
    const path = paths.get(row);
    return path === undefined ? [] : [{ path, score }];
  });
}

const knownPaths = new WeakMap<SemanticManifest, ReadonlyMap<number, string>>();

/** Made once for each state of the index: each search would take as long for it as for the rest. */
function pathsOfRows(manifest: SemanticManifest): ReadonlyMap<number, string> {
  const paths = knownPaths.get(manifest) ?? rowToPathMap(manifest);
  knownPaths.set(manifest, paths);
  return paths;
}
