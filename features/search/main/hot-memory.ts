// The assistant's memory of the day: two small files beside the notes, found by the search for meaning.
// Whatever is in doubt counts as forgotten.

import { readFile } from 'node:fs/promises';
import { crc32 } from 'node:zlib';
import { recordOf } from '#base/common/records.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { createQueue } from '#base/main/queue.ts';
import { onSettingsReset, onSettingsSaved } from '#base/main/settings/settings.ts';
import type { HotRecordAnswer, HotRecordInput, SemanticHit } from '#contract/channels/semantic.ts';
import { systemWriteContext } from '#vault/common/registry/write-context.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry, writeSystemVaultFile } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { dotTopK } from '../common/semantic-core.ts';
import {
  composeHotText,
  HOT_MAX_CHARS,
  HOT_MAX_ENTRIES,
  HOT_TTL_MS,
  type HotStore,
  hotCharCount,
  hotKindOf,
  hotPath,
  isHotStore,
  makeHotId,
  survivingPlaces,
} from './hot-memory-core.ts';
import { isHotMemoryEnabled } from './semantic/switches.ts';

const MANIFEST = '.orvane/hot.json';
const VECTORS = '.orvane/hot.bin';
const FILES = [MANIFEST, VECTORS, `${MANIFEST}.tmp`, `${VECTORS}.tmp`];
/** Follow-up questions reach it in other words; another subject never does. */
const HOT_MIN_SCORE = 0.35;
const HOT_MAX_HITS = 3;

interface Memory {
  store: HotStore;
  /** A row for each entry. */
  matrix: Float32Array;
}

export interface HotMemoryOptions {
  vaultRoot: string;
  embedTexts(
    texts: readonly string[],
  ): Promise<{ vectors: Float32Array[]; model: string; dim: number } | null>;
}

let vaultRoot = '';
let memory: Memory | undefined;
let lastEntry = 0;
/** How often everything was forgotten: what was still on its way then must not come back. */
let purges = 0;
let isPurgedSinceOff = false;
const enqueue = createQueue();

export function registerHotMemoryHandlers(options: HotMemoryOptions): void {
  vaultRoot = options.vaultRoot;
  onSettingsReset(purgeHotAll);
  onSettingsSaved(() => void isOpen()); // switched off, it forgets at once

  handleRegisteredWrite('hot:record', (_event, input) =>
    record(recordOf(input), options.embedTexts),
  );
  handleRegisteredWrite('hot:purge', async () => {
    await purgeHotAll();
    return { ok: true };
  });
  handleTrusted('hot:status', async () => {
    const enabled = await isOpen();
    const entries = memory?.store.entries ?? [];
    return {
      enabled,
      entries: entries.length,
      chars: hotCharCount(entries),
      oldestAt: entries[0]?.at ?? 0,
      newestAt: entries.at(-1)?.at ?? 0,
      ttlMs: HOT_TTL_MS,
      maxEntries: HOT_MAX_ENTRIES,
      maxChars: HOT_MAX_CHARS,
    };
  });
}

/** What is remembered and close to the question, the best first. */
export async function hotSearch({
  vector,
  count,
  model,
}: {
  vector: Float32Array;
  count: number;
  model: string;
}): Promise<SemanticHit[]> {
  const held = await recall(model, vector.length);
  if (!held) return [];
  const choices = { count: Math.min(count, HOT_MAX_HITS), minScore: HOT_MIN_SCORE };
  return dotTopK(vector, held.matrix, choices).map(({ row, score }) => {
    const { id, text, at, kind } = held.store.entries[row]!;
    return { path: hotPath(id), score, source: 'hot', text, at, kind };
  });
}

/** Whether a search could find anything remembered. Needs no model. */
export async function hotHasEntries(model: string, dim: number): Promise<boolean> {
  return (await recall(model, dim)) !== undefined;
}

/** Forgets everything, the files included. */
async function purgeHotAll(): Promise<void> {
  purges++;
  memory = undefined;
  await enqueue(async () => {
    memory = undefined;
    const registry = getWriteRegistry(vaultRoot);
    for (const path of FILES) {
      const context = systemWriteContext('hot-memory', [path]);
      await registry.purgeHotCache(path, context).catch(() => {}); // the others go all the same
    }
  });
}

/** Whether the user lets it remember. Once switched off, it forgets what it had. */
async function isOpen(): Promise<boolean> {
  const isOn = await isHotMemoryEnabled();
  if (!isOn && !isPurgedSinceOff) purgeHotAll().catch(() => {});
  isPurgedSinceOff = !isOn;
  return isOn;
}

async function record(
  input: HotRecordInput,
  embedTexts: HotMemoryOptions['embedTexts'],
): Promise<HotRecordAnswer> {
  const disabled = { ok: false, reason: 'disabled' } as const;
  if (!(await isOpen())) return disabled;
  const kind = hotKindOf(input.kind);
  const text = composeHotText(kind, input);
  if (text === '') return { ok: false, reason: 'empty' };
  const before = purges;
  const embedded = await embedTexts([text]);
  if (!embedded) return { ok: false, reason: 'model-missing' };
  const { model, dim, vectors } = embedded;
  return enqueue(async () => {
    if (!(await isOpen()) || purges !== before) return disabled;
    try {
      const { store, matrix } = await held(model, dim);
      const at = Date.now();
      const entry = { id: makeHotId(at, lastEntry++), kind, text, at };
      const grown = new Float32Array(matrix.length + dim);
      grown.set(matrix);
      grown.set(vectors[0]!, matrix.length);
      const entries = [...store.entries, entry];
      memory = withoutOld({ store: { ...store, entries }, matrix: grown });
      await save(memory);
      return { ok: true, entries: memory.store.entries.length };
    } catch (error) {
      console.warn('[hot-memory]', error);
      memory = undefined; // the disk is asked again
      return { ok: false, reason: 'error' };
    }
  });
}

/** What is still remembered; undefined when that is nothing. */
async function recall(model: string, dim: number): Promise<Memory | undefined> {
  if (!(await isOpen())) return undefined;
  const before = purges;
  const found = await held(model, dim);
  if (purges !== before) return undefined;
  const fresh = withoutOld(found);
  memory = fresh;
  if (fresh !== found) {
    // A search never waits for the disk.
    enqueue(async () => memory && save(memory)).catch(() => {});
  }
  return fresh.store.entries.length > 0 ? fresh : undefined;
}

/** The memory for this model, from the disk if need be. What another model made is of no use. */
async function held(model: string, dim: number): Promise<Memory> {
  if (memory?.store.model === model && memory.store.dim === dim) return memory;
  const nothing: Memory = {
    store: { version: 1, model, dim, entries: [] },
    matrix: new Float32Array(0),
  };
  try {
    const store: unknown = JSON.parse(await readFile(safeVaultPath(vaultRoot, MANIFEST), 'utf8'));
    if (!isHotStore(store, model, dim)) return nothing;
    const bytes = await readFile(safeVaultPath(vaultRoot, VECTORS));
    const isWhole = bytes.length === store.entries.length * dim * Float32Array.BYTES_PER_ELEMENT;
    if (!isWhole || (store.sum !== undefined && store.sum !== crc32(bytes))) return nothing;
    return { store, matrix: new Float32Array(new Uint8Array(bytes).buffer) };
  } catch {
    return nothing; // the usual case at first
  }
}

/** The same object when nothing has to go. */
function withoutOld(full: Memory): Memory {
  const { store, matrix } = full;
  const places = survivingPlaces(store.entries, Date.now());
  if (places.length === store.entries.length) return full;
  const kept = new Float32Array(places.length * store.dim);
  for (const [row, place] of places.entries()) {
    kept.set(matrix.subarray(place * store.dim, (place + 1) * store.dim), row * store.dim);
  }
  const entries = places.map((place) => store.entries[place]!);
  return { store: { ...store, entries }, matrix: kept };
}

/** The sum tells two files that a crash has parted. */
async function save({ store, matrix }: Memory): Promise<void> {
  const bytes = new Uint8Array(matrix.buffer);
  const write = (path: string, data: string | Uint8Array) =>
    writeSystemVaultFile(vaultRoot, safeVaultPath(vaultRoot, path), data, 'hot-memory');
  await write(VECTORS, bytes);
  await write(MANIFEST, JSON.stringify({ ...store, sum: crc32(bytes) }));
}
