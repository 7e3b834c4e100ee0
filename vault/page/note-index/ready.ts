// The index of all notes, for those who cannot do without: right after the start it is still being built.

import { eventBus } from '#base/page/event-bus.ts';
import type { NoteIndexManifest } from '../../common/note-index/model.ts';
import { getNoteIndexManifest } from './slot.ts';

const PATIENCE_MS = 60_000;

/** Null when it does not come. */
export function noteIndexReady(signal?: AbortSignal): Promise<NoteIndexManifest | null> {
  const manifest = getNoteIndexManifest();
  if (manifest) return Promise.resolve(manifest);
  return new Promise((resolve) => {
    const end = () => {
      stopListening();
      clearTimeout(timer);
      resolve(getNoteIndexManifest());
    };
    const stopListening = eventBus.on('provenance:updated', end);
    const timer = setTimeout(end, PATIENCE_MS);
    signal?.addEventListener('abort', end, { once: true });
  });
}
