// Gives a picture another width by dragging the handle at its side.

/** The smallest width that dragging gives, in pixels. */
export const MEDIA_MIN_WIDTH = 64;

export interface WidthDrag {
  /** The widest that fits, in pixels. */
  limit(): number;
  /** Called on release with the width in whole pixels. */
  onDone(width: number): void;
}

export function dragWidth(handle: HTMLElement, target: HTMLElement, drag: WidthDrag): void {
  handle.addEventListener('pointerdown', (press) => {
    press.preventDefault();
    press.stopPropagation();
    handle.setPointerCapture(press.pointerId);
    const start = target.getBoundingClientRect().width;
    const widest = Math.max(MEDIA_MIN_WIDTH, drag.limit());
    let width = Math.round(start);
    const move = ({ clientX }: PointerEvent) => {
      const wanted = start + clientX - press.clientX;
      width = Math.round(Math.min(widest, Math.max(MEDIA_MIN_WIDTH, wanted)));
      target.style.width = `${width}px`;
    };
    const release = ({ type }: PointerEvent) => {
      handle.removeEventListener('pointermove', move);
      handle.removeEventListener('pointerup', release);
      handle.removeEventListener('pointercancel', release);
      if (type === 'pointerup') drag.onDone(width);
      else target.style.width = `${Math.round(start)}px`;
    };
    handle.addEventListener('pointermove', move);
    handle.addEventListener('pointerup', release);
    handle.addEventListener('pointercancel', release);
  });
  // The press already did its work; the editor must not move its cursor for it.
  handle.addEventListener('mousedown', (event) => event.preventDefault());
}
