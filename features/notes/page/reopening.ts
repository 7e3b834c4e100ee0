// A note that is renamed or deleted closes first, all that was typed written: an editor would bring
// the old path back. A renamed one opens again where it was.

import { flushAllNoteSurfaces } from '#vault/page/open-notes/open-notes.ts';
import type { NoteReader } from './reader/reader.ts';
import type { createSplitNotes } from './split.ts';

export interface ReopeningOptions {
  reader: Pick<NoteReader, 'close' | 'getCurrentId'>;
  /** Built later than this. */
  split(): Pick<ReturnType<typeof createSplitNotes>, '_notePane' | 'keepSplit'>;
  open(path: string): void;
  openBeside(path: string): void;
}

export function createReopening({ reader, split, open, openBeside }: ReopeningOptions) {
  let wasInReader = false;
  let wasBeside = false;
  let restoreSplit = () => {};
  return {
    async beforeDestroy(path: string): Promise<void> {
      const { _notePane: pane, keepSplit } = split();
      restoreSplit = keepSplit();
      wasInReader = reader.getCurrentId() === path;
      wasBeside = pane.has(path);
      if (wasBeside) pane.closeTab(path);
      if (wasInReader) reader.close();
      await flushAllNoteSurfaces();
    },
    afterRename(_path: string, newPath: string): void {
      if (wasInReader) open(newPath);
      if (wasBeside) openBeside(newPath);
      wasInReader = wasBeside = false;
      restoreSplit();
    },
  };
}
