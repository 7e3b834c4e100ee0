// What the components of the window ask of each other: the hub, the menus, the reader, the reviews.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { isDemoUniverse } from '#vault/page/demo-status.ts';
import { flushAllNoteSurfaces } from '#vault/page/open-notes/open-notes.ts';
import {
  addCognitiveXp,
  isStarterOrTemplatePath,
  mountFirstValueCard,
  openDemoUniverse,
  recordFirstValue,
  setCouncilPrefill,
  walkMarkdown,
} from './factories.ts';
import type { Opener } from './open.ts';
import { readSafe, regenerateObjectives } from './ports.ts';
import { fileTitle, noteTitle, type Shell } from './shell.ts';

const PREFILL_CHARACTERS = 4000;

export function hubCallbacks(shell: Shell, opener: Opener) {
  const { data, clusters, clusterKeyOf } = shell.input;
  return {
    open3D: () => shell.modes.setMode('explore'),
    enterHubMode: () => shell.modes.setMode('hub'),
    openBibliotheque: opener.library,
    openLens: opener.library,
    openNewNote: () => void opener.newNote(),
    openInbox: () => tellPage('orvane:inbox-open'),
    openReview: () => opener.review(),
    openSR: () => tellPage('orvane:sr-open'),
    toggleFolderTree: () => shell.folderTree.toggle(),
    openSettings: () => shell.settings.open(),
    openDailyResurface: () => shell.daily.dailyResurface.show(),
    openTensions: () => opener.tensions(),
    openWeave: () => opener.review({ filter: 'lier' }),
    openReorg: () => opener.review({ filter: 'ranger' }),
    openFeedback: () => shell.feedback.open(),
    openNote: (path: string) => tellPage('orvane:note-open', { path }),
    nodes: data.nodes,
    clusters,
    clusterKeyOf,
    getDailyObjectives: () => shell.daily.dailyObj.peek()?.objectives ?? null,
    toggleDailyObjective: (id: string) => shell.daily.dailyObj.toggleDone(id),
    regenerateDailyObjectives: () => regenerateObjectives(shell),
    onDailyObjectivesChange: (listener: () => void) => shell.daily.dailyObj.onChange(listener),
    mountFirstValue: (host: HTMLElement) => mountFirstValue(shell, opener, host),
  };
}

/** An item of a note's menu in the graph was chosen. */
export function createNodeActions(shell: Shell, opener: Opener) {
  const actions: Record<string, (path: string) => unknown> = {
    open: (path) => opener.noteInPlace(path),
    'open-window': (path) => opener.noteBeside(path),
    'apply-partner': (path) => shell.partnerPicker.open(path),
    delete: (path) => shell.vaultOps.deleteNote(path),
    async 'apply-firmware'(path) {
      await prefillCouncil(path, shell.input.nodeById.get(path)?.title || path);
      opener.firmware();
    },
    async 'copy-path'(path) {
      await navigator.clipboard.writeText(path);
      eventBus.emit('toast:success', { message: translate('nodeMenu.pathCopied') });
    },
    async rename(path) {
      const title = await shell.inlinePrompt.ask({
        title: translate('nodeMenu.rename.title'),
        value: noteTitle(shell, path),
        okLabel: translate('tree.ctx.rename'),
      });
      if (title) await shell.vaultOps.renameNote(path, title);
    },
  };
  return async (action: string, path: string): Promise<void> => {
    try {
      if (Object.hasOwn(actions, action)) await actions[action]?.(path);
    } catch (error) {
      console.warn(`[node-menu] ${action}`, error);
    }
  };
}

/** What the user meant by a question typed into the command bar. */
export function createIntents(shell: Shell, opener: Opener) {
  const intents: Record<string, (text: string) => void> = {
    search: (text) => opener.chat(null, text),
    synthesize: (text) => shell.tensions.synthesisResults.open(text),
    capture: (text) => void opener.newNote({ body: text }),
    decide: (text) => shell.tensions.evidenceResults.open(text),
    tension: () => opener.tensions(),
    schedule: () =>
      eventBus.emit('toast:info', {
        message: translate('cmdk.schedule.toast'),
        sub: translate('cmdk.schedule.toastSub'),
      }),
  };
  return ({ intent, payload }: { intent: string; payload: string }): void => {
    if (Object.hasOwn(intents, intent)) intents[intent]?.(payload);
  };
}

export function vaultOpsCallbacks(shell: Shell, opener: Opener) {
  const { nodeById } = shell.input;
  /** The panes to which a renamed note goes back. */
  const reopen = new Set<'reader' | 'pane'>();
  let restoreSplit = () => {};
  return {
    listIds: () => [...nodeById.keys()],
    getNode: (id: string) => nodeById.get(id),
    confirm: (message: string) => window.confirm(message),
    toast: (message: string, kind: 'success' | 'error' | 'info' | 'warn') =>
      eventBus.emit(`toast:${kind}`, { message }),
    registerKnownNotes: shell.learnNotes,
    onGraphMutate(change: GraphMutation): void {
      const node = nodeById.get(change.id);
      if (change.kind !== 'create') nodeById.delete(change.id);
      if (change.kind === 'delete') return;
      const id = change.kind === 'rename' ? change.newId : change.id;
      nodeById.set(id, { ...(change.kind === 'rename' && node), id, title: change.title });
    },
    /** Closes the note first, all that was typed written: an editor would bring the old path back. */
    async beforeDestroy(id: string): Promise<void> {
      const pane = shell.split._notePane;
      reopen.clear();
      restoreSplit = shell.split.keepSplit();
      if (shell.reader.getCurrentId() === id) reopen.add('reader');
      if (pane.has(id)) {
        reopen.add('pane');
        pane.closeTab(id);
      }
      if (reopen.has('reader')) shell.reader.close();
      await flushAllNoteSurfaces();
    },
    afterRename(_path: string, newPath: string): void {
      if (reopen.has('reader')) opener.note(newPath);
      if (reopen.has('pane')) opener.noteBeside(newPath);
      reopen.clear();
      restoreSplit();
    },
  };
}

export type GraphMutation =
  | { kind: 'create'; id: string; title: string }
  | { kind: 'rename'; id: string; newId: string; title: string }
  | { kind: 'delete'; id: string };

export function readerCallbacks(shell: Shell, opener: Opener) {
  return {
    nodeById: shell.input.nodeById,
    onSelectLink(id: string): void {
      if (shell.input.meshes.has(id)) shell.input.selectNode(id);
    },
    async onCreateNote(target: string, from: string | null): Promise<void> {
      const note = await shell.vaultOps.openOrCreateFromWikilink(target, from ?? undefined);
      if (note) opener.note(note.id, note.created ? { edit: true } : undefined);
    },
    onRenameNote: (id: string, title: string) => shell.vaultOps.renameNote(id, title),
  };
}

export function flashcardCallbacks(shell: Shell, opener: Opener) {
  return {
    scheduler: shell.sr,
    xp: shell.xp,
    streak: shell.streak,
    openNoteInReader: opener.note,
    awardCognitiveMemorize: (cardId: string) => awardMemorizedCard(cardId),
    async listVaultNotes() {
      const paths = await walkMarkdown('').catch(() => []);
      return paths
        .filter((path) => !isStarterOrTemplatePath(path))
        .map((path) => ({ path, title: fileTitle(path) }));
    },
    readVaultSafe: readSafe,
    llmComplete: (request: unknown) => shell.ingest._autoAtomizeDeps.complete(request, true),
  };
}

function mountFirstValue(shell: Shell, opener: Opener, host: HTMLElement): unknown {
  return mountFirstValueCard(
    host,
    {
      autoAtomize: () => shell.ingest._autoAtomizeDeps,
      nodes: shell.input.nodeById,
      onNotesCreated(paths: readonly string[]): void {
        shell.learnNotes(paths);
        void shell.seedTreeFromDisk();
      },
    },
    {
      isDemo: isDemoUniverse,
      openDemo: openDemoUniverse,
      createUniverse: () =>
        getOrvane()
          ?.onboarding?.reopen?.({ mode: 'newUniverse' })
          .catch((error) => console.error('[today-first] onboarding.reopen', error)),
      openReviewer: (deckId?: string) => opener.flashcards(deckId),
      openNote: (path: string) => opener.note(path),
      openVisual: (path: string) => opener.note(path),
      openTensionPair: (a: string, b: string) => opener.tensions({ a, b }),
      openPair: opener.pair,
      onFirstResult: () => recordFirstValue('dump'),
    },
  );
}

/** The next council begins with the note as its context. */
async function prefillCouncil(path: string, title: string): Promise<void> {
  try {
    const text = (await getOrvane()?.vault?.readNote?.(path)) ?? '';
    const excerpt = text.slice(0, PREFILL_CHARACTERS);
    setCouncilPrefill(`Note vault : "${title}"\nChemin : ${path}\n\n---\n\n${excerpt}`);
  } catch {
    setCouncilPrefill(`Note : ${title}\n(${path})`);
  }
}

function awardMemorizedCard(cardId: string): void {
  const empty = { events: [] as unknown[], totalXp: 0 };
  let state = empty;
  try {
    const stored = JSON.parse(readStoredString('COGNITIVE_XP_STATE', '{}'));
    if (Array.isArray(stored?.events) && typeof stored.totalXp === 'number') state = stored;
  } catch {
    // unreadable: the count begins anew
  }
  const next = addCognitiveXp(state, 'MEMORIZE_CARD', { cardId });
  writeStoredString('COGNITIVE_XP_STATE', JSON.stringify(next));
}

function tellPage(event: string, detail?: object): void {
  window.dispatchEvent(new CustomEvent(event, { detail }));
}
