// The local memory of a vault's changes, outside the vault: one record for each action.

import { createHash } from 'node:crypto';
import { realpathSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { isUlid, ulid, ulidTime } from '#base/common/ulid.ts';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { CHAT_TOOL } from '../../common/chat-note.ts';
import { blockedBy, codeOf, fail, registryBlocked } from '../../common/registry/refusals.ts';
import {
  isBackgroundActor,
  LINKER,
  REORG,
  type WriteContext,
} from '../../common/registry/write-context.ts';
import type { WriteAction } from '../../common/registry/write-event.ts';
import { isInside } from '../safe-path.ts';
import { atomicBytes } from './atomic-bytes.ts';
import { disk } from './disk.ts';
import { parseObject } from './parse-object.ts';
import { attachFiles, readRecordText, recordChunks } from './record-file.ts';
import type { RegistrySnapshot } from './snapshot.ts';

const RECORD_STATES = ['prepared', 'committed', 'undone', 'failed'] as const;

export interface UndoRecord {
  v: 1;
  id: string;
  ts: number;
  action: WriteAction;
  /** The first of the paths. */
  target: string;
  context: WriteContext;
  /** One for each path, as it was. */
  before: RegistrySnapshot[];
  /** One for each path, as planned. */
  intended: RegistrySnapshot[];
  /** What was found after the change; empty until then. */
  after: { path: string; hash: string | null }[];
  /** Folders that the action had to make, deepest first. */
  createdParents: string[];
  state: (typeof RECORD_STATES)[number];
  undoOf?: string;
  /** A move of a large folder, without a copy: its states say only what stands where. */
  isUnread?: boolean;
  /** Paths where another program's bytes were found and left. */
  untouched?: string[];
}

const UNDO_MAX_ACTIONS = 200;
const UNDO_MAX_BYTES = 256 * 1024 * 1024;
const SYSTEM_UNDO_MAX_ACTIONS = 200;
const SYSTEM_UNDO_MAX_BYTES = 64 * 1024 * 1024;
export const UNDO_MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;
/** What a pause counts at most: nobody can tell a long absence from a clock that runs ahead. */
const LONGEST_PAUSE_MS = 24 * 60 * 60 * 1000;
/** Every start reads all records before the first change: one after the other, thousands take seconds. */
const READ_AT_ONCE = 32;
export const RECORD_FILE = /^[0-9A-HJKMNP-TV-Z]{26}\.json$/;

/** `path` with every link resolved; for what does not exist, its nearest folder that does. */
export function physicalPath(path: string): string {
  const absolute = resolve(path);
  try {
    return realpathSync.native(absolute);
  } catch (error) {
    const parent = dirname(absolute);
    if (!isMissingPath(error) || parent === absolute) throw error;
    return join(physicalPath(parent), basename(absolute));
  }
}

export class UndoStore {
  readonly folder: string;
  readonly #root: string;
  /** Without the bytes of files; absent until the store was read. */
  #records: Map<string, UndoRecord> | undefined;
  readonly #sizes = new Map<string, number>();
  #hasFolder = false;

  constructor(root: string, userData: string) {
    this.#root = root;
    const vault = physicalPath(root);
    const data = physicalPath(userData);
    if (isInside(vault, data)) fail('UNDO_STORE_IN_VAULT');
    this.folder = join(data, 'write-undo', createHash('sha256').update(vault).digest('hex'));
    this.localPath();
  }

  /** Path of a file of the store, or of the store; refuses to follow a link or enter the vault. */
  localPath(name = ''): string {
    const path = join(this.folder, name);
    const physical = physicalPath(path);
    if (isInside(physicalPath(this.#root), physical)) fail('UNDO_STORE_IN_VAULT');
    if (physical !== path) fail('UNDO_STORE_ALIAS');
    return path;
  }

  recordPath(id: string): string {
    if (!isUlid(id)) fail('UNDO_NOT_FOUND');
    return this.localPath(`${id}.json`);
  }

  async createFolder(): Promise<void> {
    await disk.mkdir(this.folder, { recursive: true, mode: 0o700 });
    this.#hasFolder = true;
  }

  async list(): Promise<string[]> {
    try {
      return await disk.readdir(this.localPath());
    } catch (error) {
      if (codeOf(error) === 'ENOENT') return [];
      return blockedBy('local_store_corrupt')(error);
    }
  }

  /** Comes after all ids of the store, also when the clock was set back since. */
  async nextId(now: number): Promise<string> {
    const [newest] = await this.records();
    return ulid(newest ? Math.max(now, ulidTime(newest.id) + 1) : now);
  }

  /** The last one first, whatever the clock said. Without the bytes of their files: see `load`. */
  async records(): Promise<UndoRecord[]> {
    this.#records ??= await this.#readAll();
    return [...this.#records.values()].sort((a, b) => (a.id < b.id ? 1 : -1));
  }

  async load(id: string): Promise<UndoRecord> {
    return (await this.#read(id, true)) ?? fail('UNDO_NOT_FOUND');
  }

  async persist(record: UndoRecord): Promise<void> {
    const path = this.recordPath(record.id);
    let size = 0;
    function* measured() {
      for (const chunk of recordChunks(record)) {
        size += Buffer.byteLength(chunk);
        if (size > UNDO_MAX_BYTES) fail('UNDO_TOO_LARGE');
        yield chunk;
      }
    }
    if (!this.#hasFolder) await this.createFolder();
    await atomicBytes(path, measured());
    this.#sizes.set(record.id, size);
    this.#records?.set(record.id, attachFiles(record, undefined));
  }

  /** Writes the record again with another state; its files stay as they are. */
  async change(id: string, change: Partial<UndoRecord>): Promise<void> {
    await this.persist({ ...(await this.load(id)), ...change });
  }

  /** Deletes what lies outside the windows of time, number and size. Open actions always stay. */
  async prune(now: number): Promise<void> {
    const person = { count: 0, bytes: 0, maxCount: UNDO_MAX_ACTIONS, maxBytes: UNDO_MAX_BYTES };
    const background = {
      ...person,
      maxCount: SYSTEM_UNDO_MAX_ACTIONS,
      maxBytes: SYSTEM_UNDO_MAX_BYTES,
    };
    const kivo = { ...person };
    const order = { ...background };
    const links = { ...person, maxCount: Number.POSITIVE_INFINITY };
    let age = 0;
    let later = now;
    const savedChats = new Set<string>();
    for (const { id, ts, state, context, target } of await this.records()) {
      age += Math.min(Math.max(0, later - ts), LONGEST_PAUSE_MS);
      later = ts;
      if (state === 'prepared') continue;
      // Background writes have a window of their own, and never push out what people did.
      let window = isBackgroundActor(context.actor) ? background : person;
      // A book that Kivo reads gives hundreds of notes.
      if (context.actor === 'kivo') window = kivo;
      // Nor does a vault put in order, which has a way back of its own.
      if (context.tool === REORG) window = order;
      // A renamed folder may have thousands of links: it takes all of them back with it.
      if (context.tool === LINKER) window = links;
      const size = this.#sizes.get(id) ?? (await disk.stat(this.recordPath(id))).size;
      const isFull = window.count === window.maxCount || window.bytes + size > window.maxBytes;
      // Each save of a conversation holds what was said before: the last one is enough.
      const isChat =
        context.tool === CHAT_TOOL && context.actor === 'kivo' && state === 'committed';
      const isOutdone = isChat && savedChats.has(target);
      if (isChat) savedChats.add(target);
      if (isFull || isOutdone || age > UNDO_MAX_AGE_MS) {
        await this.remove(id);
      } else {
        window.count += 1;
        window.bytes += size;
      }
    }
  }

  async remove(id: string): Promise<void> {
    await disk.rm(this.recordPath(id), { force: true });
    this.#records?.delete(id);
    this.#sizes.delete(id);
  }

  /** The next reader goes back to the disk. */
  forget(): void {
    this.#records = undefined;
  }

  /** The folder was moved away with all it held. */
  startAnew(): void {
    this.forget();
    this.#sizes.clear();
    this.#hasFolder = false;
  }

  async #readAll(): Promise<Map<string, UndoRecord>> {
    const records = new Map<string, UndoRecord>();
    const names = (await this.list()).filter((name) => RECORD_FILE.test(name));
    const ids = names.map((name) => name.slice(0, -'.json'.length));
    for (let at = 0; at < ids.length; at += READ_AT_ONCE) {
      const batch = ids.slice(at, at + READ_AT_ONCE).map((id) => this.#read(id, false));
      for (const record of await Promise.all(batch)) if (record) records.set(record.id, record);
    }
    return records;
  }

  /** Undefined for a record of another version, which is left alone. */
  async #read(id: string, keepData: boolean): Promise<UndoRecord | undefined> {
    const path = this.recordPath(id);
    const { text, files, size } = await readRecordText(path, keepData).catch(
      blockedBy('local_store_corrupt'),
    );
    const record = parseObject(text) ?? registryBlocked('local_store_corrupt');
    if (record.v !== 1) return undefined;
    if (!isUndoRecord(record, basename(path))) registryBlocked('local_store_corrupt');
    this.#sizes.set(id, size);
    return attachFiles(record, keepData ? files : undefined);
  }
}

/** The record of an action that failed; `untouched` are the paths where others' bytes were found. */
export function failedRecord(record: UndoRecord, untouched: string[]): UndoRecord {
  if (untouched.length > 0) return { ...record, state: 'failed', untouched };
  // All of it still stands in the vault. On a full disk, a copy would leave no room to save anything.
  const kept = record.action === 'note_deleted' ? attachFiles(record, undefined) : record;
  return { ...kept, state: 'failed' };
}

function isUndoRecord(value: unknown, fileName: string): value is UndoRecord {
  const record = value as Record<keyof UndoRecord, unknown>;
  const context = record.context as Partial<WriteContext> | null | undefined;
  return (
    record.v === 1 &&
    typeof record.id === 'string' &&
    fileName === `${record.id}.json` &&
    typeof record.ts === 'number' &&
    typeof record.action === 'string' &&
    typeof record.target === 'string' &&
    typeof context?.actor === 'string' &&
    typeof context.tool === 'string' &&
    areSnapshots(record.before) &&
    areSnapshots(record.intended) &&
    Array.isArray(record.after) &&
    Array.isArray(record.createdParents) &&
    RECORD_STATES.some((state) => state === record.state)
  );
}

function areSnapshots(value: unknown): boolean {
  return (
    Array.isArray(value) &&
    value.every(
      (snapshot: { entries?: { path?: unknown }[] } | null) =>
        Array.isArray(snapshot?.entries) && typeof snapshot.entries[0]?.path === 'string',
    )
  );
}
