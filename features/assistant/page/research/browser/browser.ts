// A research as a small browser: Kivo's own page, and a tab for each page that it opened.

import './browser.css';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { stepFocus } from '#base/ui/step-focus.ts';
import { liveSourceStatus, openedSources, siteOf } from '../figures.ts';
import { createItems, type Item } from '../items.ts';
import { researchTokens } from '../page-text.ts';
import type { ResearchSource, ResearchState } from '../state.ts';
import { createReadingPage } from './reading-page.ts';
import { createSearchPage } from './search-page.ts';
import { createSynthesisPage } from './synthesis-page.ts';

const KIVO_TAB = 'kivo';

export function createCrawlerBrowser() {
  const dom = createElement(`
    <section class="crawler-browser" data-i18n-aria-label="crawler.browser.label">
      <div class="crawler-tabs" role="tablist">
        <button type="button" class="ctl-seg-b crawler-tab" role="tab" data-tab="${KIVO_TAB}">
          ${iconHtml('web')}<span class="crawler-tab-label" data-i18n="crawler.browser.kivoTab"></span>
        </button>
      </div>
      <div class="crawler-urlbar"><span class="crawler-url-text"></span></div>
      <div class="crawler-progress" aria-hidden="true"></div>
      <div class="crawler-scroll" tabindex="-1"></div>
    </section>`);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.crawler-${name}`)!;
  const [tabList, scroller] = [part('tabs'), part('scroll')];
  const search = createSearchPage();
  const synthesis = createSynthesisPage();
  let keywords: ReadonlySet<string> = new Set();
  let shown: ResearchState | undefined;
  let activeTab = KIVO_TAB;
  /** Goes where the research goes, until the user looks at something else. */
  let follows = true;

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

  function showTab(id: string): void {
    const isNew = id !== activeTab;
    if (isNew) scroller.scrollTop = 0;
    activeTab = id;
    const isWriting = shown !== undefined && hasSynthesis(shown);
    for (const tab of tabList.querySelectorAll<HTMLElement>('.crawler-tab')) {
      const isActive = tab.dataset.tab === id;
      tab.ariaSelected = String(isActive);
      tab.tabIndex = isActive ? 0 : -1;
      if (isActive && isNew) tab.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    }
    const page = id === KIVO_TAB && isWriting ? 'synth' : id;
    for (const article of scroller.querySelectorAll<HTMLElement>('.crawler-page')) {
      article.hidden = article.dataset.page !== page;
    }
    const source = shown?.sources.find((source) => source.id === id);
    part('url-text').textContent =
      source?.url ?? translate(`crawler.browser.url.${isWriting ? 'synth' : 'kivo'}`);
    part('progress').dataset.on = String(source?.status === 'fetching');
  }

  tabList.addEventListener('click', ({ target }) => {
    const tab = (target as Element).closest<HTMLElement>('.crawler-tab');
    if (!tab) return;
    follows = false;
    showTab(tab.dataset.tab!);
  });
  tabList.addEventListener('keydown', (event) => {
    const step = { ArrowRight: 1, ArrowLeft: -1 }[event.key] as 1 | -1 | undefined;
    if (!step) return;
    event.preventDefault();
    stepFocus([...tabList.querySelectorAll<HTMLElement>('.crawler-tab')], step);
    (document.activeElement as HTMLElement).click();
  });
  showTab(KIVO_TAB);

  return {
    dom,
    /** Before another research is shown. */
    clear(): void {
      for (const list of [tabs, readings]) list.show([]);
      search.clear();
      synthesis.clear();
      shown = undefined;
      follows = true;
      showTab(KIVO_TAB);
    },
    show(state: ResearchState): void {
      if (state.question !== shown?.question) keywords = researchTokens(state.question);
      shown = state;
      const opened = openedSources(state);
      search.show(state);
      tabs.show(opened);
      readings.show(opened);
      synthesis.show(state);
      const current = hasSynthesis(state) ? KIVO_TAB : (state.currentSourceId ?? activeTab);
      showTab(follows ? current : activeTab);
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
