// Elements from markup.

import { relocalizeMarkup } from '../page/relocalize.ts';

/**
 * The element that `markup` describes. Texts are named in `data-i18n` attributes: they are filled
 * here and follow the language afterwards. What comes from data must be escaped.
 */
export function createElement<Kind extends HTMLElement = HTMLElement>(markup: string): Kind {
  const template = document.createElement('template');
  template.innerHTML = markup.trim();
  relocalizeMarkup(template.content);
  return template.content.firstElementChild as Kind;
}

export function textElement(tag: string, className: string, text = ''): HTMLElement {
  const element = document.createElement(tag);
  element.className = className;
  element.textContent = text;
  return element;
}
