// Where the keyboard and the pointer were last.

const CONTROLS = 'button, a[href], input, select, textarea, [tabindex], [contenteditable="true"]';
const REMEMBERED = 6;

export function createFocusMemory() {
  let focused: HTMLElement[] = [];
  let focusedAt = Number.NEGATIVE_INFINITY;
  let pressed: HTMLElement | undefined;
  let pressedAt = Number.NEGATIVE_INFINITY;

  return {
    focused(element: Element): void {
      focused = [...focused.filter((other) => other !== element), element as HTMLElement];
      focused = focused.slice(-REMEMBERED);
      focusedAt = performance.now();
    },
    pressed(element: Element): void {
      const control = element.closest<HTMLElement>(CONTROLS);
      if (!control) return;
      pressed = control;
      pressedAt = performance.now();
    },
    /** The keyboard is with the page itself now, and with none of its controls. */
    left(): void {
      focused = [];
      pressed = undefined;
    },
    /** What opened `surface`: the control last used, by either means. */
    triggerFor(surface: Element): HTMLElement | undefined {
      const isTrigger = (element: HTMLElement | undefined) =>
        element?.checkVisibility({ visibilityProperty: true }) &&
        element !== document.body &&
        !surface.contains(element);
      const byFocus = focused.findLast(isTrigger);
      return (pressedAt >= focusedAt ? [pressed, byFocus] : [byFocus, pressed]).find(isTrigger);
    },
  };
}
