// A web research beside the conversation, while it goes on and afterwards.

import './panel.css';
import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { prefersStillness } from '#base/page/motion.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { createCrawlerBrowser } from './browser/browser.ts';
import { createResearchDetails } from './details.ts';
import type { CrawlerEvent } from './events.ts';
import {
  formatResearchDuration,
  liveSourceStatus,
  openedSources,
  researchElapsedMs,
  siteOf,
} from './figures.ts';
import { createItems, type Item } from './items.ts';
import { createKeepRow, type ResearchKeeping } from './keep-row.ts';
import { createRobotStage } from './robot/stage.ts';
import {
  newResearchState,
  type ResearchSource,
  type ResearchState,
  reduceResearch,
} from './state.ts';
import { researchLiveLine } from './texts.ts';

export interface CrawlerPanelOptions {
  /** Holds the panel. */
  host: HTMLElement;
  /** Brings the host into view. */
  revealHost(): void;
  /** Reads a page again and tells of it as part of the research. */
  retrySource(state: ResearchState, source: ResearchSource): Promise<unknown>;
  keeping?: ResearchKeeping | undefined;
  now?(): number;
}

const RESEARCH_KEEP_MAX = 5;
const DURATION_TICK_MS = 500;

export function mountCrawlerPanel({
  host,
  revealHost,
  retrySource,
  keeping,
  now = Date.now,
}: CrawlerPanelOptions) {
  const el = createElement(`
    <aside id="crawler-panel" class="crawler-panel" role="complementary" tabindex="-1" data-i18n-aria-label="crawler.title" hidden>
      <header class="crawler-head">
        <h2 class="crawler-title" data-i18n="crawler.title"></h2>
        <button type="button" class="ctl-chip crawler-details-btn" aria-controls="crawler-details">
          ${iconHtml('chevron')}<span data-i18n="crawler.details"></span>
        </button>
        <button type="button" class="crawler-close ctl-close btn-sm" data-i18n-aria-label="common.close">${iconHtml('close')}</button>
        <div class="crawler-head-meta">
          <span class="ctl-chip crawler-state"></span>
          <span class="ctl-chip crawler-count"></span>
          <time class="crawler-duration" data-i18n-aria-label="crawler.durationLabel"></time>
        </div>
      </header>
      <p class="crawler-live" aria-live="polite"></p>
      <footer class="crawler-foot">
        <div class="crawler-pills" role="list" data-i18n-aria-label="crawler.sources"></div>
      </footer>
    </aside>`);
  const part = (name: string) => el.querySelector<HTMLElement>(`.crawler-${name}`)!;
  const [status, count, duration, live] = [
    ...[part('state'), part('count'), part('duration'), part('live')],
  ] as const;

  /** The oldest first. */
  const researches = new Map<string, ResearchState>();
  let shownId: string | undefined;
  let latestId: string | undefined;
  /** Whose queries and pages stand in the lists. */
  let listedId: string | undefined;
  let robotLine: string | undefined;
  let isOpen = false;
  let showsDetails = readStoredJson<unknown>('CRAWLER_DETAILS_OPEN', false) === true;
  let ticker: ReturnType<typeof setInterval> | undefined;

  const details = createResearchDetails({
    retry: async (source) => {
      const state = current();
      if (state) await retrySource(state, source);
    },
  });
  const browser = createCrawlerBrowser({ onTakenOver: () => robot.leave() });
  const robot = createRobotStage({ browser, setLive });
  part('live').before(browser.dom);
  part('foot').before(details.dom);
  const keep = keeping && createKeepRow(keeping);
  if (keep) part('foot').append(keep.dom);
  const pills = createItems(part('pills'), ({ id }: ResearchSource) => id, createPill);

  function createPill({ id, url }: ResearchSource): Item<ResearchSource> {
    const dom = createElement<HTMLButtonElement>(
      '<button type="button" class="ctl-chip crawler-pill" role="listitem"><span class="crawler-dot ui-dot"></span></button>',
    );
    dom.dataset.source = id;
    dom.append(textElement('span', 'crawler-pill-label', siteOf(url)));
    dom.addEventListener('click', () => {
      setDetailsOpen(true);
      details.showSource(id, prefersStillness());
    });
    return {
      dom,
      update(source) {
        const status = liveSourceStatus(source);
        dom.dataset.status = status;
        dom.title = `${translate(`crawler.pill.${status}`)} — ${source.title || siteOf(url)}`;
        dom.setAttribute('aria-label', dom.title);
      },
    };
  }

  function current(): ResearchState | undefined {
    return shownId === undefined ? undefined : researches.get(shownId);
  }

  function observe(event: CrawlerEvent): void {
    const { researchId, at } = event;
    const before = researches.get(researchId) ?? newResearchState(researchId, at);
    researches.set(researchId, reduceResearch(before, event));
    if (researches.size > RESEARCH_KEEP_MAX) researches.delete(researches.keys().next().value!);
    latestId = researchId;
    const isFree = event.type === 'plan' && current()?.status !== 'running';
    if (shownId === undefined || isFree) shownId = researchId;
    if (isOpen && shownId === researchId) render(event);
  }

  /** `event` is what there is new to show. */
  function render(event?: CrawlerEvent): void {
    const state = current();
    if (state?.researchId !== listedId) clearLists();
    listedId = state?.researchId;
    const shownStatus = state?.status === 'done' && state.stopped ? 'stopped' : state?.status;
    const opened = state ? openedSources(state) : [];
    status.hidden = !shownStatus;
    status.textContent = shownStatus ? translate(`crawler.status.${shownStatus}`) : '';
    for (const { dataset } of [el, status]) dataset.status = shownStatus ?? '';
    count.hidden = opened.length === 0;
    const read = opened.filter(({ status }) => status === 'read');
    count.textContent = translate('crawler.count.sources', {
      n: read.length,
      total: opened.length,
    });
    showDuration();
    if (state) browser.show(state);
    browser.dom.hidden = !state;
    details.show(state);
    pills.show(opened);
    keep?.show(state);
    showLive();
    if (state) robot.show(state, event);
  }

  /** What the robot is at changes too often to be read out. */
  function setLive(text?: string): void {
    robotLine = text;
    live.ariaLive = text === undefined ? 'polite' : 'off';
    showLive();
  }

  function showLive(): void {
    const state = current();
    const line = robotLine ?? (state ? researchLiveLine(state) : translate('crawler.empty'));
    if (live.textContent !== line) live.textContent = line;
  }

  /** Researches number their queries alike, and find the same pages. */
  function clearLists(): void {
    robot.leave();
    browser.clear();
    details.show(undefined);
    pills.show([]);
  }

  function showDuration(): void {
    const state = current();
    const ms = state ? researchElapsedMs(state, now()) : 0;
    duration.textContent = state ? formatResearchDuration(ms) : '';
    duration.setAttribute('datetime', `PT${(ms / 1000).toFixed(1)}S`);
  }

  function setDetailsOpen(shows: boolean): void {
    showsDetails = shows;
    writeStoredJson('CRAWLER_DETAILS_OPEN', shows);
    applyDetails();
    if (isOpen) render(); // the robot may be in view again
  }

  function applyDetails(): void {
    details.dom.hidden = !showsDetails;
    el.dataset.details = String(showsDetails);
    part('details-btn').setAttribute('aria-expanded', String(showsDetails));
  }

  /** Without a research that is still known: the last one. */
  function open(researchId?: string, { reveal = false } = {}): void {
    if (researchId !== undefined && researches.has(researchId)) shownId = researchId;
    else if (!current()) shownId = latestId;
    if (reveal) revealHost();
    isOpen = true;
    el.hidden = false;
    el.classList.add('on');
    if (reveal) el.focus({ preventScroll: true }); // asked for: Escape then closes it before the chat
    render();
    ticker ??= setInterval(() => {
      if (current()?.status === 'running') showDuration();
    }, DURATION_TICK_MS);
  }

  function close(): void {
    isOpen = false;
    robot.leave();
    el.classList.remove('on');
    el.hidden = true;
    clearInterval(ticker);
    ticker = undefined;
  }

  part('close').addEventListener('click', close);
  part('details-btn').addEventListener('click', () => setDetailsOpen(!showsDetails));
  applyDetails();
  host.append(el);
  const subscriptions = [
    eventBus.on('crawler:event', (event) => observe(event as CrawlerEvent)),
    registerOverlay({ el, close, isOpen: () => isOpen && el.contains(document.activeElement) }),
    registerRelocalizer(() => {
      clearLists(); // some texts are written once
      if (isOpen) render();
    }),
  ];

  return {
    el,
    open,
    close,
    isOpen: () => isOpen,
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe();
      close();
      el.remove();
    },
  };
}
