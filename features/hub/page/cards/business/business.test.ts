import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { localDateIso, utcDateIso } from '#base/common/local-date.ts';
import { eventBus } from '#base/page/event-bus.ts';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { dayBefore } from '../../../common/business/alerts.ts';
import { createVaultHub } from '../../hub.ts';
import type { HubOptions } from '../../options.ts';
import { loadSignals } from './signals-service.ts';

const nothing = () => {};

beforeEach(() => localStorage.clear());

async function showCards(bridge: object, ...ids: string[]) {
  vi.stubGlobal('orvane', bridge as PageBridge);
  const widgets = ids.map((id, i) => ({
    id,
    x: (i % 2) * 12,
    y: 7 * Math.floor(i / 2),
    w: 12,
    h: 7,
  }));
  const layout = { v: 2, activeId: 'home', tabs: [{ id: 'home', name: '', widgets }] };
  localStorage.setItem('orvane.dashboard.layout.v1', JSON.stringify(layout));
  const hub = createVaultHub({
    nodes: [],
    openNote: nothing,
    openNewNote: nothing,
    open3D: nothing,
    enterHubMode: nothing,
    toggleFolderTree: nothing,
    openSettings: nothing,
  });
  onTestFinished(hub.destroy);
  await hub.show();
}

const today = utcDateIso();
const figure = (metricId: string, value: number, delta30Pct: number | null = null, delta30 = 0) => {
  return { metricId, latest: { date: today, value }, delta30, delta30Pct };
};
const point = (value: number, source: string, date = today) => {
  return { date, value, bySource: [{ source, value }] };
};

test('figures of the user, each with how it changed', async () => {
  const thisMonth = localDateIso(new Date()); // in Greenwich it may be another
  const series = [
    { metricId: 'ai_costs', points: [point(3000, 'openai', thisMonth)] },
    { metricId: 'mrr', points: [point(220_000, 'stripe'), point(234_000, 'stripe')] },
    { metricId: 'revenue', points: [point(10_000, 'stripe', thisMonth)] },
    { metricId: 'cash', points: [point(5000, 'manual')] },
    { metricId: 'expenses', points: [point(4000, 'manual')] },
  ];
  const metrics = {
    summary: async () => ({
      ok: true,
      metrics: [
        figure('cash', 790_000, -9),
        figure('leads', 12, null, 3),
        figure('mrr', 234_000, 6.5),
      ],
    }),
    read: async ({ ids }: { ids?: string[] }) => {
      return {
        ok: true,
        series: ids ? series.filter((one) => ids.includes(one.metricId)) : series,
      };
    },
  };
  const insights = [{ text: 'Les modèles pèsent.', metricId: 'ai_costs' }];
  const answers = [{ ok: true, text: JSON.stringify({ insights }) }];
  const complete = vi.fn(async () => answers.shift() ?? { ok: false, error: 'HTTP 500' });
  await showCards(
    { metrics, llm: { complete } },
    'biz-finance',
    'biz-ai-costs',
    'biz-growth',
    'biz-intelligence',
  );
  const text = (id: string) =>
    document.querySelector(`[data-widget="${id}"]`)!.textContent!.replace(/\s+/g, ' ');
  await expect.poll(() => text('biz-finance')).toMatch(/2 340 €.*6,5 %.*— .*7 900 €.*-9 %/);
  const place = document.querySelector<HTMLElement>('.dash-w-kpi-spark')!;
  place.style.width = '900px'; // as on a wider screen
  expect(place.firstElementChild!.getBoundingClientRect().width).toBe(900);
  await expect.poll(() => text('biz-ai-costs')).toMatch(/30 €.*OpenAI 100 %.*30 %/);
  await expect.poll(() => text('biz-growth')).toMatch(/12.*\+3/);
  await expect.poll(() => text('biz-intelligence')).toContain('1,3 mois');

  await expect.poll(() => text('biz-intelligence')).toContain('Les modèles pèsent.');
  (page.getByText('Régénérer').element() as HTMLElement).click(); // it lies below the window
  await expect.poll(() => complete.mock.calls.length).toBe(2);
  await expect.element(page.getByText('Régénérer')).toBeVisible(); // the failed one is over
  expect(text('biz-intelligence')).toContain('Les modèles pèsent.');
});

test('figures of this evening count where it is tomorrow in Greenwich already', async () => {
  const series = [
    { metricId: 'cash', points: [point(5000, 'manual')] },
    { metricId: 'expenses', points: [point(4000, 'manual')] },
  ];
  const metrics = { read: async () => ({ ok: true, series }) };
  vi.stubGlobal('orvane', { metrics } as unknown as PageBridge);
  const { alerts } = await loadSignals({ nodes: [] } as unknown as HubOptions, dayBefore(today, 1));
  expect(alerts).toMatchObject([{ rule: 'cash-runway', data: { runwayMonths: 1.3 } }]);
});

test('priorities are written while somebody types without a pause', async () => {
  const write = vi.fn(async () => ({ ok: true }));
  const sections = [{ id: 'week', content: '', items: [] }];
  const read = async () => ({ ok: true, format: 'v2', sections });
  await showCards({ objectives: { read, write } }, 'ceo-cap');
  const week = page.getByLabelText('Semaine');
  const end = performance.now() + 5000;
  while (write.mock.calls.length === 0 && performance.now() < end) await userEvent.type(week, 'a');
  expect(write).toHaveBeenCalled();
});

test('what is typed survives a refresh, a refusal and the end of the card', async () => {
  const written: unknown[] = [];
  let refusal: string | undefined = 'disk full';
  const sections = ['week', 'month'].map((id) => ({ id, content: `old ${id}`, items: [] }));
  const objectives = {
    read: async () => ({ ok: true, format: 'v2', sections }),
    async write(request: unknown) {
      written.push(request);
      return refusal ? { ok: false, reason: refusal } : { ok: true };
    },
  };
  await showCards({ objectives }, 'ceo-cap');
  const week = page.getByLabelText('Semaine');
  await expect.element(week).toHaveValue('old week');
  await userEvent.fill(week, 'new');
  await expect.element(page.getByText('disk full')).toBeVisible();
  (document.activeElement as HTMLElement).blur();
  eventBus.emit('widget:refresh', {});
  await new Promise((resolve) => setTimeout(resolve, 50));
  await expect.element(week).toHaveValue('new');

  refusal = undefined;
  await userEvent.fill(page.getByLabelText('Mois'), 'later');
  window.dispatchEvent(new Event('beforeunload'));
  expect(written).toEqual([
    { section: 'week', content: 'new', before: 'old week' }, // refused
    { section: 'week', content: 'new', before: 'old week' },
    { section: 'month', content: 'later', before: 'old month' },
  ]);
});
