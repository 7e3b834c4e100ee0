// Keeps the components of the window in step with the vault, the clock and each other.

import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { ReviewRequest } from '#features/learning/page/reviews.ts';
import { buildMorningDigest } from './factories.ts';
import type { Opener } from './open.ts';
import type { Shell } from './shell.ts';

const PILL_DELAY_MS = 400;
const PILL_EVERY_MS = 30_000;
const REVIEWS_EVERY_MS = 60_000;

/** Requests that any part of the page may make of the window. */
export function answerPageRequests(shell: Shell, opener: Opener): void {
  const answers: Record<string, (detail: Record<string, unknown>) => void> = {
    'orvane:new-note': () => void opener.newNote(),
    'orvane:open-note': ({ id }) => openNamed(id),
    'orvane:note-open': ({ path }) => openNamed(path),
    'orvane:inbox-open': () => opener.review({ filter: 'classer' }),
    'orvane:sr-open': ({ deckId, mode }: ReviewRequest) =>
      opener.flashcards(
        typeof deckId === 'string' ? deckId : undefined,
        mode === 'quiz' ? 'quiz' : 'review',
      ),
    'orvane:color-groups-changed': () => shell.input._graph.reapplyColorGroups(),
  };
  for (const [type, answer] of Object.entries(answers)) {
    window.addEventListener(type, (event) => answer((event as CustomEvent).detail ?? {}));
  }
  getOrvane()?.app?.onNewNote?.(() => void opener.newNote());

  function openNamed(path: unknown): void {
    if (typeof path === 'string' && path) opener.note(path);
  }
}

/** The buttons, the menu and the links that lead to the settings. */
export function bindSettingsOpeners({ settings }: Shell): void {
  document.getElementById('settings-toggle')?.addEventListener('click', () => settings.toggle());
  getOrvane()?.settings?.onOpen?.(() => settings.toggle());
  window.addEventListener('orvane:settings-open', (event) => {
    const anchor = (event as CustomEvent<{ anchor?: unknown } | null>).detail?.anchor;
    settings.open(typeof anchor === 'string' ? anchor : undefined);
  });
}

/**
 * A title that changed anywhere shows everywhere. To be called before the panels are built: they hear
 * of it when the graph has it, and read it there.
 */
export function followTitles(shell: Shell): void {
  const { input } = shell;
  let refreshes = false;
  getOrvane()?.vault?.onChanged?.(({ titles }) => {
    for (const [id, title] of Object.entries(titles ?? {})) {
      eventBus.emit('note:title-changed', { id, title });
    }
  });
  eventBus.on('note:title-changed', ({ id, title }) => {
    const node = input.nodeById.get(id);
    if (!node || !title || node.title === title) return;
    node.title = title;
    input.noteLabels.setText(id, title);
    if (refreshes) return;
    refreshes = true;
    queueMicrotask(() => {
      refreshes = false;
      shell.folderTree.refresh();
    });
  });
}

/** The tree shows where the user is. */
export function followNavigation({ folderTree, gallery }: Shell): void {
  eventBus.on('note:opened', ({ id }) => folderTree.setOpenNoteId(id));
  eventBus.on('tree:focus-folder', ({ path }) => folderTree.focusFolder(path));
  eventBus.on('folder:open-gallery', ({ path }) => gallery.open(path));
}

export function refreshSessionPill({ sessionPill }: Shell): void {
  getOrvane()?.vault?.onChanged?.(() => {
    setTimeout(() => sessionPill.refresh(), PILL_DELAY_MS);
  });
  setInterval(() => sessionPill.refresh(), PILL_EVERY_MS);
}

/** What is due changes with the clock alone. */
export function refreshReviews({ sr, srStatus, streak }: Shell): void {
  sr.load();
  srStatus.refreshCount();
  sr.rebuildVisualCache();
  setInterval(() => {
    srStatus.refreshCount();
    sr.rebuildVisualCache();
    streak.reconcile();
  }, REVIEWS_EVERY_MS);
}

export function showDigestWhenReady({ pages }: Shell): void {
  eventBus.on('digest:ready', async () => {
    try {
      const digest = await buildMorningDigest();
      if (digest.ok && digest.html) pages.show(digest.html, digest.slug ?? '');
    } catch (error) {
      console.warn('[digest]', error);
    }
  });
}
