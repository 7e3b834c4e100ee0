// The sites of this vault that are online, and what became of the notes the last time.

import { currentLocale, nameAndValue, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { textElement } from '#base/ui/markup.ts';
import type { HostedPublishReport, HostedSiteList } from '#contract/channels/hosted-sites.ts';
import {
  copyPublishedLink,
  openPublishedSite,
  runOneClickPublish,
  unpublishHostedSite,
} from '#features/publishing/page/actions.ts';
import { actionButton, buttonRow, hint, settingRow, whileResting } from '../rows.ts';
import type { SettingsTabContext } from '../tab.ts';

type ListedSite = HostedSiteList['sites'][number];

const text = (key: string, values?: Record<string, string | number>) =>
  translate(`publishHosted.settings.${key}`, values);

export function createHostedSites({ deps, signal }: SettingsTabContext): HTMLElement {
  const { askText = async () => null } = deps;
  const bridge = getOrvane()?.publish;
  const usage = hint('');
  usage.dataset.slot = 'hosted-usage';
  const mine = settingRow(text('mine'), usage);
  mine.classList.add('set-section');
  const sites = document.createElement('div');
  sites.className = 'publish-sites';
  sites.dataset.slot = 'hosted-sites';
  sites.ariaLive = 'polite';
  sites.tabIndex = -1; // the keyboard stays here when a site has gone
  const report = document.createElement('pre');
  report.className = 'set-report publish-last-report';
  report.dataset.slot = 'hosted-report';
  const last = settingRow(text('report'), report);
  last.classList.add('set-wide', 'set-section');
  const dom = document.createElement('div');
  dom.className = 'publish-hosted';
  dom.append(mine, sites, last);
  // Only who looks at the list asks the service for it: the settings are drawn long before they open.
  const view = new IntersectionObserver((entries) => {
    if (entries.at(-1)?.isIntersecting) void refresh(); // a busy page hears of several moments at once
  });
  view.observe(dom);
  signal.addEventListener('abort', () => view.disconnect());
  return dom;

  async function refresh(): Promise<void> {
    const [list, latest] = await Promise.all([
      bridge?.hostedList?.().catch(() => undefined),
      bridge?.lastReport?.().catch(() => undefined),
    ]);
    usage.textContent = list ? usageOf(list) : '';
    usage.hidden = !usage.textContent;
    const none = (key: string) => textElement('p', 'set-beh-row publish-none', text(key));
    const rows = list ? list.sites.map(siteRow) : [none('listUnavailable')];
    sites.replaceChildren(...(rows.length > 0 ? rows : [none('empty')]));
    report.textContent = latest ? formatHostedReport(latest) : text('reportNone');
  }

  function siteRow(site: ListedSite): HTMLElement {
    const { slug, url, title, target, status } = site;
    const action = (key: string, run: () => Promise<unknown>) => {
      const button = actionButton(text(key), () => whileResting([button], run));
      button.dataset.siteAction = key;
      return button;
    };
    const change = (key: string, run: () => Promise<unknown>) =>
      action(key, async () => {
        await run();
        await refresh();
        if (document.activeElement !== document.body) return;
        const again = `[data-slug="${slug}"] [data-site-action="${key}"]`;
        (sites.querySelector<HTMLElement>(again) ?? sites).focus({ preventScroll: true });
      });
    const buttons = buttonRow(
      ...(status === 'disabled'
        ? []
        : [change('update', () => runOneClickPublish(target, askText))]),
      action('copy', () => copyPublishedLink(slug, url)),
      action('open', () => openPublishedSite(slug)),
      change('unpublish', () => unpublishHostedSite(slug)),
    );
    buttons.classList.add('publish-actions');
    for (const button of buttons.querySelectorAll('button:not([data-site-action="update"])')) {
      button.className = 'btn-ghost btn-sm';
    }
    const state = textElement('span', 'ctl-chip', text(`status.${status ?? 'unknown'}`));
    state.dataset.status = status ?? 'unknown';
    state.prepend(textElement('i', 'ui-dot'));
    const row = settingRow(title || slug, state);
    row.classList.add('publish-site');
    row.dataset.slug = slug;
    row.querySelector('b')!.className = 'publish-site-title';
    row.firstElementChild!.append(textElement('p', 'publish-site-url', url));
    row.append(hint(describeSite(site)), buttons);
    return row;
  }
}

function usageOf({ reachable, limits, usage }: HostedSiteList): string {
  if (!reachable) return text('unreachable');
  if (!limits || !usage) return '';
  const used = { sites: usage.sites, deploys: usage.deploysToday };
  const { sites: maxSites, deploysPerDay: maxDeploys } = limits;
  if (maxSites === null && maxDeploys === null) return text('usageUnlimited', used);
  return text('usage', { ...used, maxSites: maxSites ?? '∞', maxDeploys: maxDeploys ?? '∞' });
}

function describeSite({ target, notes, excluded, publishedAt }: ListedSite): string {
  const covers = 'paths' in target ? text('selection', { n: target.paths.length }) : target.path;
  const count = (key: string, n: number) => text(`${key}${n === 1 ? 'One' : 'Many'}`, { n });
  const date = shortDate(publishedAt);
  return [
    covers,
    'paths' in target ? '' : count('notes', notes),
    excluded > 0 ? count('excluded', excluded) : '',
    date && text('publishedAt', { date }),
  ]
    .filter(Boolean)
    .join(' · ');
}

function formatHostedReport(report: HostedPublishReport): string {
  const { slug, url, at, published, excluded, privateLinksRemoved } = report;
  const label = (key: string) => translate(`publishHosted.report.${key}`);
  return [
    nameAndValue(label('address'), url ?? slug),
    nameAndValue(label('date'), shortDate(at)),
    nameAndValue(label('published'), published.length),
    nameAndValue(label('excluded'), excluded.length),
    nameAndValue(translate('publish.privateLinks'), privateLinksRemoved),
    ...published.map(({ path }) => `• ${path}`),
    ...excluded.map(({ path, reason }) => `! ${path} — ${reason}`),
  ].join('\n');
}

function shortDate(text: string): string {
  const date = new Date(text);
  if (Number.isNaN(date.getTime())) return '';
  return date.toLocaleDateString(currentLocale(), {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  });
}
