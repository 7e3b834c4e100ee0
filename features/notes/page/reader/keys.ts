// The keys of the reader.

export type ReaderKey = 'escape' | 'toggle-edit' | 'back';

export function readerKeyOf(event: KeyboardEvent): ReaderKey | undefined {
  const { key, metaKey, ctrlKey, altKey, target } = event;
  if (key === 'Escape') return 'escape';
  if ((metaKey || ctrlKey) && key.toLowerCase() === 'e') return 'toggle-edit';
  const isBack = (key === 'Backspace' || key === 'ArrowLeft') && (metaKey || ctrlKey || altKey);
  // In a field these keys move over words, and delete them.
  return isBack && !isEditable(target) ? 'back' : undefined;
}

function isEditable(target: EventTarget | null): boolean {
  if (!(target instanceof HTMLElement)) return false;
  return target.isContentEditable || target.matches('input, textarea, select');
}
