// Shows what Kivo said of the universe. Whatever comes from a model goes in as text.

import { translate } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { type GraphAnswer, readLines, type SuggestedLink, type SuggestedNode } from './answer.ts';

export interface NoteLinks {
  findNote(title: string): string | undefined;
  selectNode(id: string): void;
}

/** Links, bold and slanted words; a star inside a word is only a star. */
const MARKED =
  /\[\[([^\]|]+)(?:\|[^\]]*)?\]\]|\*\*(.+?)\*\*|(?<![*\p{L}\p{N}])\*([^*]+)\*(?![*\p{L}\p{N}])/gu;

export function answerSections(answer: GraphAnswer, links: NoteLinks): HTMLElement[] {
  const { summary, insights, suggestions, newNodes, newLinks } = answer;
  const said = (name: string, text: string) =>
    text ? [section(`kivo.section.${name}`, ...paragraphs(text, links))] : [];
  return [
    ...said('summary', summary),
    ...said('insights', insights),
    ...said('actions', suggestions),
    ...(newNodes.length > 0
      ? [section('kivo.section.ghostNodes', listOf('kivo-ghosts', newNodes.map(ghostChip)))]
      : []),
    ...(newLinks.length > 0
      ? [section('kivo.section.suggestedLinks', listOf('kivo-list', newLinks.map(linkItem)))]
      : []),
  ];
}

/** `titleKey` names its heading's text. */
export function section(titleKey: string, ...content: readonly Node[]): HTMLElement {
  const element = createElement(
    `<section class="kivo-section"><h3 class="ui-label" data-i18n="${titleKey}"></h3></section>`,
  );
  element.append(...content);
  return element;
}

/** `key` names the text. */
export function paragraph(key: string): HTMLElement {
  return textElement('p', '', translate(key));
}

function paragraphs(text: string, links: NoteLinks): HTMLElement[] {
  const { lines, isList } = readLines(text);
  const elements = lines.map((line) => {
    const element = document.createElement(isList ? 'li' : 'p');
    appendMarked(element, line, links);
    return element;
  });
  return isList ? [listOf('kivo-list', elements)] : elements;
}

function appendMarked(parent: HTMLElement, text: string, links: NoteLinks): void {
  let end = 0;
  for (const found of text.matchAll(MARKED)) {
    const [whole, target, bold, slanted] = found;
    parent.append(text.slice(end, found.index));
    end = found.index + whole.length;
    if (target !== undefined) parent.append(noteChip(target.trim(), links));
    else {
      const element = document.createElement(bold === undefined ? 'em' : 'strong');
      appendMarked(element, bold ?? slanted ?? '', links);
      parent.append(element);
    }
  }
  parent.append(text.slice(end));
}

function noteChip(title: string, { findNote, selectNode }: NoteLinks): HTMLElement {
  const id = findNote(title);
  if (id === undefined) return textElement('span', 'kivo-wiki', title);
  const chip = textElement('button', 'kivo-wiki zr-wiki', title) as HTMLButtonElement;
  chip.type = 'button';
  chip.dataset.target = id;
  chip.addEventListener('click', () => selectNode(id));
  return chip;
}

function ghostChip({ name, rationale }: SuggestedNode): HTMLElement {
  const item = document.createElement('li');
  const chip = textElement('span', 'kivo-ghost-chip ctl-chip', `○ ${name}`);
  if (rationale) chip.title = rationale;
  item.append(chip);
  return item;
}

function linkItem({ src, tgt, rationale }: SuggestedLink): HTMLElement {
  const item = textElement('li', 'kivo-link', `${src} → `);
  item.append(textElement('em', '', tgt));
  if (rationale) item.append(textElement('span', 'kivo-why', ` · ${rationale}`));
  return item;
}

function listOf(className: string, items: readonly HTMLElement[]): HTMLElement {
  const list = textElement('ul', className);
  list.append(...items);
  return list;
}
