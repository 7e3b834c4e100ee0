// All that a research did: its phases, its queries, the pages that it opened, and its log.

import { translate } from '#base/page/i18n.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import type { CrawlerEvent } from './events.ts';
import {
  isRetryableSource,
  liveSourceStatus,
  logTimeOffset,
  openedSources,
  retainedCount,
  siteOf,
} from './figures.ts';
import { createItems, type Item } from './items.ts';
import { createPageLink, showPageLink } from './page-link.ts';
import type { ResearchQuery, ResearchSource, ResearchState } from './state.ts';
import { PANEL_PHASES, panelPhaseStatuses } from './steps.ts';
import { failureText, researchLogLine, skipReasonText } from './texts.ts';

export interface DetailsOptions {
  /** Reads a page again; settles when that is over. */
  retry(source: ResearchSource): Promise<unknown>;
}

const LOG_COLLAPSED_LINES = 8;

export function createResearchDetails({ retry }: DetailsOptions) {
  const dom = createElement(`
    <section id="crawler-details" class="crawler-details" data-i18n-aria-label="crawler.details">
      <ol class="crawler-phases" data-i18n-aria-label="crawler.stepsLabel">
        ${PANEL_PHASES.map((phase) => `<li class="crawler-phase" data-phase="${phase}" data-i18n="crawler.phase.${phase}"></li>`).join('')}
      </ol>
      <p class="crawler-error" hidden></p>
      <section class="crawler-section">
        <h4 class="crawler-h" data-i18n="crawler.queries"></h4>
        <ul class="crawler-list crawler-queries"></ul>
      </section>
      <section class="crawler-section">
        <h4 class="crawler-h"><span data-i18n="crawler.sources"></span> <span class="crawler-h-count"></span></h4>
        <ul class="crawler-list crawler-sources"></ul>
      </section>
      <section class="crawler-section">
        <h4 class="crawler-h"><span data-i18n="crawler.log"></span>
          <button type="button" class="btn-ghost btn-sm crawler-log-all" aria-pressed="false"></button></h4>
        <ol class="crawler-log" data-all="false"></ol>
      </section>
    </section>`);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.crawler-${name}`)!;
  const [error, sourceCount, log, logAll] = [
    ...[part('error'), part('h-count'), part('log'), part('log-all')],
  ] as const;
  const retrying = new Set<string>();
  let shown: ResearchState | undefined;

  const queries = createItems(part('queries'), ({ id }: ResearchQuery) => id, createQueryItem);
  const sources = createItems(
    part('sources'),
    ({ id }: ResearchSource) => id,
    () => createSourceItem(retrying, retryOnce),
  );
  const lines = createItems(
    log,
    (event: CrawlerEvent) => event,
    (event) => ({ dom: logLine(event, shown!.startedAt) }),
  );

  function createQueryItem({ query }: ResearchQuery): Item<ResearchQuery> {
    const dom = textElement('li', 'crawler-query');
    const meta = textElement('span', 'crawler-query-meta');
    dom.append(textElement('span', 'crawler-query-text', query), meta);
    return {
      dom,
      update(query) {
        const { sentAt, hits } = query;
        const status = sentAt === null ? 'planned' : hits === null ? 'pending' : 'done';
        dom.dataset.status = status;
        meta.textContent =
          status === 'done'
            ? translate('crawler.query.retained', { n: hits, k: retainedCount(query, shown!) })
            : translate(`crawler.query.${status}`);
      },
    };
  }

  async function retryOnce(source: ResearchSource): Promise<void> {
    if (retrying.has(source.id)) return;
    retrying.add(source.id);
    showSources();
    try {
      await retry(source);
    } catch {
      // The research itself tells how the page could not be read.
    } finally {
      retrying.delete(source.id);
      showSources();
    }
  }

  function showSources(): void {
    const opened = shown ? openedSources(shown) : [];
    sourceCount.textContent = opened.length > 0 ? String(opened.length) : '';
    sources.show(opened);
  }

  function showLogAll(): void {
    const isAll = log.dataset.all === 'true';
    logAll.textContent = translate(`crawler.details.${isAll ? 'logLess' : 'logAll'}`);
    logAll.setAttribute('aria-pressed', String(isAll));
  }

  logAll.addEventListener('click', () => {
    log.dataset.all = String(log.dataset.all !== 'true');
    showLogAll();
    log.scrollTop = log.scrollHeight;
  });

  return {
    dom,
    /** Without a research everything is empty. */
    show(state: ResearchState | undefined): void {
      shown = state;
      const phases = state && panelPhaseStatuses(state.steps);
      for (const phase of PANEL_PHASES) {
        const item = dom.querySelector<HTMLElement>(`[data-phase="${phase}"]`)!;
        item.dataset.status = phases?.[phase] ?? 'pending';
      }
      error.hidden = state?.status !== 'error';
      error.textContent = translate('crawler.details.error', {
        message: failureText(state?.error ?? ''),
      });
      queries.show(state?.queries ?? []);
      showSources();
      const events = state?.log ?? [];
      lines.show(events);
      logAll.hidden = events.length <= LOG_COLLAPSED_LINES;
      showLogAll();
      log.scrollTop = log.scrollHeight;
    },
    showSource(id: string, isStill: boolean): void {
      const item = sources.find(id);
      if (!item) return;
      dom.querySelector('[data-focus]')?.removeAttribute('data-focus');
      item.dataset.focus = 'true';
      item.scrollIntoView({ block: 'nearest', behavior: isStill ? 'auto' : 'smooth' });
    },
  };
}

function createSourceItem(
  retrying: ReadonlySet<string>,
  retry: (source: ResearchSource) => void,
): Item<ResearchSource> {
  const dom = createElement(`
    <li class="crawler-source">
      <span class="crawler-dot ui-dot"></span>
      <span class="crawler-source-meta"></span>
      <button type="button" class="btn-ghost btn-sm crawler-retry" data-i18n="crawler.details.retry"></button>
    </li>`);
  const link = createPageLink('crawler-source-title');
  const meta = dom.querySelector('.crawler-source-meta')!;
  const again = dom.querySelector<HTMLButtonElement>('.crawler-retry')!;
  let shown: ResearchSource;
  meta.before(link);
  again.addEventListener('click', () => retry(shown));
  return {
    dom,
    update(source) {
      shown = source;
      dom.id = `crawler-src-${source.id}`;
      dom.dataset.status = liveSourceStatus(source);
      const name = source.title || siteOf(source.url);
      dom.setAttribute('aria-label', `${translate(`crawler.source.${source.status}`)} — ${name}`);
      showPageLink(link, source);
      meta.textContent = sourceMetaLine(source);
      again.hidden = !isRetryableSource(source) && !retrying.has(source.id);
      again.disabled = retrying.has(source.id);
    },
  };
}

function sourceMetaLine({ url, status, reason, chunkCount, claims }: ResearchSource): string {
  const facts = [siteOf(url)];
  if (status === 'skip' && reason) facts.push(skipReasonText(reason));
  if (status === 'fetching') facts.push(translate('crawler.source.fetching'));
  if (status === 'read') {
    facts.push(translate('crawler.source.chunks', { n: chunkCount }));
    if (claims.length > 0) facts.push(translate('crawler.source.claims', { n: claims.length }));
  }
  return facts.join(' · ');
}

function logLine(event: CrawlerEvent, startedAt: number): HTMLElement {
  const line = textElement('li', 'crawler-log-line');
  line.dataset.type = event.type;
  line.dataset.at = String(event.at);
  line.append(
    textElement('time', 'crawler-log-time', logTimeOffset(event.at, startedAt)),
    textElement('span', 'crawler-log-text', researchLogLine(event)),
  );
  return line;
}
