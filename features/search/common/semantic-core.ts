// The bookkeeping of the index of meanings: which note has which row of numbers, and which is closest.

import { isRecord } from '#base/common/records.ts';
import { baseName } from '#vault/common/paths/entries.ts';

export interface SemanticManifest {
  /** Which model made the vectors: those of another cannot be compared. */
  model: string;
  /** Numbers in each vector. */
  dim: number;
  /** Rows in the file of vectors, the free ones included. */
  rows: number;
  /** By path. */
  entries: Record<string, { row: number; mtime: number }>;
  /** Rows of notes that are gone, used again before the file grows. */
  freeRows: number[];
  /** In milliseconds since the epoch. */
  builtAt: number;
  /** Checksum of the vectors. */
  sum?: number;
}

export interface RowHit {
  row: number;
  score: number;
}

export function emptyManifest(model: string, dim: number): SemanticManifest {
  return { model, dim, rows: 0, entries: {}, freeRows: [], builtAt: 0 };
}

/** A copy to work on: whoever searches goes on with the old one. */
export function draftOf(manifest: SemanticManifest): SemanticManifest {
  const { entries, freeRows } = manifest;
  return { ...manifest, entries: { ...entries }, freeRows: [...freeRows] };
}

/** Whether a stored manifest is whole and was made by this model. */
export function manifestCompatible(
  value: unknown,
  model: string,
  dim: number,
): value is SemanticManifest {
  if (!isRecord(value) || value.model !== model || value.dim !== dim) return false;
  const { rows, entries, freeRows, builtAt } = value;
  const isCount = (count: unknown) => Number.isInteger(count) && (count as number) >= 0;
  if (!isCount(rows) || !isCount(builtAt) || !isRecord(entries) || !Array.isArray(freeRows)) {
    return false;
  }
  const isRow = (row: unknown) => isCount(row) && (row as number) < (rows as number);
  const isEntry = (entry: unknown) =>
    isRecord(entry) && isRow(entry.row) && typeof entry.mtime === 'number';
  return Object.values(entries).every(isEntry) && freeRows.every(isRow);
}

/** Gives the note a row of its own in the draft, the one it had if it had one. */
export function applyUpsert(draft: SemanticManifest, path: string, mtime: number): number {
  const row = draft.entries[path]?.row ?? draft.freeRows.pop() ?? draft.rows++;
  draft.entries[path] = { row, mtime };
  return row;
}

export function applyDelete(draft: SemanticManifest, path: string): void {
  const entry = draft.entries[path];
  if (!entry) return;
  draft.freeRows.push(entry.row);
  delete draft.entries[path];
}

/** `current` is the time of every note that there is. */
export function diffManifest(
  current: ReadonlyMap<string, number>,
  { entries }: SemanticManifest,
): { toEmbed: string[]; toDelete: string[] } {
  const toEmbed = [...current].flatMap(([path, mtime]) =>
    entries[path]?.mtime === mtime ? [] : [path],
  );
  return { toEmbed, toDelete: Object.keys(entries).filter((path) => !current.has(path)) };
}

/**
 * Notes that only lie elsewhere now: from each new path to the old one. What the model read of them is
 * the same, so a folder can move without being read again.
 */
export function movedNotes(
  { toEmbed, toDelete }: ReturnType<typeof diffManifest>,
  current: ReadonlyMap<string, number>,
  { entries }: SemanticManifest,
): Map<string, string> {
  const marked = (paths: readonly string[], mtimeOf: (path: string) => number) =>
    Map.groupBy(paths, (path) => `${mtimeOf(path)} ${baseName(path)}`);
  const gone = marked(toDelete, (path) => entries[path]!.mtime);
  const moves = new Map<string, string>();
  for (const [mark, found] of marked(toEmbed, (path) => current.get(path)!)) {
    const [from, ...others] = gone.get(mark) ?? [];
    if (from !== undefined && others.length + found.length === 1) moves.set(found[0]!, from);
  }
  return moves;
}

/** The note keeps its row; what lay at its new place is gone. */
export function applyMove(draft: SemanticManifest, from: string, to: string): void {
  applyDelete(draft, to);
  draft.entries[to] = draft.entries[from]!;
  delete draft.entries[from];
}

export function rowToPathMap({ entries }: SemanticManifest): Map<number, string> {
  return new Map(Object.entries(entries).map(([path, { row }]) => [row, path]));
}

export interface TopChoices {
  /** Hits at most. */
  count: number;
  skipRows?: ReadonlySet<number>;
  /** Defaults to any score. */
  minScore?: number;
}

/** The rows closest to the question, the best first. All vectors have the length 1. */
export function dotTopK(
  query: Float32Array,
  matrix: Float32Array,
  { count, skipRows, minScore = Number.NEGATIVE_INFINITY }: TopChoices,
): RowHit[] {
  const dim = query.length;
  const best: RowHit[] = [];
  let least = minScore;
  for (let row = 0; row < matrix.length / dim; row++) {
    const score = dotProduct(query, matrix, row * dim);
    if (!(score >= least) || skipRows?.has(row)) continue;
    const place = best.findIndex((hit) => hit.score < score);
    best.splice(place === -1 ? best.length : place, 0, { row, score });
    if (best.length > count) best.pop();
    if (best.length >= count) least = Math.max(least, best.at(-1)!.score);
  }
  return best;
}

/** A function of its own is compiled well: within the loop above it takes five times as long. */
function dotProduct(query: Float32Array, matrix: Float32Array, from: number): number {
  let sum = 0;
  for (let at = 0; at < query.length; at++) sum += query[at]! * matrix[from + at]!;
  return sum;
}

/** Notes and memories in one list. Of two that are equally close, the note comes first. */
export function mergeRankedHits<Hit extends { score: number }>(
  notes: readonly Hit[],
  memories: readonly Hit[],
  count: number,
): Hit[] {
  return [...notes, ...memories].sort((a, b) => b.score - a.score).slice(0, count);
}
