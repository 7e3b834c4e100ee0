// When the editor shows the Markdown behind what it draws, and what scrolls around it.

import type { EditorSelection } from '@codemirror/state';

/** Whether a part of the selection, the bare cursor included, meets a stretch or one of its ends. */
export function isTouched({ ranges }: EditorSelection, from: number, to: number): boolean {
  return ranges.some((range) => range.from <= to && range.to >= from);
}

/** The nearest ancestor that has something to scroll. */
export function scrollerAround(element: HTMLElement): HTMLElement | undefined {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const overflows = parent.scrollHeight > parent.clientHeight + 1;
    if (overflows && /auto|scroll|overlay/.test(getComputedStyle(parent).overflowY)) return parent;
  }
  return undefined;
}
