// Rows of the panels beside the library.

import { createElement, textElement } from '#base/ui/markup.ts';

export function rowButton(className: string, text: string, aside = ''): HTMLButtonElement {
  const row = createElement<HTMLButtonElement>(
    `<button type="button" class="${className} ui-row"></button>`,
  );
  row.append(textElement('span', 'ui-row-t', text));
  if (aside) row.append(textElement('span', 'ui-row-m', aside));
  return row;
}

/** A heading and what stands below it; nothing without either. */
export function section(heading: string, ...content: (HTMLElement | string)[]): HTMLElement {
  const dom = document.createElement('section');
  dom.append(textElement('h4', '', heading));
  for (const part of content) {
    dom.append(typeof part === 'string' ? textElement('p', '', part) : part);
  }
  return dom;
}
