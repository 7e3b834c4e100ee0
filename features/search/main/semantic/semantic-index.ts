// The index of meanings of one vault: built whole when the user wants it, then kept up note by note.

import { lstat } from 'node:fs/promises';
import { diagLog } from '#base/main/diag-log.ts';
import type { IndexAnswer } from '#contract/channels/semantic.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { toVaultRel } from '#vault/common/paths/vault-path.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import {
  applyDelete,
  applyMove,
  applyUpsert,
  diffManifest,
  draftOf,
  emptyManifest,
  movedNotes,
} from '../../common/semantic-core.ts';
import { deviceBudget } from '../device/budgets.ts';
import { briefReason } from '../embed/brief-reason.ts';
import { resolveModel } from '../embed/models.ts';
import { watchingLoop } from './loop-probe.ts';
import { readNoteText } from './note-text.ts';
import {
  embedBatch,
  type FeatureExtractor,
  loadExtractor,
  memoryText,
  noteSemanticError,
} from './runtime.ts';
import { readIndex, type SemanticIndex, writeIndex } from './store.ts';

/** The vectors of so many take 30 MB. */
const MAX_NOTES = 20_000;
/** More than that are embedded only when the user agrees. */
const REBUILD_CONFIRM_NOTES = 1000;
const REBUILD_EST_MS_PER_NOTE = 40;
const REBUILD_LOG_EVERY_BATCHES = 25;
/** Rows for coming notes, so that the vectors need not be copied for each. */
const SPARE_ROWS = 256;

export interface SemanticIndexOptions {
  vaultRoot: string;
  /** Every note that people see, with its time in milliseconds. */
  listNotes(): Promise<Iterable<readonly [path: string, mtime: number]>>;
}

export type SemanticNotes = ReturnType<typeof createSemanticIndex>;

/** `rebuild` and `update` must not run side by side; whoever searches never waits for them. */
export function createSemanticIndex({ vaultRoot, listNotes }: SemanticIndexOptions) {
  let index: SemanticIndex | undefined;
  let reading: Promise<void> | undefined;
  const progress = { state: 'idle' as 'idle' | 'building', done: 0, total: 0 };

  /** The index as it is now; the files are read at the first question. */
  async function current(): Promise<SemanticIndex | undefined> {
    reading ??= (async () => {
      const model = resolveModel();
      const found = model && (await readIndex(vaultRoot, model));
      index ??= found ?? undefined;
    })();
    await reading;
    return index;
  }

  async function currentNotes(): Promise<Map<string, number>> {
    const notes = [...(await listNotes())].filter(([path]) => isIndexed(path));
    return new Map(notes.slice(0, MAX_NOTES));
  }

  /** Only these paths can have changed or gone. */
  async function withLookAt(
    paths: readonly unknown[],
    known: Iterable<readonly [path: string, mtime: number]>,
  ): Promise<Map<string, number>> {
    const notes = new Map(known);
    for (const sent of new Set(paths)) {
      if (typeof sent !== 'string' || !isMd(sent)) continue;
      const path = toVaultRel(sent);
      const mtime = isIndexed(path) ? await mtimeOf(path) : null;
      if (mtime === null) notes.delete(path);
      else if (mtime !== undefined) notes.set(path, mtime);
    }
    return notes;
  }

  /** Null when there is no such note; undefined when the path leads out of the vault. */
  async function mtimeOf(path: string): Promise<number | null | undefined> {
    let place: string;
    try {
      place = safeVaultPath(vaultRoot, path);
    } catch {
      return undefined;
    }
    const found = await lstat(place).catch(() => null);
    return found?.isFile() ? Math.round(found.mtimeMs) : null;
  }

  /** Gives the notes their vectors in the draft; answers how many were still there. */
  async function embedNotes(
    { manifest, matrix }: SemanticIndex,
    notes: readonly (readonly [path: string, mtime: number])[],
    extractor: FeatureExtractor,
    isRebuild: boolean,
  ): Promise<number> {
    Object.assign(progress, { state: 'building', done: 0, total: notes.length });
    let embedded = 0;
    for (let batches = 1; progress.done < notes.length; batches++) {
      const { embedBatch: size, embedPauseMs } = deviceBudget(); // the machine may run on its battery by now
      const batch = notes.slice(progress.done, progress.done + size);
      const texts = await Promise.all(batch.map(([path]) => readNoteText(vaultRoot, path)));
      const found = batch.filter((_note, place) => texts[place] !== null);
      if (found.length > 0) {
        const vectors = await embedBatch(
          extractor,
          texts.filter((text) => text !== null),
        );
        for (const [place, [path, mtime]] of found.entries()) {
          const row = applyUpsert(manifest, path, mtime);
          const { dim } = manifest;
          matrix.set(vectors.subarray(place * dim, (place + 1) * dim), row * dim);
        }
      }
      embedded += found.length;
      progress.done += batch.length;
      if (isRebuild && batches % REBUILD_LOG_EVERY_BATCHES === 0) {
        diagLog('semantic', `progression ${progress.done}/${notes.length} — ${memoryText()}`);
      }
      await new Promise((resolve) => setTimeout(resolve, isRebuild ? embedPauseMs : 0));
    }
    return embedded;
  }

  async function adopt(next: SemanticIndex): Promise<void> {
    next.manifest.builtAt = Date.now();
    index = next;
    await writeIndex(vaultRoot, next);
    noteSemanticError(null);
  }

  /** Runs what may fail half-way; then the index is as it was. */
  async function attempt(
    name: 'rebuild' | 'delta',
    work: (elapsed: () => number) => Promise<IndexAnswer>,
  ): Promise<IndexAnswer> {
    const start = performance.now();
    const elapsed = () => Math.round(performance.now() - start);
    try {
      return await watchingLoop(() => work(elapsed));
    } catch (error) {
      const text = `${name} échoué : ${briefReason(error)}`;
      noteSemanticError(text);
      diagLog('semantic', `${text} (après ${elapsed()} ms) — ${memoryText()}`);
      return { ok: false, reason: 'error', elapsedMs: elapsed() };
    } finally {
      Object.assign(progress, { state: 'idle', done: 0, total: 0 });
    }
  }

  /** Every note anew. `force` when the user has agreed to a large vault. */
  async function rebuild(force: boolean): Promise<IndexAnswer> {
    const model = resolveModel();
    if (!model) return { ok: false, reason: 'model-missing' };
    return attempt('rebuild', async (elapsed) => {
      const notes = [...(await currentNotes())];
      if (!force && notes.length > REBUILD_CONFIRM_NOTES) return askFirst('rebuild', notes.length);
      const extractor = await loadExtractor();
      if (!extractor) return { ok: false, reason: 'runtime-failed' };
      diagLog('semantic', `rebuild démarré : ${notes.length} notes — ${memoryText()}`);
      const next: SemanticIndex = {
        manifest: emptyManifest(model.id, model.dim),
        matrix: new Float32Array(notes.length * model.dim),
      };
      const indexed = await embedNotes(next, notes, extractor, true);
      await adopt(next);
      const elapsedMs = elapsed();
      diagLog(
        'semantic',
        `rebuild terminé : ${indexed} notes en ${elapsedMs} ms — ${memoryText()}`,
      );
      return { ok: true, indexed, total: indexed, elapsedMs };
    });
  }

  /** What changed since the last time, among these paths or everywhere. */
  async function update(paths?: readonly unknown[]): Promise<IndexAnswer> {
    if (!resolveModel()) return { ok: false, reason: 'model-missing' };
    const before = await current();
    if (!before) return rebuild(false);
    return attempt('delta', async (elapsed) => {
      const { entries } = before.manifest;
      const known = Object.entries(entries).map(([path, { mtime }]) => [path, mtime] as const);
      const notes = paths?.length ? await withLookAt(paths, known) : await currentNotes();
      const changes = diffManifest(notes, before.manifest);
      const { toDelete } = changes;
      if (changes.toEmbed.length + toDelete.length === 0) {
        return { ok: true, indexed: 0, deleted: 0, elapsedMs: elapsed() };
      }
      const moves = movedNotes(changes, notes, before.manifest);
      const toEmbed = changes.toEmbed.filter((path) => !moves.has(path));
      if (toEmbed.length > REBUILD_CONFIRM_NOTES) return askFirst('delta massif', toEmbed.length);
      const manifest = draftOf(before.manifest);
      for (const [to, from] of moves) applyMove(manifest, from, to);
      for (const path of toDelete) applyDelete(manifest, path);
      const newcomers = toEmbed.filter((path) => !manifest.entries[path]).length;
      const rows = manifest.rows + Math.max(0, newcomers - manifest.freeRows.length);
      const next = { manifest, matrix: withRoomFor(rows * manifest.dim, before.matrix) };
      let indexed = moves.size;
      if (toEmbed.length > 0) {
        const extractor = await loadExtractor();
        if (!extractor) return { ok: false, reason: 'runtime-failed' };
        const timed = toEmbed.map((path) => [path, notes.get(path)!] as const);
        indexed += await embedNotes(next, timed, extractor, false);
      }
      await adopt(next);
      return { ok: true, indexed, deleted: toDelete.length, elapsedMs: elapsed() };
    });

    function withRoomFor(length: number, matrix: Float32Array): Float32Array {
      if (length <= matrix.length) return matrix;
      const larger = new Float32Array(length + SPARE_ROWS * before!.manifest.dim);
      larger.set(matrix);
      return larger;
    }
  }

  return { current, progress: progress as Readonly<typeof progress>, rebuild, update };
}

/** Derived files would only repeat the notes. */
function isIndexed(path: string): boolean {
  return isMd(path) && !isIndexInfra(path);
}

function askFirst(what: string, total: number): IndexAnswer {
  const estimatedMs = total * REBUILD_EST_MS_PER_NOTE;
  const seconds = Math.round(estimatedMs / 1000);
  diagLog(
    'semantic',
    `${what} différé (needs-confirm) : ${total} notes > ${REBUILD_CONFIRM_NOTES}, estimation ~${seconds} s`,
  );
  return { ok: false, reason: 'needs-confirm', total, estimatedMs };
}
