// How many follow the user on Instagram, and how many they reach in a day.

import { utcDateIso } from '#base/common/local-date.ts';
import { isNumber, isRecord, listOf, recordOf, textOf } from '#base/common/records.ts';
import { refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { createQueue } from '#base/main/queue.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import type { InstagramRefreshed } from '#contract/channels/cockpit.ts';
import type { MetricPoint } from '../../common/metrics/ids.ts';
import type { Clock, UpsertMetrics } from '../metrics.ts';
import { runLoopbackOAuth } from './loopback.ts';
import { type Services, soundBody, timedFetch, withToken } from './services.ts';
import { keepConnector } from './settings.ts';

const REDIRECT_PORT = 47_821;
const REDIRECT_URI = `http://127.0.0.1:${REDIRECT_PORT}/callback`;
const REFRESH_MARGIN = 10 * 86_400_000; // ms: some launches to catch up in before the token dies
const LATEST_TIME = 8.64e15; // the last one that a date can be
/** The service is busy: it says nothing about the token. */
const PASSING = [408, 429];

interface Token {
  accessToken: string;
  /** ISO 8601; empty when the service did not say. */
  expiresAt: string;
}

/** Returns what reads the figures anew: one reading at a time, whoever asks. */
export function registerInstagramHandlers(services: Services, upsert: UpsertMetrics, now: Clock) {
  const inTurn = createQueue();
  const refreshInstagram = () => inTurn(refresh);

  handleTyped('connectors:instagramAuthStart', async () => {
    const { appId, appSecret } = (await loadSettings()).connectors.instagram;
    const result = await runLoopbackOAuth({
      authorizeUrl: `${services.instagramLogin}/oauth/authorize`,
      tokenUrl: `${services.instagramTokens}/oauth/access_token`,
      clientId: appId,
      clientSecret: appSecret,
      scope: 'instagram_business_basic,instagram_business_manage_insights',
      pkce: 'none', // what the service does not know can make the exchange fail
      requiresRefreshToken: false,
      tokenResponseShape: 'data-array',
      redirectPort: REDIRECT_PORT,
    });
    if (!result.ok) return result;
    // The first token lives for an hour.
    const token = await askForToken('access_token', {
      grant_type: 'ig_exchange_token',
      client_secret: appSecret,
      access_token: result.tokens.accessToken,
    });
    if (typeof token === 'string') return refusal('long_lived_exchange_failed');
    const { userId = '', username = '' } = (await readProfile(token.accessToken)) ?? {};
    await keepConnector('instagram', { ...token, userId, username, needsReconnect: false });
    return { ok: true, username };
  });
  handleTyped('connectors:instagramAuthStatus', async () => {
    const { accessToken, username, expiresAt, needsReconnect } = (await loadSettings()).connectors
      .instagram;
    if (accessToken === '') {
      return { connected: false, needsReconnect: false, redirectUri: REDIRECT_URI };
    }
    return {
      connected: true,
      ...(username && { username }),
      ...(expiresAt && { expiresAt }),
      needsReconnect: needsReconnect || Date.parse(expiresAt) <= now(),
      redirectUri: REDIRECT_URI,
    };
  });
  handleTyped('connectors:instagramDisconnect', async () => {
    const none = { accessToken: '', expiresAt: '', userId: '', username: '' };
    await keepConnector('instagram', { ...none, needsReconnect: false });
    return { ok: true };
  });
  handleTyped('connectors:instagramRefresh', async () => {
    const { enabled } = (await loadSettings()).connectors.instagram;
    return enabled === true ? refreshInstagram() : refusal('disabled');
  });
  return refreshInstagram;

  /** The token comes first: no reading begins with one that is about to die. */
  async function refresh(): Promise<InstagramRefreshed> {
    const stored = (await loadSettings()).connectors.instagram;
    let { accessToken } = stored;
    if (accessToken === '') return refusal('not_connected');
    /** The user may disconnect, or connect another account, while the service answers. */
    const keep = (fields: Partial<typeof stored>) => {
      const current = accessToken;
      return keepConnector('instagram', fields, (service) => service.accessToken === current);
    };
    const at = now();
    const timeLeft = Date.parse(stored.expiresAt) - at; // not a number when nobody knows
    if (timeLeft <= 0) {
      await keep({ needsReconnect: true });
      return refusal('reconnect_required');
    }
    if (timeLeft < REFRESH_MARGIN) {
      const token = await askForToken('refresh_access_token', {
        grant_type: 'ig_refresh_token',
        access_token: accessToken,
      });
      if (token === 'auth') {
        await keep({ needsReconnect: true });
        return refusal('reconnect_required');
      }
      if (token !== 'network') {
        const expiresAt = token.expiresAt || stored.expiresAt;
        if (!(await keep({ ...token, expiresAt, needsReconnect: false }))) {
          return refusal('not_connected');
        }
        accessToken = token.accessToken;
      }
    }

    const profile = await readProfile(accessToken);
    if (!profile) return refusal('fetch_failed');
    const { username, followers } = profile;
    const reach = await readReach(accessToken);
    if (username !== '' && username !== stored.username) await keep({ username });
    // A clock that was wrong for a while made it look dead.
    if (stored.needsReconnect && timeLeft >= REFRESH_MARGIN) await keep({ needsReconnect: false });
    const figures = Object.entries({ followers, reach }) as [
      'followers' | 'reach',
      number | null,
    ][];
    const points = figures.flatMap(([metricId, value]): MetricPoint[] =>
      value === null ? [] : [{ metricId, date: utcDateIso(at), value, source: 'instagram' }],
    );
    if (points.length > 0) {
      const written = await upsert(points);
      if (!written.ok) return refusal(written.reason);
    }
    return { ok: true, followers, reach };
  }

  /** `auth`: the service will not have this token. `network`: it did not say. */
  async function askForToken(
    path: string,
    query: Record<string, string>,
  ): Promise<Token | 'auth' | 'network'> {
    const url = `${services.instagramGraph}/${path}?${new URLSearchParams(query)}`;
    const answer = await timedFetch(url);
    if (!answer || answer.status >= 500 || PASSING.includes(answer.status)) return 'network';
    const { access_token, expires_in } = soundBody(answer) ?? {};
    const accessToken = textOf(access_token);
    if (accessToken === '') return 'auth';
    const end = isNumber(expires_in) && expires_in > 0 ? now() + expires_in * 1000 : Number.NaN;
    return { accessToken, expiresAt: end <= LATEST_TIME ? new Date(end).toISOString() : '' };
  }

  async function readProfile(accessToken: string) {
    const url = `${services.instagramGraph}/me?fields=user_id,username,followers_count`;
    const body = soundBody(await timedFetch(url, withToken(accessToken))) ?? {};
    const userId = textOf(body.user_id) || textOf(body.id);
    const username = textOf(body.username);
    if (userId === '' && username === '') return undefined;
    const { followers_count } = body;
    return { userId, username, followers: isNumber(followers_count) ? followers_count : null };
  }

  /** Null when there is none to tell, which is not zero. */
  async function readReach(accessToken: string): Promise<number | null> {
    const query = 'metric=reach&period=day&metric_type=total_value';
    const url = `${services.instagramGraph}/me/insights?${query}`;
    const body = soundBody(await timedFetch(url, withToken(accessToken)));
    const values = listOf(body?.data)
      .filter(isRecord)
      .filter(({ name }) => name === 'reach')
      .map(({ total_value }) => recordOf(total_value).value);
    return values.find(isNumber) ?? null;
  }
}
