// A page that was opened: the passages taken from it, with the words of the question marked.

import { foldLetters } from '#base/common/prose/letters.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { liveSourceStatus, siteOf } from '../figures.ts';
import type { Item } from '../items.ts';
import { createPageLink, showPageLink } from '../page-link.ts';
import type { EvidenceChunk } from '../page-text.ts';
import type { ResearchSource } from '../state.ts';
import { skipReasonText } from '../texts.ts';

/** How wide the lines are that stand in for a text, in percent. */
const SKELETON_WIDTHS = [92, 78, 86, 64, 72, 58, 80];

export function createReadingPage(keywords: () => ReadonlySet<string>): Item<ResearchSource> {
  const dom = createElement(`
    <article class="crawler-page crawler-reading">
      <header class="crawler-reading-head"><p class="crawler-reading-meta"></p></header>
      <p class="crawler-reading-notice"></p>
      <div class="crawler-reading-body"></div>
    </article>`);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.crawler-reading-${name}`)!;
  const [meta, notice, body] = [part('meta'), part('notice'), part('body')];
  const link = createPageLink('crawler-reading-title');
  meta.before(link);
  let shown: readonly EvidenceChunk[] | 'skeleton' | undefined;

  return {
    dom,
    update(source) {
      const { id, status, reason, chunks } = source;
      dom.dataset.page = id;
      dom.dataset.status = liveSourceStatus(source);
      showPageLink(link, source);
      meta.textContent = metaLine(source);
      notice.hidden = status !== 'skip';
      notice.textContent = reason
        ? translate('crawler.browser.skipNotice', { reason: skipReasonText(reason) })
        : translate('crawler.source.skip');
      const next = chunks.length === 0 && status !== 'skip' ? 'skeleton' : chunks;
      if (next === shown) return;
      shown = next;
      body.replaceChildren(
        ...(next === 'skeleton'
          ? SKELETON_WIDTHS.map(skeletonLine)
          : next.map((chunk) => chunkParagraph(chunk, keywords()))),
      );
    },
  };
}

function metaLine({ url, status, ms, chunkCount }: ResearchSource): string {
  const facts = [siteOf(url)];
  if (status === 'fetching') facts.push(translate('crawler.browser.loading'));
  if (status === 'read') {
    if (ms !== undefined) facts.push(translate('crawler.browser.readIn', { ms }));
    facts.push(translate('crawler.source.chunks', { n: chunkCount }));
  }
  return facts.join(' · ');
}

function skeletonLine(width: number): HTMLElement {
  const line = textElement('span', 'crawler-skeleton');
  line.style.setProperty('--w', `${width}%`);
  return line;
}

function chunkParagraph({ id, text }: EvidenceChunk, keywords: ReadonlySet<string>): HTMLElement {
  const paragraph = textElement('p', 'crawler-chunk');
  paragraph.dataset.chunk = id;
  for (const word of text.split(/\s+/)) {
    const span = textElement('span', 'crawler-w', word);
    if (keywords.has(foldLetters(word).replace(/[^a-z0-9-]/g, ''))) span.dataset.kw = 'true';
    paragraph.append(paragraph.firstChild ? ' ' : '', span);
  }
  return paragraph;
}
