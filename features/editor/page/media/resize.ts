// Gives a picture another width by dragging the handle at its side.

import { onPointerDrag } from '../pointer-drag.ts';

/** The smallest width that dragging gives, in pixels. */
const MEDIA_MIN_WIDTH = 64;

export interface WidthDrag {
  /** The widest that fits, in pixels. */
  limit(): number;
  /** Called on release with the width in whole pixels. */
  onDone(width: number): void;
}

export function dragWidth(handle: HTMLElement, target: HTMLElement, drag: WidthDrag): void {
  onPointerDrag(handle, (press) => {
    const start = target.getBoundingClientRect().width;
    const widest = Math.max(MEDIA_MIN_WIDTH, drag.limit());
    let width = Math.round(start);
    return {
      onMove({ clientX }) {
        const wanted = start + clientX - press.clientX;
        width = Math.round(Math.min(widest, Math.max(MEDIA_MIN_WIDTH, wanted)));
        target.style.width = `${width}px`;
      },
      onEnd(isCancelled) {
        if (isCancelled) target.style.width = `${Math.round(start)}px`;
        else drag.onDone(width);
      },
    };
  });
}
