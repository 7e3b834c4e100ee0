// The button over the universe that brings the picked notes together.

import './picked-notes.css';
import { onModKey } from '#base/page/mod-keys.ts';
import { createElement, textElement } from '#base/ui/markup.ts';

export interface PickedNotes {
  /** In the order in which they were picked. */
  paths(): readonly string[];
  /** Called at each change. */
  follow(changed: () => void): void;
  synthesize(paths: readonly string[]): void;
}

const FEWEST_NOTES = 2;

export function offerSynthesis({ paths, follow, synthesize }: PickedNotes): void {
  const button = createElement<HTMLButtonElement>(
    '<button type="button" id="synth-fab" class="btn-primary" hidden><span data-i18n="synth.fab.label"></span></button>',
  );
  const count = textElement('span', 'synth-fab-count');
  button.append(count);
  document.body.append(button);

  function run(): void {
    const picked = paths();
    if (picked.length >= FEWEST_NOTES) synthesize(picked);
  }

  button.addEventListener('click', run);
  onModKey({ key: 's', shift: true }, run);
  follow(() => {
    const { length } = paths();
    button.hidden = length < FEWEST_NOTES;
    count.textContent = String(length);
  });
}
