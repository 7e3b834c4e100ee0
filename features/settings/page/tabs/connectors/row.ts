// One source in the list: how it stands in a line, and below it, once opened, all that can be set.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';

export interface ConnectorRow {
  dom: HTMLElement;
  /** Shows the settings as they are now. */
  update(): void;
}

type RowId =
  | 'google'
  | 'gmail'
  | 'gumroad'
  | 'stripe'
  | 'instagram'
  | 'tiktok'
  | 'aiCosts'
  | 'fixedExpenses'
  | 'eventkit';

const ICONS: Readonly<Record<RowId, Parameters<typeof iconHtml>[0]>> = {
  google: 'calendar',
  gmail: 'mail',
  gumroad: 'coins',
  stripe: 'coins',
  instagram: 'camera',
  tiktok: 'music',
  aiCosts: 'chip',
  fixedExpenses: 'receipt',
  eventkit: 'calendar',
};

export function sourceText(id: string, name: string, values?: Record<string, string | number>) {
  return translate(`settings.connectors.${id}.${name}`, values);
}

export function createRowFrame(id: RowId, content: readonly HTMLElement[]) {
  const dom = createElement(`
    <div class="conn-row" data-connector="${id}">
      <button type="button" class="conn-row-head" aria-expanded="false">
        ${mainHtml(id, '…')}
        <span class="conn-row-cta" data-conn-cta></span>
        <span class="conn-row-chevron">${iconHtml('down')}</span>
      </button>
      <div class="conn-row-body" data-conn-body hidden></div>
    </div>`);
  const head = dom.querySelector('button')!;
  const body = dom.querySelector<HTMLElement>('[data-conn-body]')!;
  body.append(...content);
  head.addEventListener('click', () => {
    body.hidden = !body.hidden;
    head.classList.toggle('is-open', !body.hidden);
    head.ariaExpanded = String(!body.hidden);
  });
  const statusLine = dom.querySelector<HTMLElement>('[data-conn-status-line]')!;
  const way = dom.querySelector('[data-conn-cta]')!;
  return {
    dom,
    /** `cta`: what opening the row is for. */
    say(status: string, cta: string, isWarning = false): void {
      statusLine.textContent = status;
      statusLine.title = status;
      statusLine.classList.toggle('warn', isWarning);
      way.textContent = cta;
    },
  };
}

/** A source that cannot be used here, and why. */
export function createStaticRow(id: RowId, why: string): HTMLElement {
  return createElement(`
    <div class="conn-row" data-connector="${id}">
      <div class="conn-row-head conn-row-static">${mainHtml(id, why)}</div>
    </div>`);
}

function mainHtml(id: RowId, status: string): string {
  return `
    <span class="conn-row-icon">${iconHtml(ICONS[id])}</span>
    <span class="conn-row-main">
      <b class="conn-row-name">${escapeHtml(sourceText(id, 'title'))}</b>
      <span class="conn-row-status" data-conn-status-line>${escapeHtml(status)}</span>
    </span>`;
}
