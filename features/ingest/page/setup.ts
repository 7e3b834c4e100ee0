// Joins the window: files dropped on it, its ways to a source, the badge of a run. The window that turns
// a source into notes is built when it is first needed.

import { loadedOnce } from '#base/common/loaded-once.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { openWhenLoaded } from '#base/ui/open-when-loaded.ts';
import { panelManager } from '#base/ui/windows/panels.ts';
import {
  addCognitiveXp,
  readCognitiveXp,
  writeCognitiveXp,
} from '#features/learning/page/cognitive-xp.ts';
import { isQuotaResult } from '#features/models/common/results.ts';
import { toastQuotaExceeded } from '#features/models/page/quota-message.ts';
import { getVaultStructure, inboxFolder, knowledgeFolder } from '#vault/page/structure.ts';
import type { Research } from '../common/research-notes.ts';
import type { DumpOptions } from './first-dump/run.ts';
import { type DumpDoors, mountDumpFlow } from './first-dump/view.ts';
import { watchPendingDocuments } from './pending-documents.ts';
import { pickDocuments } from './pick-documents.ts';
import { askModel, createReach } from './run/ask.ts';
import type { AutoAtomizeDeps } from './run/follow-up.ts';
import { createIngestBadge } from './ui/badge.ts';
import { createDropChoiceModal, type DropDestinations } from './ui/drop-choice.ts';
import { installDropTarget } from './ui/drop-target.ts';
import type { IngestPanel } from './ui/panel.ts';
import { ingestRunStore } from './ui/run-store.ts';
import { dropToInbox } from './ui/store-files.ts';

/**
 * Takes in all options of the first-text flow, because mountFirstText spreads them into its mount
 * call. The autoAtomize part is left out, since setupIngest builds it here.
 */
export interface IngestOptions extends Omit<DumpOptions, 'autoAtomize'> {
  openNote(path: string): void;
  /** Looks for what contradicts fresh notes. */
  scanTensions?: AutoAtomizeDeps['scanTensions'];
  showDashboard(): void;
  /** Takes chosen documents into the conversation; false while none is open. */
  attachToChat(files: readonly File[]): boolean;
}

export type Ingest = ReturnType<typeof setupIngest>;

/**
 * Wires listeners, the drop target, the badge and the dialog during the call itself. The returned
 * object offers no way to undo that, so it is meant to run once per window.
 */
export function setupIngest(options: IngestOptions) {
  const { openNote, learnNotes, aliasesOf, scanTensions } = options;
  const autoAtomize: AutoAtomizeDeps = {
    // The strict flag decides how a failure reaches the caller: strict throws, otherwise the
    // answer is an empty text that callers must take as "nothing came back".
    async complete(prompt, strict = false, stop) {
      if (!getOrvane()) {
        if (strict) throw new Error('bridge_unavailable');
        return '';
      }
      // Hides the outer options inside this method. The same stop signal goes to the reach and to
      // the request.
      const options = { temperature: 0.2, maxTokens: 3500, signal: stop };
      const result = await createReach(stop).ask(() => askModel('quick', prompt, options));
      if (result.ok) return result.text;
      // Stands before the strict check, so the user hears of a used-up quota in both modes.
      if (isQuotaResult(result)) toastQuotaExceeded(result); // notes without cards say nothing
      if (strict) throw new Error(result.error || 'llm_failed');
      return '';
    },
    ...(scanTensions && { scanTensions }),
    // The score is read when the award is made, not at setup.
    awardAtomize: (facts) =>
      writeCognitiveXp(addCognitiveXp(readCognitiveXp(), 'ATOMIZE_SOURCE', facts)),
  };

  // The import sits inside the loader, so setup alone does not fetch the panel code. The drop
  // target and openPanel share this one loader.
  const panel = loadedOnce(async () => {
    const { createIngestPanel } = await import('./ui/panel.ts');
    return createIngestPanel({ autoAtomize, openNote, aliasesOf, onNotesCreated: learnNotes });
  });
  const openPanel = (open: (panel: IngestPanel) => unknown) => openWhenLoaded(panel, open);
  // Passed as a function, so the folders are asked for again with each question.
  const dropChoice = createDropChoiceModal({ destinations: readDestinations });
  panelManager.register(dropChoice);
  installDropTarget({ askDropChoice: dropChoice.ask, panel, onNoteDropped: learnNotes });
  createIngestBadge({ onOpen: () => openPanel((made) => made.openRunning()) });
  watchPendingDocuments();
  // The badge emits this event when it is clicked while showing waiting documents.
  eventBus.on('ingest:docs-focus', options.showDashboard);
  getOrvane()?.app?.onOpenIngest?.(() => void addDocument());

  /** Chosen documents go into the conversation that is open, else into the inbox. */
  async function addDocument(): Promise<void> {
    const files = await pickDocuments();
    // Order matters: attachToChat acts as well as answers. It is not called for an empty pick, and
    // true means the files are taken, so the inbox is skipped.
    if (files.length === 0 || options.attachToChat(files)) return;
    await dropToInbox(files, learnNotes);
  }

  return {
    autoAtomize,
    async atomizeResearch(research: Research) {
      const { atomizeResearch } = await import('./atomize-research.ts');
      return atomizeResearch(research, { auto: autoAtomize, learnNotes });
    },
    /** The card that asks newcomers for a first text. */
    mountFirstText: (slot: HTMLElement, doors: Omit<DumpDoors, 'openNote'>) =>
      mountDumpFlow(slot, { ...options, ...doors, autoAtomize }),
    isRunning: ingestRunStore.isRunning,
    addDocument,
    openDocument: (path: string) => openPanel((made) => made.openDocument(path)),
    openText: (text?: string) => openPanel((made) => made.openText(text)),
    openLink: (url?: string) => openPanel((made) => made.openLink(url)),
  };
}

async function readDestinations(): Promise<DropDestinations> {
  const structure = await getVaultStructure();
  const resourcesRoot = knowledgeFolder(structure);
  // With the root "Knowledge", the cluster "Knowledge/Physics/Optics" becomes "Physics/Optics":
  // nine letters and the slash are cut. The slash in the test keeps out the root itself and a
  // neighbour such as "KnowledgeOld".
  return {
    inbox: inboxFolder(structure),
    resourcesRoot,
    resourceSubfolders: structure.clusters
      .filter((path) => path.startsWith(`${resourcesRoot}/`))
      .map((path) => path.slice(resourcesRoot.length + 1)),
  };
}
