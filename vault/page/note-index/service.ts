// Keeps the index of all notes current, with its two copies in the vault: a cache for the next start
// and a table of contents for people.

import { createDeadline, createDelay } from '#base/page/delay.ts';
import { createSlices } from '#base/page/slices.ts';
import type { Language } from '#contract/texts/languages.ts';
import { frontmatterBody } from '../../common/header/frontmatter.ts';
import { renderIndexNote } from '../../common/note-index/contents-note.ts';
import {
  applyIndexDelta,
  computeIndexDelta,
  type ReadNote,
} from '../../common/note-index/delta.ts';
import type { NoteIndexEntry } from '../../common/note-index/entry.ts';
import { buildNoteIndexEntry } from '../../common/note-index/entry.ts';
import {
  carryOverSummaries,
  indexEntryAt,
  isGeneratedIndexNote,
  manifestOf,
  type NoteIndexManifest,
  type ScannedNote,
  withSummaries,
} from '../../common/note-index/model.ts';
import { isMd } from '../../common/paths/entries.ts';
import { isIndexInfra, isKivoBlindPath } from '../../common/paths/index-infra.ts';
import { isStarterOrTemplatePath } from '../../common/young-vault.ts';
import { createManifestJson } from './manifest-json.ts';

/** Null when nobody can be asked: the rest waits for the next change of the vault. */
export type Summarize = (
  entry: NoteIndexEntry,
  text: string,
  language: Language,
) => Promise<{ ok: boolean; text?: string } | null | undefined>;

export interface IndexedNotes {
  /** The text of each, or its entry where that was built already. */
  notes: readonly (ScannedNote | NoteIndexEntry)[];
  /** The copy in the vault says just the same. */
  isKept?: boolean | undefined;
}

export interface VaultIndexDependencies {
  /** Looks at every note. */
  scanIndex(): Promise<IndexedNotes>;
  readNote(path: string): Promise<string | null>;
  writeSidecar(json: Blob | string): Promise<unknown>;
  readIndexNote(): Promise<string | null>;
  /** Over what was found there; null when there was none. */
  writeIndexNote(text: string, found: string | null): Promise<unknown>;
  /** Without it no note is summarised. */
  summarize?: Summarize | undefined;
  /** Whether a model may still be asked. Defaults to always. */
  budgetOk?(): boolean;
  /** Whether it may read the next few notes; may take its time. Defaults to always. */
  mayRead?(): Promise<boolean>;
  /** Of the table of contents and the summaries. Defaults to French. */
  lang?(): Language;
  vaultName?(): string | undefined;
  now?(): number;
  log?(line: string): void;
}

export type VaultIndexService = ReturnType<typeof createVaultIndexService>;

const INDEX_SIDECAR_DEBOUNCE_MS = 800;
/** The copy of an index of more notes weighs megabytes, and a cloud folder sends all of them on. */
const LARGE_INDEX = 1000;
/** From a change of a large index to its copy, which takes along what changed since. */
const LARGE_SIDECAR_MS = 60_000;
/** While one writes, from one copy to the next: each leaves its lines in the vault's journal. */
const BETWEEN_SIDECARS_MS = 300_000;
/** Without a change for so long, nobody is writing any more. */
const REST_MS = 60_000;
const INDEX_NOTE_DEBOUNCE_MS = 30_000;
const INDEX_ENRICH_DEBOUNCE_MS = 5000;
const INDEX_ENRICH_BATCH = 8;
const INDEX_SUMMARY_INPUT_CHARS = 4000;

/** More changed notes are found sooner by one look at the whole vault. */
const MOST_SINGLE_READS = 200;

export function createVaultIndexService(dependencies: VaultIndexDependencies) {
  const { scanIndex, readNote, writeSidecar, readIndexNote, writeIndexNote } = dependencies;
  const { summarize, budgetOk = () => true, lang = () => 'fr', vaultName } = dependencies;
  const { mayRead = async () => true, now = Date.now, log = () => {} } = dependencies;

  let manifest: NoteIndexManifest | null = null;
  /** Paths whose summary is missing or old. */
  const pending = new Set<string>();
  /** Changes that came while the whole index was being built from older texts. */
  let missed: Set<string> | undefined;
  /** The table of contents as it was last written, or as it was not over someone's own. */
  let settledNote: string | undefined;
  let writes: Promise<unknown> = Promise.resolve();
  const toJson = createManifestJson();
  let isDisposed = false;
  const sidecar = createDelay(INDEX_SIDECAR_DEBOUNCE_MS, writeDueSidecar);
  const largeSidecar = createDeadline(LARGE_SIDECAR_MS, writeDueSidecar);
  const rest = createDelay(REST_MS, writeDueSidecar);
  const nextSidecar = createDelay(BETWEEN_SIDECARS_MS, writeDueSidecar);
  let enriching: Promise<void> | undefined;
  let isLarge = false;
  let isSidecarDue = false;
  /** A copy was written lately: the next one waits for its turn, or for a rest. */
  let isRecent = false;
  const indexNote = createDelay(INDEX_NOTE_DEBOUNCE_MS, () => void writeIndexNoteNow());
  const summaries = createDelay(INDEX_ENRICH_DEBOUNCE_MS, () => void runEnrichment());

  async function init(): Promise<void> {
    await build(null);
    log(`[vault-index] init: ${Object.keys(manifest!.entries).length} notes indexées`);
  }

  async function rebuild(): Promise<void> {
    await build(manifest);
    await flushIndexNote();
    log('[vault-index] rebuild complet');
  }

  /** Of `previous` only the summaries are taken over. */
  async function build(previous: NoteIndexManifest | null): Promise<void> {
    const changed = new Set<string>();
    missed = changed;
    const breathe = createSlices();
    let isKept: boolean | undefined;
    try {
      const found = await scanIndex();
      isKept = found.isKept;
      isLarge = found.notes.length > LARGE_INDEX;
      const entries = await buildEntries(found.notes);
      const fresh = manifestOf(entries, { vaultName: vaultName?.(), now: now() });
      await breathe();
      manifest = carryOverSummaries(fresh, previous);
      await breathe();
    } finally {
      missed = undefined;
    }
    if (!isKept) void writeSidecarNow();
    Object.values(manifest.entries).forEach(queueSummary);
    scheduleSummaries();
    start(indexNote);
    await handleChange([...changed]);
  }

  async function handleChange(paths: readonly string[]): Promise<void> {
    for (const path of paths) missed?.add(path);
    if (!manifest || isDisposed) return;
    const notes = paths.filter((path) => isMd(path) && !isIndexInfra(path));
    const contents = await readNotes(notes);
    const deltas = computeIndexDelta(manifest, notes, contents);
    if (deltas.length === 0) return;
    manifest = applyIndexDelta(manifest, deltas, now());
    const types = deltas.map(({ type }) => type).join(',');
    log(`[vault-index] delta: ${types} (${deltas.length})`);
    scheduleSidecar();
    start(indexNote);
    for (const delta of deltas) {
      if (delta.type === 'delete') pending.delete(delta.path);
      if (delta.type === 'rename') pending.delete(delta.from);
      if (delta.type !== 'delete') queueSummary(delta.entry);
    }
    scheduleSummaries();
  }

  async function readNotes(paths: readonly string[]) {
    const notes = new Map<string, ReadNote | NoteIndexEntry>();
    if (paths.length > MOST_SINGLE_READS) {
      const wanted = new Set(paths);
      const found = (await scanIndex()).notes.filter(({ path }) => wanted.has(path));
      for (const entry of await buildEntries(found)) notes.set(entry.path, entry);
      return notes;
    }
    for (const path of paths) {
      const content = await readNote(path);
      if (content !== null) notes.set(path, { content, mtime: now() });
    }
    return notes;
  }

  function scheduleSidecar(): void {
    isSidecarDue = true;
    if (isRecent) start(rest);
    else start(isLarge ? largeSidecar : sidecar);
  }

  function writeDueSidecar(): void {
    isRecent = isSidecarDue;
    if (!isSidecarDue) return;
    start(nextSidecar);
    void writeSidecarNow();
  }

  /** For a page that is about to go, which waits for nothing. A large copy would hold it up. */
  function writeLastSidecar(): void {
    if (!manifest || !isSidecarDue || isLarge) return;
    isSidecarDue = false;
    const { entries, ...about } = manifest;
    writeSidecar(JSON.stringify({ ...about, entries })).catch(() => {}); // the next start makes it anew
  }

  async function writeSidecarNow(): Promise<void> {
    if (!manifest) return;
    for (const delay of [largeSidecar, rest]) delay.stop();
    isSidecarDue = false;
    const current = manifest;
    writes = writes
      .then(async () => writeSidecar(await toJson(current)))
      .catch((error) => log(`[vault-index] sidecar write failed: ${error}`));
    await writes;
  }

  async function writeIndexNoteNow(): Promise<void> {
    if (!manifest) return;
    const text = await renderIndexNote(manifest, lang(), createSlices());
    if (text === settledNote) return;
    try {
      const found = await readIndexNote();
      if (found !== null && !isGeneratedIndexNote(found)) {
        log('[vault-index] _INDEX.md édité à la main → écriture sautée');
      } else if (frontmatterBody(found) !== text) await writeIndexNote(text, found);
      settledNote = text;
    } catch (error) {
      log(`[vault-index] _INDEX.md write failed: ${error}`);
    }
  }

  /** One run at a time: a second would pay for the same notes again. */
  function runEnrichment(): Promise<void> {
    enriching ??= enrich().finally(() => {
      enriching = undefined;
    });
    return enriching;
  }

  /** Asks the model for a few summaries, one after the other. */
  async function enrich(): Promise<void> {
    if (!summarize || pending.size === 0) return;
    if (!budgetOk()) return log('[vault-index] budget atteint → enrichissement sauté');
    if (!(await mayRead()) || !manifest || isDisposed) return;
    const found = new Map<string, { summary: string; summaryHash: string }>();
    let isAnswered = true;
    for (const path of nextBatch()) {
      if (!budgetOk()) break;
      const entry = indexEntryAt(manifest, path);
      try {
        const text = entry && (await readNote(path));
        const input = text?.slice(0, INDEX_SUMMARY_INPUT_CHARS);
        const answer = entry && input ? await summarize(entry, input, lang()) : undefined;
        if (answer === null) {
          isAnswered = false;
          break;
        }
        const summary = answer?.ok && answer.text?.replace(/\s+/g, ' ').trim();
        if (summary) found.set(path, { summary, summaryHash: entry!.hash });
      } catch (error) {
        log(`[vault-index] summarize failed for ${path}: ${error}`);
      }
      pending.delete(path);
    }
    if (found.size > 0) {
      manifest = withSummaries(manifest, found); // each copy of a large index takes its time
      if (found.size === INDEX_ENRICH_BATCH) isRecent = false; // so many cost money, which a kill would waste
      scheduleSidecar();
      start(indexNote);
    }
    if (isAnswered) scheduleSummaries();
  }

  function nextBatch(): string[] {
    const batch: string[] = [];
    for (const path of pending) {
      if (batch.length === INDEX_ENRICH_BATCH) break;
      const entry = manifest && indexEntryAt(manifest, path);
      if (entry && !isSummarised(entry)) batch.push(path);
      else pending.delete(path);
    }
    return batch;
  }

  /** No model is paid to read what came with the application, or what Kivo must not see. */
  function queueSummary(entry: NoteIndexEntry): void {
    const { path } = entry;
    if (!summarize || isSummarised(entry)) return;
    if (!isStarterOrTemplatePath(path) && !isKivoBlindPath(path)) pending.add(path);
  }

  function scheduleSummaries(): void {
    if (pending.size > 0) start(summaries);
  }

  function start(delay: Delay): void {
    if (!isDisposed) delay.start();
  }

  async function flushIndexNote(): Promise<void> {
    indexNote.stop();
    await writeIndexNoteNow();
  }

  async function flush(): Promise<void> {
    sidecar.stop();
    summaries.stop();
    await writeSidecarNow();
    await runEnrichment();
    await flushIndexNote();
  }

  function dispose(): void {
    isDisposed = true;
    const delays = [sidecar, largeSidecar, rest, nextSidecar, indexNote, summaries];
    for (const delay of delays) delay.stop();
  }

  return {
    init,
    rebuild,
    handleChange,
    getManifest: () => manifest,
    getEntry: (path: string) => manifest && indexEntryAt(manifest, path),
    flush,
    writeLastSidecar,
    flushIndexNote,
    runEnrichment,
    dispose,
  };
}

/** In slices, so that the page draws and answers meanwhile. */
async function buildEntries(
  notes: readonly (ScannedNote | NoteIndexEntry)[],
): Promise<NoteIndexEntry[]> {
  const entries: NoteIndexEntry[] = [];
  const breathe = createSlices();
  for (const note of notes) {
    if (isIndexInfra(note.path)) continue;
    const isBuilt = 'hash' in note;
    entries.push(isBuilt ? note : buildNoteIndexEntry(note.path, note.content, note.mtime));
    await breathe();
  }
  return entries;
}

function isSummarised({ hash, summary, summaryHash }: NoteIndexEntry): boolean {
  return Boolean(summary) && summaryHash === hash;
}

type Delay = ReturnType<typeof createDelay>;
