// Every setting in one column: sections one below the other, their names beside them.

import './settings.css';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { registerRelocalizer } from '#base/page/relocalize.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { makeCloseButton } from '#base/ui/sheet.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { renderAppearanceTab } from './appearance.ts';
import { renderGeneralTab } from './general.ts';
import { bindSettingsOpeners } from './openers.ts';
import { renderReadingTab } from './reading.ts';
import { keysTab } from './tabs/keys.ts';
import { privacyTab } from './tabs/privacy.ts';
import { routingTab } from './tabs/routing.ts';
import { renderControlsTab, renderVisualsTab } from './universe.ts';

export interface SettingsTabContext {
  pane: HTMLElement;
  settings: Settings;
  /** As they are now. Secrets show only whether they are there. */
  getSettings(): Settings;
  /** Saves a part of the settings; a failure is told to the user. True when it was saved. */
  save(part: object, failureText?: (error: unknown) => string): Promise<boolean>;
  /** A choice that the page itself keeps was stored. */
  saved(): void;
  /** Takes the place of what the panel knew of the settings. */
  setSettings(settings: Settings): void;
  /** Tells how a change failed that did not go through `save`. */
  status(message: string, kind: 'err'): void;
  scrollToTab(id: string): void;
  rerender(): void;
  /** Closes the settings. */
  close(): void;
}

export interface SettingsPanelOptions {
  /** The scene shows what was chosen for it. */
  onVisualsChange?(visuals: Settings['visuals']): void;
}

const TABS = [
  { id: 'appearance', render: renderAppearanceTab },
  { id: 'reading', render: renderReadingTab },
  { id: 'visuals', render: renderVisualsTab },
  { id: 'controls', render: renderControlsTab },
  { id: 'general', render: renderGeneralTab },
  privacyTab,
  keysTab,
  routingTab,
] as const;

const PANEL = `
  <div id="settings-panel" class="tx-modal-root">
    <div class="tx-backdrop set-backdrop"></div>
    <div class="tx-modal set-modal" role="dialog" aria-modal="true" data-i18n-aria-label="settings.title">
      <nav class="set-nav">
        <h2 data-i18n="settings.title"></h2>
        ${TABS.map(({ id }) => `<button type="button" class="ui-row set-nav-item" data-tab="${id}" data-i18n="settings.tab.${id}"></button>`).join('')}
      </nav>
      <div class="set-main">
        <header class="set-top"></header>
        <div class="set-scroll">
        <div class="ui-empty set-unreadable" hidden>
          <p data-i18n="settings.unreadable"></p>
          <button type="button" class="btn-secondary" data-i18n="settings.beginAnew"></button>
        </div>
          ${TABS.map(
            ({ id }) => `
              <section class="set-tab-area" id="set-sect-${id}" data-pane="${id}">
                <h3 class="set-tab-area-title" data-i18n="settings.tab.${id}"></h3>
                <div class="set-tab-area-body"></div>
              </section>`,
          ).join('')}
        </div>
        <footer class="set-foot"><span class="set-status" role="status"></span></footer>
      </div>
    </div>
  </div>`;

export function createSettingsPanel({ onVisualsChange }: SettingsPanelOptions = {}) {
  const dom = createElement(PANEL);
  const status = dom.querySelector<HTMLElement>('.set-status')!;
  const unreadable = dom.querySelector<HTMLElement>('.set-unreadable')!;
  const section = (id: string) => dom.querySelector<HTMLElement>(`#set-sect-${id}`);
  let settings: Settings | null = null;
  let latest = 0;
  dom.inert = true;
  document.body.append(dom);
  dom.querySelector('.set-top')!.append(makeCloseButton(close));
  dom.querySelector('.set-backdrop')!.addEventListener('click', close);
  registerOverlay({ el: dom, close });
  dom.querySelector('.set-nav')!.addEventListener('click', ({ target }) => {
    const tab = (target as Element).closest<HTMLElement>('[data-tab]')?.dataset.tab;
    if (tab) scrollTo(tab);
  });
  unreadable.querySelector('button')!.addEventListener('click', () => void beginAnew());
  registerRelocalizer(render);
  const unsubscribe = getOrvane()?.settings?.onChanged?.(({ settings: next, changed }) => {
    settings = next;
    const isFollowed = routingTab.follows.some((group) => changed.includes(group));
    if (isOpen() && isFollowed) renderTab('routing');
  });

  function say(message: string, kind: 'ok' | 'err'): void {
    status.className = `set-status tx-status ${kind}`;
    status.textContent = `${kind === 'ok' ? '✓' : '✗'} ${message}`;
  }

  function saved(): void {
    say(translate('settings.saved.now'), 'ok');
  }

  async function save(
    part: object,
    failureText: (error: unknown) => string = () => translate('settings.saveFailed'),
  ): Promise<boolean> {
    try {
      settings = (await getOrvane()?.settings?.write?.(part)) ?? settings;
      if (settings && 'visuals' in part) onVisualsChange?.(settings.visuals);
      saved();
      return true;
    } catch (error) {
      console.warn('[settings]', error);
      say(failureText(error), 'err');
      return false;
    }
  }

  function render(): void {
    for (const { id } of TABS) renderTab(id);
  }

  function renderTab(id: (typeof TABS)[number]['id']): void {
    if (!settings) return;
    TABS.find((tab) => tab.id === id)!.render({
      pane: section(id)!.querySelector<HTMLElement>('.set-tab-area-body')!,
      settings,
      getSettings: () => settings!,
      save,
      saved,
      setSettings: (next) => void (settings = next),
      status: say,
      scrollToTab: scrollTo,
      rerender: render,
      close,
    });
  }

  function show(read: Settings | null): void {
    settings = read;
    unreadable.hidden = read !== null;
    for (const { id } of TABS) section(id)!.hidden = read === null;
    render();
  }

  /** Asked in a native box. */
  async function beginAnew(): Promise<void> {
    const bridge = getOrvane()?.settings;
    try {
      show((await bridge?.read?.().catch(() => bridge.reset?.())) ?? null); // mended meanwhile?
    } catch (error) {
      console.warn('[settings]', error);
    }
  }

  function scrollTo(tab: string): void {
    section(tab)?.scrollIntoView({ block: 'start' });
    for (const item of dom.querySelectorAll<HTMLElement>('.set-nav-item')) {
      item.classList.toggle('on', item.dataset.tab === tab);
    }
  }

  async function open(tab?: string): Promise<void> {
    dom.inert = false;
    dom.classList.add('on');
    dom.querySelector<HTMLElement>('.set-top button')?.focus();
    const turn = ++latest;
    try {
      const read = await getOrvane()?.settings?.read?.();
      if (turn !== latest || !read) return;
      show(read);
      scrollTo(tab ?? TABS[0].id);
    } catch (error) {
      console.error('[settings] lecture des réglages impossible:', error);
      if (turn === latest) show(null);
    }
  }

  function close(): void {
    latest++;
    dom.classList.remove('on');
    dom.inert = true;
  }

  const isOpen = () => dom.classList.contains('on');
  const panel = {
    open: (tab?: string) => void open(tab),
    close,
    isOpen,
    toggle: () => (isOpen() ? close() : void open()),
    refresh: render,
    destroy(): void {
      unsubscribe?.();
      dom.remove();
    },
    getSettings: () => settings,
  };
  bindSettingsOpeners(panel);
  return panel;
}
