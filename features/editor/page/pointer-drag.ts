// Handles that are dragged: they keep the pointer until it is let go, wherever it goes.

export interface PointerDrag {
  onMove(event: PointerEvent): void;
  /** `isCancelled` when the system took the pointer away. */
  onEnd(isCancelled: boolean): void;
}

/** `begin` is called at each press. The press does nothing else: the focus stays where it is. */
export function onPointerDrag(
  handle: HTMLElement,
  begin: (press: PointerEvent) => PointerDrag,
): void {
  handle.addEventListener('pointerdown', (press) => {
    press.preventDefault();
    press.stopPropagation();
    handle.setPointerCapture(press.pointerId);
    const { onMove, onEnd } = begin(press);
    const end = ({ type }: PointerEvent) => {
      handle.removeEventListener('pointermove', onMove);
      handle.removeEventListener('pointerup', end);
      handle.removeEventListener('pointercancel', end);
      onEnd(type === 'pointercancel');
    };
    handle.addEventListener('pointermove', onMove);
    handle.addEventListener('pointerup', end);
    handle.addEventListener('pointercancel', end);
  });
  handle.addEventListener('mousedown', (event) => event.preventDefault());
}
