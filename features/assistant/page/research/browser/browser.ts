// A research as a small browser: Kivo's own page, and a tab for each page that it opened.

import './browser.css';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { stepFocus } from '#base/ui/step-focus.ts';
import { liveSourceStatus, openedSources, siteOf, vaultExtractCount } from '../figures.ts';
import { createItems, type Item } from '../items.ts';
import { researchTokens } from '../page-text.ts';
import type { ResearchSource, ResearchState } from '../state.ts';
import { createReadingPage } from './reading-page.ts';
import { createSearchPage } from './search-page.ts';
import { createSynthesisPage } from './synthesis-page.ts';
import { endTyping, showUnlessTyped } from './typed-text.ts';

const KIVO_TAB = 'kivo';
/** What Kivo's tab shows once the pages are read. */
const SYNTHESIS = 'synth';

export type CrawlerBrowser = ReturnType<typeof createCrawlerBrowser>;

/** `onTakenOver`: somebody looks at a page of their own choice. */
export function createCrawlerBrowser({ onTakenOver = () => {} } = {}) {
  const dom = createElement(`
    <section class="crawler-browser" data-i18n-aria-label="crawler.browser.label">
      <div class="crawler-tabs" role="tablist">
        <button type="button" class="ctl-seg-b crawler-tab" role="tab" data-tab="${KIVO_TAB}">
          ${iconHtml('web')}<span class="crawler-tab-label" data-i18n="crawler.browser.kivoTab"></span>
        </button>
      </div>
      <div class="crawler-urlbar">
        <span class="crawler-url-text"></span>
        <span class="ctl-chip crawler-vault" data-i18n-title="crawler.browser.vaultCountTitle">
          ${iconHtml('cards')}<span class="crawler-vault-n"></span>
        </span>
      </div>
      <div class="crawler-progress" aria-hidden="true"></div>
      <div class="crawler-scroll" tabindex="-1"></div>
    </section>`);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.crawler-${name}`)!;
  const [tabList, scroller] = [part('tabs'), part('scroll')];
  const search = createSearchPage({ isLed: () => isLed });
  const synthesis = createSynthesisPage();
  let keywords: ReadonlySet<string> = new Set();
  let shown: ResearchState | undefined;
  /** `kivo` until there is a synthesis, then `synth`, or the id of a source. */
  let shownPage = KIVO_TAB;
  /** Goes where the research goes, until the user looks at something else. */
  let follows = true;
  /** The robot turns the pages and marks what it finds. */
  let isLed = false;
  let vaultCount = 0;

  const pages = document.createElement('div');
  scroller.append(search.dom, pages, synthesis.dom);
  const readings = createItems(
    pages,
    ({ id }: ResearchSource) => id,
    () => createReadingPage(() => keywords),
  );
  const sourceTabs = document.createElement('div');
  sourceTabs.className = 'crawler-source-tabs';
  sourceTabs.role = 'presentation';
  tabList.append(sourceTabs);
  const tabs = createItems(sourceTabs, ({ id }: ResearchSource) => id, createTab);

  function showPage(page: string): void {
    const id = page === SYNTHESIS ? KIVO_TAB : page;
    const isNew = page !== shownPage;
    if (isNew) scroller.scrollTop = 0;
    shownPage = page;
    for (const tab of tabList.querySelectorAll<HTMLElement>('.crawler-tab')) {
      const isActive = tab.dataset.tab === id;
      tab.ariaSelected = String(isActive);
      tab.tabIndex = isActive ? 0 : -1;
      if (isActive && isNew) tab.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    }
    for (const article of scroller.querySelectorAll<HTMLElement>('.crawler-page')) {
      article.hidden = article.dataset.page !== page;
    }
    const source = shown?.sources.find((source) => source.id === page);
    const address = source?.url ?? translate(`crawler.browser.url.${page}`);
    showUnlessTyped(part('url-text'), address);
    part('progress').dataset.on = String(source?.status === 'fetching');
  }

  function kivoPage(): string {
    return shown && hasSynthesis(shown) ? SYNTHESIS : KIVO_TAB;
  }

  function show(state: ResearchState): void {
    if (state.question !== shown?.question) keywords = researchTokens(state.question);
    shown = state;
    const opened = openedSources(state);
    search.show(state);
    tabs.show(opened);
    readings.show(opened);
    synthesis.show(state);
    if (!isLed) complete(state);
    showPage(isLed ? shownPage : nextPage(state));
  }

  function nextPage({ currentSourceId }: ResearchState): string {
    const isOnKivoTab = shownPage === KIVO_TAB || shownPage === SYNTHESIS;
    if (kivoPage() === SYNTHESIS && (follows || isOnKivoTab)) return SYNTHESIS;
    return (follows && currentSourceId) || shownPage;
  }

  /** Whatever the robot would do bit by bit. */
  function complete(state: ResearchState): void {
    setVaultCount(vaultExtractCount(state));
    for (const chunk of pages.querySelectorAll<HTMLElement>('.crawler-chunk')) {
      chunk.dataset.sealed = 'true';
    }
  }

  function setVaultCount(n: number): void {
    const isMore = n > vaultCount;
    vaultCount = n;
    part('vault-n').textContent = String(n);
    if (!isMore) return;
    part('vault').dataset.bump = 'true';
    requestAnimationFrame(() => delete part('vault').dataset.bump);
  }

  tabList.addEventListener('click', ({ target }) => {
    const tab = (target as Element).closest<HTMLElement>('.crawler-tab');
    if (!tab) return;
    follows = false;
    showPage(tab.dataset.tab === KIVO_TAB ? kivoPage() : tab.dataset.tab!);
    onTakenOver();
  });
  tabList.addEventListener('keydown', (event) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key] as 1 | -1 | undefined;
    if (!step) return;
    event.preventDefault();
    stepFocus([...tabList.querySelectorAll<HTMLElement>('.crawler-tab')], step);
    (document.activeElement as HTMLElement).click();
  });
  showPage(KIVO_TAB);
  setVaultCount(0);

  return {
    dom,
    scroller,
    showPage,
    /** One more passage is kept. */
    bumpVault: () => setVaultCount(vaultCount + 1),
    isTakenOver: () => !follows,
    show,
    /** While the robot leads, it turns the pages and marks what it finds; else all is shown at once. */
    setLed(isRobot: boolean): void {
      isLed = isRobot;
      dom.dataset.led = String(isLed);
      if (isLed) return;
      for (const text of dom.querySelectorAll<HTMLElement>('[data-typing]')) endTyping(text);
      if (shown) show(shown);
    },
    /** Before another research is shown. */
    clear(): void {
      for (const list of [tabs, readings]) list.show([]);
      search.clear();
      synthesis.clear();
      shown = undefined;
      [follows, isLed] = [true, false];
      setVaultCount(0);
      showPage(KIVO_TAB);
    },
  };

  function createTab({ id, url }: ResearchSource): Item<ResearchSource> {
    const dom = createElement(`
      <button type="button" class="ctl-seg-b crawler-tab" role="tab">
        <span class="crawler-dot ui-dot"></span><span class="crawler-tab-label"></span>
      </button>`);
    dom.dataset.tab = id;
    dom.querySelector('.crawler-tab-label')!.textContent = siteOf(url);
    return {
      dom,
      update(source) {
        dom.dataset.status = liveSourceStatus(source);
        dom.title = source.title || url;
      },
    };
  }
}

/** The pages are read: what they gave is put together. */
function hasSynthesis({ steps, status }: ResearchState): boolean {
  return steps.synth !== 'pending' || status !== 'running';
}
