// Requests to open a note or to make one, from any part of the page, the keyboard and the
// application's menu.

import { onModKey } from '#base/page/mod-keys.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { isInField } from '#base/page/typing.ts';

export interface NoteRequests {
  open(path: string): void;
  create(): Promise<unknown>;
  rename(path: string): Promise<unknown>;
}

export function answerRequests({ open, create, rename }: NoteRequests): void {
  onPageEvent('orvane:new-note', () => void create());
  onPageEvent('orvane:open-note', ({ id }) => open(id));
  onPageEvent('orvane:note-open', ({ path }) => open(path));
  getOrvane()?.app?.onNewNote?.(() => void create());
  onModKey({ key: 'n', isFree: () => !isInField() && !isInTree() }, create);
  window.addEventListener('keydown', (event) => {
    if (event.key !== 'F2' || event.defaultPrevented || event.metaKey || event.ctrlKey) return;
    const path = noteInHand();
    if (path) void rename(path);
  });
}

/** The note of the pane where the keys go. */
function noteInHand(): string | undefined {
  const pane = document.activeElement?.closest('#note-reader, #note-pane-2');
  return pane?.querySelector<HTMLElement>('.zr-content')?.dataset.notePath;
}

/** The tree has a key of its own for this. */
function isInTree(): boolean {
  return document.activeElement?.closest('#folder-tree') != null;
}
