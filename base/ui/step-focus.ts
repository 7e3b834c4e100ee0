// Arrow keys among controls that stand together.

/** To the next of `controls`, or the one before; round at the ends. */
export function stepFocus(controls: readonly HTMLElement[], step: 1 | -1): void {
  const at = controls.indexOf(document.activeElement as HTMLElement);
  const next = at < 0 && step < 0 ? -1 : (at + step) % controls.length;
  controls.at(next)?.focus();
}
