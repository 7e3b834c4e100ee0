// Single-key shortcuts must not fire while the user writes.

export function isTypingTarget(): boolean {
  const focused = document.activeElement;
  if (!focused) return false;
  return (
    (focused as HTMLElement).isContentEditable ||
    focused.closest('[contenteditable=""], [contenteditable="true"]') !== null ||
    focused.matches('input, textarea, select')
  );
}

/** A field alone: an editor deals with its keys itself. */
export function isInField(): boolean {
  return document.activeElement?.matches('input, textarea') ?? false;
}
