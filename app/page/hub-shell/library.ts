// The library: what its sources say, and the ways from there to notes, cards and conversations.

import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import { setupLibrary } from '#features/library/page/setup.ts';
import type { Doors } from './doors.ts';
import type { joinKivo } from './kivo.ts';
import type { joinSources } from './sources.ts';

export interface LibraryJoin {
  /** Both come later. */
  kivo(): ReturnType<typeof joinKivo>;
  sources(): ReturnType<typeof joinSources>;
}

export function joinLibrary(doors: Doors, { kivo, sources }: LibraryJoin) {
  const library = setupLibrary({
    openNote: doors.openNote,
    openChat: (sourceContext) =>
      kivo().assistant.chat.open(null, null, { mode: 'dock', sourceContext }),
    autoAtomize: () => sources().autoAtomize,
  });
  const ports: ActionPorts = { openLibrary: library.open, showBibliotheque: library.open };
  return { ...library, ports };
}
