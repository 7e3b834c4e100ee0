// Sources on their way to notes: what is dropped on the window, chosen or linked.

import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import { recordOnboardingEvent } from '#features/first-run/page/events.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import type { PendingDocuments } from '#features/hub/page/options.ts';
import {
  dismissPendingDocuments,
  pendingDocuments,
} from '#features/ingest/page/pending-documents.ts';
import { setupIngest } from '#features/ingest/page/setup.ts';
import { inboxDismissKey } from '#features/review/common/dismissals.ts';
import { addReviewDismissals } from '#features/review/page/dismissals.ts';
import { similarityIndex } from '#features/review/page/similarity/similarity.ts';
import { openDemoUniverse } from '#features/universes/page/switch.ts';
import { aliasesOfNode } from '#vault/common/links/wikilinks.ts';
import type { Doors } from './doors.ts';
import type { joinKivo } from './kivo.ts';
import type { joinLearning } from './learning.ts';
import type { joinReview } from './review.ts';
import type { joinTree } from './tree.ts';

export interface SourceOptions {
  tree: ReturnType<typeof joinTree>;
  kivo: ReturnType<typeof joinKivo>;
  review: ReturnType<typeof joinReview>;
  learning: ReturnType<typeof joinLearning>;
}

export function joinSources(
  { nodeById }: PanelHandles,
  doors: Doors,
  { tree, kivo, learning, review }: SourceOptions,
) {
  const { chat } = kivo.assistant;
  const ingest = setupIngest({
    openNote: doors.openNote,
    nodes: nodeById,
    neighborsOf: async (path) => (await similarityIndex()?.neighbors(path)) ?? [],
    learnNotes: tree.learnNotes,
    aliasesOf: (path) => aliasesOfNode(nodeById.get(path)),
    showDashboard: doors.showHub,
    scanTensions: review.scanTensions,
    attachToChat(files) {
      if (chat.isOpen()) void chat.attach(files);
      return chat.isOpen();
    },
  });
  // Its notes have their places: the text itself need not be sorted.
  eventBus.on('ingest:words-analysed', ({ path }) => {
    addReviewDismissals([{ id: inboxDismissKey(path), kind: 'classer' }]);
  });
  const ports: ActionPorts = {
    addDocument: () => void ingest.addDocument(),
    openIngestLink: (url) => void ingest.openLink(url),
  };
  const mountFirstText = (slot: HTMLElement) =>
    ingest.mountFirstText(slot, {
      openNoteBeside: doors.openNoteBeside,
      openTension: doors.openTensions,
      openReviewer: (cardId) => void learning.openReviewer(undefined, cardId),
      openKeySettings: () => doors.openSettings('keys'),
      openDemo: () => void openDemoUniverse(),
      createUniverse: () => void askForUniverse(),
      onFirstResult: () => recordOnboardingEvent('first_value', { path: 'dump' }),
    });
  return { ...ingest, ports, mountFirstText };
}

/** For the home page, which stands before the rest. */
export function waitingDocuments(analyze: (path: string) => void): PendingDocuments {
  return {
    list: pendingDocuments,
    dismiss: dismissPendingDocuments,
    analyze,
    onChange: (listener) => eventBus.on('ingest:docs-changed', listener),
  };
}

async function askForUniverse(): Promise<void> {
  try {
    await getOrvane()?.onboarding?.reopen?.({ mode: 'newUniverse' });
  } catch (error) {
    console.error('[today-first] onboarding.reopen', error);
  }
}
