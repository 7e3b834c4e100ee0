// Starts the page's note index, and tells everyone who draws on it what changed in the vault.

import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { NoteIndexManifest } from '../../common/note-index/model.ts';
import {
  INDEX_NOTE_PATH,
  INDEX_SIDECAR_PATH,
  INDEX_WRITER,
} from '../../common/paths/index-infra.ts';
import { buildWriteContext, type WriteContext } from '../../common/registry/write-context.ts';
import { isSourceSheet } from '../../common/structure/library.ts';
import {
  invalidateVaultConventions,
  noteVaultChanges,
  setSourceSheetsProvider,
} from '../conventions.ts';
import { isDemoUniverse } from '../demo-status.ts';
import { readProfilePreferences } from '../profile.ts';
import { onVaultChange } from '../vault-changes.ts';
import { createVaultIndexService, type Summarize, type VaultIndexService } from './service.ts';
import { setNoteIndexService } from './slot.ts';

/** Draws on the index, and hears of each change that it has taken in. */
interface IndexFollower {
  noteVaultChanged(): void;
}

export interface NoteIndexBoot {
  /** Tells whether models may still be asked for summaries. */
  budgetOk(): boolean;
  /** Called once the index is built. */
  startFiches(): Promise<IndexFollower>;
  /** Keeps the files for outside coding agents up to date. Called once the index is built. */
  startAgentContext(): Promise<IndexFollower>;
  /** Learns where captured notes are filed. */
  learnDestinations(
    manifest: NoteIndexManifest | null,
    readNote: (path: string) => Promise<string | null>,
  ): Promise<void>;
  /** Says in a line what a note is about. */
  summarize?: Summarize | undefined;
  /** Whether the next few notes may be summarised. */
  mayRead(): Promise<boolean>;
}

/**
 * Builds and registers the page's index; readers find it at once, empty until it is built.
 */
export async function bootNoteIndex({
  budgetOk,
  startFiches,
  startAgentContext,
  learnDestinations,
  summarize,
  mayRead,
}: NoteIndexBoot): Promise<VaultIndexService | undefined> {
  const bridge = getOrvane();
  const { scanIndex, writeNote, readSafe } = bridge?.vault ?? {};
  if (!scanIndex || !writeNote || !readSafe) return undefined;
  const info = await bridge?.app?.info?.().catch(() => undefined);
  const isDemo = await isDemoUniverse();
  const service = createVaultIndexService({
    async scanIndex() {
      // The texts of a large vault would stop the page for a second.
      const { notes, entries, isKept } = await scanIndex({ asEntries: true });
      return { notes: entries ?? notes, isKept };
    },
    readNote: readSafe,
    writeSidecar: (json) => writeNote(INDEX_SIDECAR_PATH, json, contextFor(INDEX_SIDECAR_PATH)),
    readIndexNote: () => readSafe(INDEX_NOTE_PATH),
    writeIndexNote: (text, found) =>
      writeNote(
        INDEX_NOTE_PATH,
        text,
        { ...contextFor(INDEX_NOTE_PATH), origin: 'ai', role: 'system' },
        found === null ? undefined : { expectedContent: found },
      ),
    summarize: isDemo ? undefined : summarize,
    budgetOk,
    mayRead,
    lang: () => readProfilePreferences().outputLanguage,
    vaultName: () => info?.vaultName,
    log: (line) => console.info(line),
  });
  setNoteIndexService(service);
  // What was typed last goes first.
  window.addEventListener('pagehide', () => queueMicrotask(service.writeLastSidecar));

  const learn = () => learnDestinations(service.getManifest(), readSafe);
  const followers: IndexFollower[] = [];
  const building = buildFirst(service);
  // A note that changes during the build is in the scan as it was: its event waits for the end.
  let events: Promise<unknown> = building;
  onVaultChange(({ paths }) => {
    events = events.then(() => refresh(paths));
  });
  await building;
  void learn();
  setSourceSheetsProvider(() =>
    Object.keys(service.getManifest()?.entries ?? {}).filter(isSourceSheet),
  );
  invalidateVaultConventions();
  for (const start of [startAgentContext, startFiches]) {
    await start().then(
      (follower) => followers.push(follower),
      () => {}, // the index serves without it
    );
  }
  return service;

  async function refresh(paths: readonly string[]): Promise<void> {
    try {
      await service.handleChange(paths);
    } catch (error) {
      return console.warn('[vault-index] refresh failed:', error);
    } finally {
      noteVaultChanges(paths);
    }
    eventBus.emit('provenance:updated', { paths });
    for (const follower of followers) follower.noteVaultChanged();
    void learn();
  }
}

async function buildFirst(service: VaultIndexService): Promise<void> {
  try {
    await service.init();
    eventBus.emit('provenance:updated', { paths: [] });
  } catch (error) {
    console.warn('[vault-index] build initial échoué:', error);
  }
}

function contextFor(path: string): WriteContext {
  return buildWriteContext('system', INDEX_WRITER, [path]);
}
