// Reading and writing notes beside the graph, and what is due for review.

import { setInlinePrompt, setReaderContext } from '#base/page/handles.ts';
import { readerCallbacks, vaultOpsCallbacks } from './callbacks.ts';
import * as make from './factories.ts';
import { bindNewNoteKey } from './keys.ts';
import { isDue, type Opener } from './open.ts';
import type { Shell } from './shell.ts';
import { refreshReviews } from './sync.ts';

export function buildNotes(shell: Shell, opener: Opener): void {
  const { data, clusters, meshes, nodeById, state, selectNode } = shell.input;

  shell.sr = make.createSrScheduler({ state });
  shell.xp = make.createXpStore();
  shell.streak = make.createStreakStore();
  shell.xp.load();
  shell.streak.load();
  shell.streak.reconcile();
  shell.srStatus = make.createSrStatusPanel({ srSys: shell.sr });
  refreshReviews(shell);
  shell.suggestions = make.createStructureSuggestions({
    ...{ nodes: data.nodes, clusters, onSelect: selectNode },
  });

  shell.reader = make.createNoteReader(readerCallbacks(shell, opener));
  setReaderContext(shell.reader);
  shell.inlinePrompt = make.createInlinePrompt();
  setInlinePrompt(shell.inlinePrompt);
  shell.vaultOps = make.createVaultOps(vaultOpsCallbacks(shell, opener));
  shell.split = make.createSplitNotes({
    _noteReader: shell.reader,
    _vaultOps: shell.vaultOps,
    nodeById,
    meshes,
    selectNode,
    openNoteInReader: opener.note,
  });
  bindNewNoteKey(opener);
  shell.infoPanel = make.createNodeInfoPanel({
    nodeById,
    onSelectLink: selectNode,
    isSRDue: (id: string) => isDue(state.palaceSR?.[id], Date.now()),
    onPrimaryAction: (kind: string, id: string) =>
      kind === 'sr-due' ? opener.flashcards() : opener.note(id),
  });
}
