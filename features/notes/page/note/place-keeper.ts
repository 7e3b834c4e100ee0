// The place in a note, carried through everything that draws the pane anew.

import type { EditorView } from '@codemirror/view';
import { type BlockMap, noteBlockMap } from '#features/rendering/common/block-map.ts';
import {
  editingAnchor,
  type Hold,
  holdEditingAt,
  holdReadingAt,
  keepShownBlock,
  notePointAt,
  readingAnchor,
  type ScrollAnchor,
  scrollerOf,
} from './place.ts';

/** Where one was before the pane changed. */
export interface Place {
  scroller: HTMLElement | undefined;
  top: number;
  anchor: ScrollAnchor | undefined;
}

export function createPlaceKeeper(mount: HTMLElement, sheet: HTMLElement) {
  let hold: Hold | undefined;
  let blocks: { text: string; map: BlockMap } | undefined;
  const scroller = () => scrollerOf(mount, sheet);

  function mapOf(text: string): BlockMap {
    if (blocks?.text !== text) blocks = { text, map: noteBlockMap(text) };
    return blocks.map;
  }

  function place(anchorIn: (scroller: HTMLElement) => ScrollAnchor | undefined): Place {
    const area = scroller();
    const top = area?.scrollTop ?? 0;
    return { scroller: area, top, anchor: area && top > 0 ? anchorIn(area) : undefined };
  }

  return {
    scroller,
    pointAt: (event: MouseEvent, text: string) => notePointAt(event, mount, mapOf(text)),
    whileReading: (text: string) => place((area) => readingAnchor(mount, area, mapOf(text))),
    whileEditing: (view: EditorView) =>
      place((area) => editingAnchor(view, area, mapOf(view.state.doc.toString()))),

    /** The editor keeps the place while it settles. */
    editAt({ scroller: before, top, anchor }: Place, view: EditorView): void {
      if (before) before.scrollTop = top;
      const area = scroller() ?? before;
      if (anchor && area) hold = holdEditingAt(anchor, view, area);
    },
    readAt({ scroller: area, top, anchor }: Place, text: string): void {
      if (!area) return;
      area.scrollTop = top;
      if (anchor) hold = holdReadingAt(anchor, mount, area, mapOf(text));
    },
    /** Draws, and leaves what one looks at where it is. */
    still(draw: () => void): void {
      const area = scroller();
      const top = area?.scrollTop ?? 0;
      const holdShown = area && top > 0 ? keepShownBlock(mount, area) : undefined;
      draw();
      if (area) area.scrollTop = top;
      hold?.release();
      hold = holdShown?.();
    },
    toTop(): void {
      hold?.release();
      const area = scroller();
      if (area) area.scrollTop = 0;
    },
    /** The editor has measured itself; scrolled meanwhile, it would begin again and again. */
    settle: () => queueMicrotask(() => hold?.correct()),
    release(): void {
      hold?.release();
      hold = undefined;
    },
  };
}
