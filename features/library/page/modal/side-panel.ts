// What stands beside the library while a source or an author is chosen.

import { iconHtml } from '#base/common/icons.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import type { CorpusGraph, LibrarySource, LibraryViewNode } from '../../common/corpus-graph.ts';
import type { LibraryOperations, PersonaTarget, SourceDetails } from '../operations.ts';
import { type Answers, createAnswers } from './answers.ts';
import type { CoverUrls } from './cover-urls.ts';
import { coverBox, showCover } from './gallery.ts';
import { createPersonaChat } from './persona-chat.ts';
import { section } from './rows.ts';

export interface SideContext {
  operations: LibraryOperations;
  covers: CoverUrls;
  facts: SourceFacts;
  /** All sources of the library, and what joins them. */
  graph(): CorpusGraph;
  selectSource(source: LibrarySource): void;
  openTension(a: string, b: string): void;
  edit(source: LibrarySource): void;
  changeCover(source: LibrarySource, file: File): void;
  close(): void;
}

export interface SourceFacts {
  details: Answers<SourceDetails>;
  summaries: Answers<string | null>;
  bios: Answers<string | null>;
  ideas: Answers<string[] | null>;
}

export function createSourceFacts(): SourceFacts {
  return {
    details: createAnswers(),
    summaries: createAnswers(),
    bios: createAnswers(),
    ideas: createAnswers(),
  };
}

/** The cover, the name, and what closes the panel. */
export function sideHead(
  { kind, title, cover }: Pick<LibraryViewNode, 'kind' | 'title' | 'cover'>,
  about: HTMLElement,
  { covers, close }: SideContext,
): HTMLElement {
  const head = createElement(`
    <header class="biblio-side-head">
      <div class="biblio-side-name"><h3></h3></div>
      <button type="button" class="btn-icon" data-act="deselect" data-i18n-aria-label="library.side.close">${iconHtml('close')}</button>
    </header>`);
  const box = coverBox('side-cover', kind, title);
  head.prepend(box);
  head.querySelector('h3')!.textContent = title;
  head.querySelector('.biblio-side-name')!.append(about);
  head.querySelector('button')!.addEventListener('click', close);
  if (cover) void covers.find(cover).then((url) => url && showCover(box, url));
  return head;
}

/** A place for a text that is still being found; without one it stays empty. */
export async function fillText(
  slot: HTMLElement,
  waiting: string,
  heading: string,
  text: Promise<string | readonly string[] | null>,
): Promise<void> {
  slot.replaceChildren(textElement('p', 'biblio-waiting ui-hint', waiting));
  const found = await text.catch(() => null);
  if (!found || found.length === 0) slot.replaceChildren();
  else if (typeof found === 'string') slot.replaceChildren(section(heading, found));
  else {
    const list = document.createElement('ul');
    list.append(...found.map((idea) => textElement('li', '', idea)));
    slot.replaceChildren(section(heading, list));
  }
}

/** Begins anew each time. */
export function openPersona(
  slot: HTMLElement,
  target: PersonaTarget,
  operations: LibraryOperations,
): void {
  const chat = createPersonaChat(target, operations);
  slot.hidden = false;
  slot.replaceChildren(chat.dom);
  chat.focus();
}
