// Sources on their way to notes: what is dropped on the window, chosen or linked.

import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { setupIngest } from '#features/ingest/page/setup.ts';
import { aliasesOfNode } from '#vault/common/links/wikilinks.ts';
import type { Doors } from './doors.ts';
import type { joinKivo } from './kivo.ts';
import type { joinTree } from './tree.ts';

export interface SourceOptions {
  tree: ReturnType<typeof joinTree>;
  kivo: ReturnType<typeof joinKivo>;
}

export function joinSources(
  { nodeById }: PanelHandles,
  doors: Doors,
  { tree, kivo }: SourceOptions,
) {
  const { chat } = kivo.assistant;
  const ingest = setupIngest({
    openNote: doors.openNote,
    learnNotes: tree.learnNotes,
    aliasesOf: (path) => aliasesOfNode(nodeById.get(path)),
    showDashboard: doors.showHub,
    attachToChat(files) {
      if (chat.isOpen()) void chat.attach(files);
      return chat.isOpen();
    },
  });
  const ports: ActionPorts = {
    addDocument: () => void ingest.addDocument(),
    openIngestLink: (url) => void ingest.openLink(url),
  };
  return { ...ingest, ports };
}
