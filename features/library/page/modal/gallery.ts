// The sources of the library as covers in rows.

import { iconHtml } from '#base/common/icons.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import type { CorpusGraph, LibraryViewNode, ViewGraph } from '../../common/corpus-graph.ts';
import { kindCounts, LIBRARY_KIND_COLOURS, type LibraryPreset } from '../../common/views.ts';
import { kindLabel, swatch } from './figures.ts';

export function galleryElements(
  graph: CorpusGraph,
  { nodes }: ViewGraph,
  preset: LibraryPreset,
): HTMLElement[] {
  if (nodes.length === 0) {
    const key = preset.id === 'personas' ? 'noPersonas' : 'empty';
    return [textElement('p', 'biblio-gallery-empty ui-hint', translate(`library.gallery.${key}`))];
  }
  return [galleryHead(graph, nodes, preset), ...nodes.map(cardElement)];
}

function galleryHead(
  graph: CorpusGraph,
  nodes: readonly LibraryViewNode[],
  { byAuthor }: LibraryPreset,
): HTMLElement {
  const head = createElement('<header class="biblio-gallery-head ui-hint"></header>');
  const line = (text: string) => head.append(textElement('span', '', text));
  if (!byAuthor) {
    line(translatePlural('library.count.sources', nodes.length));
    for (const [kind, n] of kindCounts(nodes)) {
      const segment = createElement(`<span>${swatch(kind)}</span>`);
      segment.append(translatePlural(`library.count.${kind}`, n));
      head.append(segment);
    }
    return head;
  }
  const authors = nodes.filter(({ kind }) => kind === 'author').length;
  line(translatePlural('library.count.authors', authors));
  line(translatePlural('library.count.sources', graph.nodes.length));
  if (authors === 0) line(translate('library.gallery.noAuthorsHint'));
  return head;
}

function cardElement({
  id,
  title,
  kind,
  author,
  publishedYear,
  members,
}: LibraryViewNode): HTMLElement {
  const card = createElement('<button type="button" class="biblio-card"></button>');
  card.dataset.card = id;
  card.title = title;
  const about =
    kind === 'author' ? translatePlural('library.count.sources', members.length) : publishedYear;
  const tags = [kindLabel(kind), about].filter(Boolean).join(' · ');
  const status = textElement('span', 'biblio-card-status');
  status.hidden = true;
  card.append(
    coverBox('biblio-card-cover', kind, title),
    textElement('b', 'biblio-card-title', title),
    ...(kind !== 'author' && author && author !== title ? [textElement('span', '', author)] : []),
    textElement('span', 'biblio-card-tags', tags),
    status,
  );
  return card;
}

/** A sign stands in it until its picture has come. */
export function coverBox(
  className: string,
  kind: LibraryViewNode['kind'],
  title: string,
): HTMLElement {
  const box = createElement(`<span class="biblio-cover ${className}"></span>`);
  box.style.setProperty('--cover', LIBRARY_KIND_COLOURS[kind]);
  if (kind === 'author') box.innerHTML = iconHtml('spark');
  else {
    const [letter = '?'] = title;
    box.textContent = letter.toUpperCase();
  }
  return box;
}

/** A box has one picture; one that cannot be shown leaves the sign. */
export function showCover(box: HTMLElement, url: string): void {
  if (box.querySelector('img')) return;
  const image = document.createElement('img');
  image.className = 'biblio-card-img';
  image.alt = '';
  image.loading = 'lazy';
  image.addEventListener('load', () => box.classList.add('has-img'));
  image.addEventListener('error', () => image.remove());
  image.src = url;
  box.append(image);
}
