// The library in figures: what the header counts, and the bar and the legend over the graph.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import {
  type CorpusGraph,
  countClusters,
  type LibraryViewNode,
  type ViewGraph,
} from '../../common/corpus-graph.ts';
import { tensionsOf } from '../../common/display.ts';
import {
  kindCounts,
  LIBRARY_KIND_COLOURS,
  type LibraryPreset,
  tensionShare,
} from '../../common/views.ts';

/** A figure and what it counts. */
export function countChip(n: number, noun: string): HTMLElement {
  const chip = createElement(`<span><b>${n}</b> </span>`);
  chip.classList.toggle('is-tension', noun === 'library.noun.tensions' && n > 0);
  chip.append(translatePlural(noun, n));
  return chip;
}

export function kindLabel(kind: LibraryViewNode['kind']): string {
  return translate(`library.kind.${kind}`);
}

export function headerCount(
  graph: CorpusGraph,
  shown: ViewGraph,
  { byAuthor }: LibraryPreset,
): string {
  if (byAuthor) {
    const authors = shown.nodes.filter(({ kind }) => kind === 'author').length;
    return [
      translatePlural('library.count.authors', authors),
      translatePlural('library.count.sources', graph.nodes.length),
    ].join(' · ');
  }
  return [
    translatePlural('library.count.sources', shown.nodes.length),
    translatePlural('library.count.tensions', tensionsIn(shown)),
  ].join(' · ');
}

export function statisticsMarkup(graph: CorpusGraph): string {
  const tensions = tensionsIn(graph);
  const clusters = countClusters(graph);
  const share = tensionShare(graph);
  const swatches = kindCounts(graph.nodes).map(
    ([kind, n]) =>
      `<span title="${escapeHtml(`${kindLabel(kind)} : ${n}`)}">${swatch(kind)}${n}</span>`,
  );
  return [
    cell(graph.nodes.length, translate('library.stat.sources')),
    cell(graph.edges.length - tensions, translate('library.stat.links')),
    cell(clusters, translatePlural('library.stat.clusters', clusters)),
    cell(tensions, translate('library.stat.tensions'), tensions > 0),
    `<span class="biblio-stat-rep"><b>${swatches.join('') || '—'}</b>${escapeHtml(translate('library.stat.distribution'))}</span>`,
    cell(`${share}%`, translate('library.stat.globalTension'), share > 0),
  ].join('');
}

/** `most`: what the graph draws of them. */
export function legendMarkup({ nodes }: ViewGraph, most: number): string {
  const kinds = kindCounts(nodes).map(
    ([kind]) => `<span>${swatch(kind)}${escapeHtml(kindLabel(kind))}</span>`,
  );
  const counts = { n: most, total: nodes.length };
  const extract = nodes.length > most ? translate('library.graph.extract', counts) : '';
  return `
    <button type="button" class="btn-ghost btn-sm" data-act="kbd-gallery" data-i18n="library.graph.keyboardAlt"></button>
    ${kinds.join('')}<span class="is-tension"><i class="biblio-swatch"></i>${escapeHtml(translate('library.legend.tension'))}</span>
    ${extract && `<span data-slot="extract">${escapeHtml(extract)}</span>`}`;
}

/** Its name, and what is worth knowing before one selects it. */
export function nodeTooltip(shown: ViewGraph, id: string): string {
  const node = shown.nodes.find((node) => node.id === id);
  if (!node) return '';
  const { title, kind, members } = node;
  if (kind === 'author') {
    return `${title} · ${translatePlural('library.count.sources', members.length)}`;
  }
  const tensions = tensionsOf(shown, id).length;
  return tensions > 0 ? `${title} · ${translatePlural('library.count.tensions', tensions)}` : title;
}

export function swatch(kind: LibraryViewNode['kind']): string {
  return `<i class="biblio-swatch" style="background:${LIBRARY_KIND_COLOURS[kind]}"></i>`;
}

function tensionsIn({ edges }: Pick<CorpusGraph, 'edges'>): number {
  return edges.filter(({ kind }) => kind === 'tension').length;
}

function cell(value: number | string, label: string, isTension = false): string {
  return `<span class="${isTension ? 'is-tension' : ''}"><b>${value}</b>${escapeHtml(label)}</span>`;
}
