// What the user sells on Gumroad.

import { utcDateIso } from '#base/common/local-date.ts';
import { listOf, recordOf, textOf } from '#base/common/records.ts';
import { refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { GumroadRefreshed } from '#contract/channels/cockpit.ts';
import { monthKeyOf } from '../../common/metrics/days.ts';
import type { Clock, UpsertMetrics } from '../metrics.ts';
import { createCredentialConnector } from './credential.ts';
import { inDollars, pointsOf, sumNumbers } from './figures.ts';
import { type Services, soundBody, timedFetch, withToken } from './services.ts';

const MAX_SALES_PAGES = 3;

/** Returns what reads the figures anew. */
export function registerGumroadHandlers(services: Services, upsert: UpsertMetrics, now: Clock) {
  const connector = createCredentialConnector({
    missing: 'missing_token',
    read: ({ gumroad: { accessToken, enabled } }) => ({ credential: accessToken, enabled }),
    with: (connectors, accessToken) => ({
      ...connectors,
      gumroad: { ...connectors.gumroad, accessToken },
    }),
    check: findSeller,
    refresh: refreshGumroad,
  });
  handleTyped('connectors:gumroadConnect', connector.connect);
  handleTyped('connectors:gumroadStatus', connector.status);
  handleTyped('connectors:gumroadDisconnect', connector.disconnect);
  handleTyped('connectors:gumroadRefresh', connector.refresh);
  return refreshGumroad;

  async function refreshGumroad(token: string): Promise<GumroadRefreshed> {
    const today = utcDateIso(now());
    const revenue = await readRevenue(token, `${monthKeyOf(today)}-01`);
    const sales = await readSalesCount(token);
    const figures = { revenue, customers: sales, active_users: sales };
    const points = pointsOf(figures, today, 'gumroad');
    if (points.length === 0) return refusal('fetch_failed');
    const written = await upsert(points);
    if (!written.ok) return refusal(written.reason);
    return { ok: true, revenueUsd: inDollars(revenue), totalSales: sales };
  }

  async function ask(token: string, path: string) {
    const answer = await timedFetch(`${services.gumroad}/v2/${path}`, withToken(token));
    const body = soundBody(answer);
    return { isSilent: answer === null, body: body?.success === true ? body : null };
  }

  async function findSeller(token: string) {
    const { isSilent, body } = await ask(token, 'user');
    if (isSilent) return refusal('fetch_failed');
    const { id, email, name } = recordOf(body?.user);
    if (typeof id !== 'string' && typeof email !== 'string') return refusal('invalid_token');
    return { ok: true as const, sellerName: textOf(name) || textOf(email) };
  }

  /** In cents, since the first of the month. Null when nothing can be said. */
  async function readRevenue(token: string, since: string): Promise<number | null> {
    let total: number | null = null;
    const query = new URLSearchParams({ after: since });
    for (let page = 0; page < MAX_SALES_PAGES; page++) {
      const { body } = await ask(token, `sales?${query}`);
      if (!body) break;
      const prices = listOf(body.sales).map((sale) => recordOf(sale).price);
      total = (total ?? 0) + sumNumbers(prices);
      const next = textOf(body.next_page_key);
      if (next === '') break;
      query.set('page_key', next);
    }
    return total;
  }

  /** Since the first product. */
  async function readSalesCount(token: string): Promise<number | null> {
    const { body } = await ask(token, 'products');
    if (!body) return null;
    return sumNumbers(listOf(body.products).map((product) => recordOf(product).sales_count));
  }
}
