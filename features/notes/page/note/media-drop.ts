// Images and videos dropped on a note pane go into its note; other files are left to others.

import type { EditorView } from '@codemirror/view';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import type { OpenNote } from '#vault/page/open-notes/saving.ts';
import { services } from './services.ts';

export interface DropPane {
  getMode(): 'read' | 'edit';
  canAcceptMedia(): boolean;
  dropMedia(files: readonly File[]): Promise<unknown>;
}

/** Answers what detaches it. */
export function attachMediaDropZone(
  root: HTMLElement,
  { isOpen, surface }: { isOpen(): boolean; surface: DropPane },
): () => void {
  const { media } = services.editor;
  const listening = new AbortController();
  const { signal } = listening;
  const takesMedia = () => isOpen() && surface.canAcceptMedia();

  root.addEventListener(
    'dragenter',
    (event) => {
      const items = event.dataTransfer?.items;
      if (!holdsFiles(event) || !items || !takesMedia()) return;
      if (media.isMediaOnlyDrag(items)) media.markDropConsumed(event);
    },
    { signal },
  );
  root.addEventListener(
    'drop',
    (event) => {
      if (!holdsFiles(event)) return;
      // An editor below may have taken some of them already.
      const files = media.unhandledMedia(event, [...(event.dataTransfer?.files ?? [])]);
      const pane = { open: takesMedia(), mode: surface.getMode() };
      const dropped = media.splitDroppedMedia(files, pane);
      if (dropped.media.length === 0) return;
      event.preventDefault();
      media.markMediaHandled(event, dropped.media);
      if (dropped.rest.length === 0) event.stopPropagation();
      void surface.dropMedia(dropped.media);
    },
    { signal },
  );
  return () => listening.abort();
}

/** Files media beside the note and shows them at the cursor, or at the end of a note that is read. */
export async function insertMedia(
  files: readonly File[],
  note: OpenNote,
  view: EditorView | undefined,
  isStillRead: () => boolean,
  mount: HTMLElement,
) {
  const importer = services.editor.mediaImporter;
  if (view) {
    const inserted = await importer.importAtCursor(view, files, view.state.selection.main.head);
    importer.announce(inserted);
    return inserted;
  }
  const stored = await importer.store(note.id, files);
  if (stored.length === 0) return stored;
  if (!isStillRead()) {
    eventBus.emit('toast:warn', { message: translate('media.drop.changedMeanwhile') });
    return stored;
  }
  const snippets = stored.map(({ snippet }) => snippet);
  await note.change((text) => services.editor.media.appendMediaSnippets(text, snippets));
  if (note.isDirty) return []; // the user has heard why
  if (isStillRead()) {
    [...mount.querySelectorAll('img, video')].at(-1)?.scrollIntoView({ block: 'nearest' });
  }
  importer.announce(stored);
  return stored;
}

function holdsFiles({ dataTransfer }: DragEvent): boolean {
  return dataTransfer?.types.includes('Files') ?? false;
}
