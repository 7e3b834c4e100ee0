// A window that stepped aside for a note comes back when one has read it.

import { eventBus } from '#base/page/event-bus.ts';

/** Called once, when no note is open any more. Returns what ends the waiting. */
export function onceNoteCloses(comeBack: () => void): () => void {
  const stopWaiting = eventBus.on('note:opened', ({ id }) => {
    if (id !== null) return;
    stopWaiting();
    comeBack();
  });
  return stopWaiting;
}
