// What the user takes in through Stripe.

import { utcDateIso } from '#base/common/local-date.ts';
import { isNumber, listOf, recordOf, textOf, type UnknownRecord } from '#base/common/records.ts';
import { refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { StripeRefreshed } from '#contract/channels/cockpit.ts';
import { monthKeyOf } from '../../common/metrics/days.ts';
import type { Clock, UpsertMetrics } from '../metrics.ts';
import { createCredentialConnector } from './credential.ts';
import { inDollars, pointsOf, sumNumbers } from './figures.ts';
import { type Services, soundBody, timedFetch } from './services.ts';

const MAX_PAGES = 3;
const PAGE_LIMIT = 100;
/** How often a subscription is paid in a month. */
const OCCURRENCES_PER_MONTH = new Map<unknown, number>([
  ['day', 30],
  ['week', 30 / 7],
  ['month', 1],
  ['year', 1 / 12],
]);

/** Returns what reads the figures anew. */
export function registerStripeHandlers(services: Services, upsert: UpsertMetrics, now: Clock) {
  const connector = createCredentialConnector({
    missing: 'missing_key',
    read: ({ stripe: { apiKey, enabled } }) => ({ credential: apiKey, enabled }),
    with: (connectors, apiKey) => ({ ...connectors, stripe: { ...connectors.stripe, apiKey } }),
    async check(key) {
      const balance = await readBalance(key);
      return balance.ok ? { ok: true as const } : balance;
    },
    refresh: refreshStripe,
  });
  handleTyped('connectors:stripeConnect', connector.connect);
  handleTyped('connectors:stripeStatus', connector.status);
  handleTyped('connectors:stripeDisconnect', connector.disconnect);
  handleTyped('connectors:stripeRefresh', connector.refresh);
  return refreshStripe;

  async function refreshStripe(key: string): Promise<StripeRefreshed> {
    const balance = await readBalance(key);
    if (!balance.ok) return balance;
    const { cents: cash } = balance;
    const at = now();
    const today = utcDateIso(at);
    const monthStart = Date.parse(`${monthKeyOf(today)}-01T00:00:00Z`) / 1000;
    const subscriptions = await list(key, 'subscriptions', { status: 'active' });
    const customers = (await list(key, 'customers', {}))?.length ?? null;
    const charges = await list(key, 'balance_transactions', {
      type: 'charge',
      'created[gte]': String(monthStart),
      'created[lte]': String(Math.floor(at / 1000)),
    });
    const mrr = subscriptions && Math.round(sumNumbers(subscriptions.map(monthlyCents)));
    const revenue = charges && sumNumbers(charges.map(({ amount }) => amount));
    const written = await upsert(pointsOf({ cash, mrr, customers, revenue }, today, 'stripe'));
    if (!written.ok) return refusal(written.reason);
    return {
      ok: true,
      revenueUsd: inDollars(revenue),
      mrrUsd: inDollars(mrr),
      customers,
      cashUsd: cash / 100,
    };
  }

  function ask(key: string, path: string) {
    const authorization = `Basic ${Buffer.from(`${key}:`).toString('base64')}`;
    return timedFetch(`${services.stripe}/v1/${path}`, { headers: { authorization } });
  }

  async function readBalance(key: string) {
    const answer = await ask(key, 'balance');
    if (answer === null) return refusal('fetch_failed');
    const body = soundBody(answer);
    if (!body) return refusal('invalid_key');
    const amounts = listOf(body.available).map((entry) => recordOf(entry).amount);
    return { ok: true as const, cents: sumNumbers(amounts) };
  }

  /** As much as a few pages hold; null when not even the first one can be read. */
  async function list(
    key: string,
    path: string,
    filter: Record<string, string>,
  ): Promise<UnknownRecord[] | null> {
    const query = new URLSearchParams({ ...filter, limit: String(PAGE_LIMIT) });
    let items: UnknownRecord[] | null = null;
    for (let page = 0; page < MAX_PAGES; page++) {
      const body = soundBody(await ask(key, `${path}?${query}`));
      if (!Array.isArray(body?.data)) break;
      const found = body.data.map(recordOf);
      items = [...(items ?? []), ...found];
      const last = textOf(found.at(-1)?.id);
      if (body.has_more !== true || last === '') break;
      query.set('starting_after', last);
    }
    return items;
  }
}

/** What a subscription brings in a month, fractions of a cent included. */
function monthlyCents(subscription: UnknownRecord): number {
  const items = listOf(recordOf(subscription.items).data).map(recordOf);
  const amounts = items.map(({ price, plan, quantity }) => {
    const { unit_amount, recurring } = recordOf(price ?? plan);
    const { interval, interval_count } = recordOf(recurring);
    if (typeof interval !== 'string' || !isNumber(unit_amount)) return 0;
    const every = isNumber(interval_count) && interval_count > 0 ? interval_count : 1;
    const times = (OCCURRENCES_PER_MONTH.get(interval) ?? 1) / every;
    return unit_amount * (isNumber(quantity) ? quantity : 1) * times;
  });
  return sumNumbers(amounts);
}
