// The cards that say in brief what each note holds. A page makes them, the main process checks them.

import type { Fiche, FicheEntry, FicheStatus } from '#features/search/common/fiche.ts';

export interface FicheChannels {
  'fiche:get': (path: string) => Fiche | null;
  /** False when the card does not describe the note, and whenever it is not stored. */
  'fiche:put': (path: string, fiche: Fiche, mtime: number, viaHosted: boolean) => boolean;
  'fiche:list': () => FicheEntry[];
  'fiche:status': () => FicheStatus;
  /** Remembers that the user wants cards for this vault, however large it is. */
  'fiche:start': () => boolean;
}
