// The place in a note, carried through everything that draws the pane anew.

import type { EditorView } from '@codemirror/view';
import { type BlockMap, noteBlockMap } from '#features/rendering/common/block-map.ts';
import {
  type Click,
  editingAnchor,
  type Hold,
  holdEditingAt,
  holdElement,
  holdReadingAt,
  keepShownBlock,
  type NotePoint,
  notePointAt,
  positionAtPoint,
  readingAnchor,
  type ScrollAnchor,
  scrollerOf,
} from './place.ts';

/** Where one was before the pane changed. */
export interface Place {
  scroller: HTMLElement | undefined;
  top: number;
  /** Where the visible text began in the window: the toolbar of an editor takes its room from it. */
  edge: number;
  anchor: ScrollAnchor | undefined;
}

/** A click this near to the text's new edge would end up behind the toolbar. */
const LINE_PX = 32;

/** Above a heading that one was led to. */
const HEADING_PX = 12;

export function createPlaceKeeper(mount: HTMLElement, sheet: HTMLElement) {
  let hold: Hold | undefined;
  /** Editing began with a click: the text stayed under the pointer, and stays there at the end. */
  let isUnderPointer = false;
  let blocks: { text: string; map: BlockMap } | undefined;
  const scroller = () => scrollerOf(mount, sheet);

  function mapOf(text: string): BlockMap {
    if (blocks?.text !== text) blocks = { text, map: noteBlockMap(text) };
    return blocks.map;
  }

  function place(anchorIn: (scroller: HTMLElement) => ScrollAnchor | undefined): Place {
    const area = scroller();
    const top = area?.scrollTop ?? 0;
    const anchor = area && top > 0 ? anchorIn(area) : undefined;
    return { scroller: area, top, edge: area ? edgeOf(area) : 0, anchor };
  }

  /** The line at the top stays at the top, unless all of the text is to stay. */
  function moved({ line, top }: ScrollAnchor, edge: number, area: HTMLElement): ScrollAnchor {
    return { line, top: isUnderPointer ? top : top + edgeOf(area) - edge };
  }

  return {
    scroller,
    pointAt: (click: Click, text: string) => notePointAt(click, mount, mapOf(text), text),
    whileReading: (text: string) => place((area) => readingAnchor(mount, area, mapOf(text))),
    whileEditing: (view: EditorView) =>
      place((area) => editingAnchor(view, area, mapOf(view.state.doc.toString()))),

    /** The editor keeps the place while it settles, or what was clicked. */
    editAt(
      { scroller: before, top, edge, anchor }: Place,
      view: EditorView,
      click?: NotePoint,
    ): void {
      if (before) before.scrollTop = top;
      const area = scroller() ?? before;
      if (!anchor || !area) return;
      isUnderPointer = click !== undefined && click.clientY > edgeOf(area) + LINE_PX;
      hold = holdEditingAt(moved(click ?? anchor, edge, area), view, area);
    },
    /** Of the text that was clicked. */
    positionAt: (click: NotePoint, view: EditorView) =>
      positionAtPoint(view, click, () => hold?.bring()),
    readAt({ scroller: area, top, edge, anchor }: Place, text: string): void {
      if (!area) return;
      area.scrollTop = top;
      if (anchor) hold = holdReadingAt(moved(anchor, edge, area), mount, area, mapOf(text));
      isUnderPointer = false;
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
    /** A heading comes to the top, and stays there while a long note settles. */
    toHeading(heading: HTMLElement): void {
      hold?.release();
      const area = scroller();
      if (area) hold = holdElement(heading, edgeOf(area) + HEADING_PX, area);
    },
    /** The editor has measured itself; scrolled meanwhile, it would begin again and again. */
    settle: () => queueMicrotask(() => hold?.correct()),
    release(): void {
      hold?.release();
      hold = undefined;
    },
  };
}

function edgeOf(scroller: HTMLElement): number {
  return scroller.getBoundingClientRect().top;
}
