// What a research asks and what the web answers: its sub-questions, its queries, and their results.

import { iconHtml } from '#base/common/icons.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { siteOf } from '../figures.ts';
import { createItems, type Item } from '../items.ts';
import { createPageLink, showPageLink } from '../page-link.ts';
import type { ResearchQuery, ResearchSource, ResearchState } from '../state.ts';
import { showUnlessTyped } from './typed-text.ts';

interface Axis {
  text: string;
  at: number;
}

/** `isLed`: the robot marks the results. */
export function createSearchPage({ isLed }: { isLed(): boolean }) {
  const dom = createElement(`
    <article class="crawler-page crawler-kivo" data-page="kivo">
      <header class="crawler-kivo-head">
        <p class="crawler-kivo-question"></p>
        <ol class="crawler-axes" data-i18n-aria-label="crawler.browser.axes"></ol>
      </header>
      <div class="crawler-kivo-queries"></div>
    </article>`);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.crawler-${name}`)!;
  let shown: ResearchState;
  const queries = createItems(
    part('kivo-queries'),
    ({ id }: ResearchQuery) => id,
    () => createQuerySection(() => shown, isLed),
  );
  const axes = createItems(
    part('axes'),
    ({ text }: Axis) => text,
    ({ text }) => {
      const axis = textElement('li', 'crawler-axis', text);
      return {
        dom: axis,
        update({ at }) {
          axis.dataset.axis = String(at);
        },
      };
    },
  );
  return {
    dom,
    clear: () => queries.show([]),
    show(state: ResearchState): void {
      shown = state;
      part('kivo-question').textContent = state.question;
      const subQuestions = state.plan?.subQuestions ?? [];
      part('axes').hidden = subQuestions.length === 0;
      axes.show(subQuestions.map((text, at) => ({ text, at })));
      queries.show(state.queries);
    },
  };
}

function createQuerySection(
  research: () => ResearchState,
  isLed: () => boolean,
): Item<ResearchQuery> {
  const dom = createElement(`
    <section class="crawler-q">
      <div class="ctl-field ctl-sm crawler-q-field">${iconHtml('search')}<span class="crawler-q-text"></span></div>
      <ol class="crawler-results"></ol>
    </section>`);
  let shown: ResearchQuery;
  const results = createItems(
    dom.querySelector('ol')!,
    ({ id }: ResearchSource) => id,
    () => createResult((source) => (isLed() ? undefined : resultMark(source, shown, research()))),
  );
  return {
    dom,
    update(query) {
      shown = query;
      dom.dataset.query = query.id;
      dom.dataset.status =
        query.sentAt === null ? 'planned' : query.hits === null ? 'pending' : 'done';
      if (query.lens) dom.dataset.lens = query.lens;
      showUnlessTyped(dom.querySelector<HTMLElement>('.crawler-q-text')!, query.query);
      results.show(research().sources.filter(({ queryIds }) => queryIds.includes(query.id)));
    },
  };
}

/** Whether a result was of use; nothing as long as that is open. */
function resultMark(
  { fetchedAt, utility }: ResearchSource,
  { hits }: ResearchQuery,
  { status }: ResearchState,
): '' | 'kept' | 'dim' {
  if (status === 'running' && hits === null) return '';
  return fetchedAt !== undefined || utility !== undefined ? 'kept' : 'dim';
}

/** A result without a mark keeps the one that it has. */
function createResult(
  markOf: (source: ResearchSource) => string | undefined,
): Item<ResearchSource> {
  const dom = textElement('li', 'crawler-result');
  const link = createPageLink('crawler-result-title');
  const host = textElement('span', 'crawler-result-host');
  const snippet = textElement('p', 'crawler-result-snippet');
  dom.append(link, host, snippet);
  return {
    dom,
    update(source) {
      dom.dataset.source = source.id;
      dom.dataset.status = source.status;
      dom.dataset.mark = markOf(source) ?? dom.dataset.mark ?? '';
      showPageLink(link, source);
      host.textContent = siteOf(source.url);
      snippet.textContent = source.snippet;
    },
  };
}
