// Who lives in the command bar presses its keys while the window still starts.

import { createElement } from '#base/ui/markup.ts';

export function isCommandBarChord(event: KeyboardEvent): boolean {
  const { key, metaKey, ctrlKey, shiftKey, altKey } = event;
  return (metaKey || ctrlKey) && !shiftKey && !altKey && key.toLowerCase() === 'k';
}

/** Keeps what is typed for the bar. The answered function hands it over, if the bar was asked for. */
export function holdCommandBarKeys(): (openBar: (text: string) => void) => void {
  const field = createElement<HTMLInputElement>(
    '<input class="ui-unseen" autocomplete="off" data-i18n-aria-label="cmdbar.aria.search" />',
  );
  const press = (event: KeyboardEvent) => {
    if (event.key === 'Escape') field.remove();
    if (!isCommandBarChord(event)) return;
    event.preventDefault();
    if (!field.isConnected) document.body.append(field);
    field.focus();
  };
  window.addEventListener('keydown', press);
  return (openBar) => {
    window.removeEventListener('keydown', press);
    const isWaiting = document.activeElement === field; // else something else came in between
    field.remove();
    if (isWaiting) openBar(field.value);
  };
}
