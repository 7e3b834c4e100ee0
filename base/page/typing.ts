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
