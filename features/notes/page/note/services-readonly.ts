// Stands in for `services.ts` on a published site, where notes are only read: what would write, ask a
// model or need the vault refuses, and what belongs to the frame of the page is empty.

import { enhanceRenderedNote } from '#features/rendering/page/enhance.ts';
import { ReadOnlyError } from './read-only-error.ts';
import type { Services } from './services.ts';

export const services: Services = {
  ai: {
    noteBodyStart: refuse('ai.noteBodyStart'),
    pickSourceRange: refuse('ai.pickSourceRange'),
    longestPassage: 0,
    createNoteImprovePanel: refuse('ai.createNoteImprovePanel'),
  },
  editor: refuseAll('editor'),
  registry: {
    writeHistory: async () => refuse('registry.writeHistory')(),
    validateProvenance: async () => refuse('registry.validateProvenance')(),
  },
  reader: {
    isFreshNote: () => false,
    forgetFreshNote() {},
    consumeTitleFocus: () => false,
    isEmptyNoteContent: () => false,
    createPrivacyNotice: refuse('reader.createPrivacyNotice'),
  },
  enhanceRenderedNote,
};

function refuse(method: string): () => never {
  return () => {
    throw new ReadOnlyError(method);
  };
}

/** An area of which nothing may be used: whatever is asked of it refuses. */
function refuseAll<Area extends object>(name: string): Area {
  return new Proxy({} as Area, { get: (_area, member) => refuse(`${name}.${String(member)}`) });
}
