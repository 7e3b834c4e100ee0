// The hosted service: four calls, each with its own patience. What fails is thrown as a `PublishError`.

import { Readable } from 'node:stream';
import { isRecord, recordOf } from '#base/common/records.ts';
import { readBody } from '#base/main/read-body.ts';
import type { HostedLimits, HostedUsage } from '#contract/channels/hosted-sites.ts';
import type { HostedPublishErrorCode } from '../../common/hosted-contract.ts';
import { isValidSlug } from '../../common/site-slug.ts';
import type { SiteArchive } from './archive.ts';
import { isValidSiteUrl, type PublishApiConfig } from './endpoint.ts';
import { PublishError } from './publish-error.ts';

export interface PublishApiClient {
  config: PublishApiConfig;
  fetch: typeof fetch;
  /** `force` asks for a new one: the last was refused. Null: there is none. */
  credentials(force: boolean): Promise<PublishCredential | null>;
}

export interface PublishCredential {
  /** Empty for a user without an account. */
  token: string;
  /** The id of this installation. */
  device: string;
}

export interface SlugAvailability {
  available: boolean;
  reason: 'invalid' | 'reserved' | 'taken' | null;
  /** The address belongs to the user, whether or not a site stands there. */
  yours: boolean;
}

export interface ListedSites {
  sites: { slug: string; status: 'live' | 'disabled' }[];
  limits?: HostedLimits;
  usage?: HostedUsage;
}

interface Request {
  method: string;
  path: string;
  /** Milliseconds for one sending, until its answer is read. */
  patience: number;
  archive?: SiteArchive;
}

interface Answer {
  status: number;
  /** Undefined for what is no JSON. */
  body: unknown;
}

const ARCHIVE_TYPE = 'application/vnd.orvane.site-archive';
const LONGEST_ANSWER = 1024 * 1024; // bytes
const SLICE = 256 * 1024; // bytes sent at a time

const STATUS_ERRORS: Readonly<Record<number, HostedPublishErrorCode>> = {
  401: 'unauthenticated',
  409: 'slug-taken',
  413: 'too-large',
  415: 'unsupported-type',
  422: 'slug-reserved',
  423: 'site-disabled',
};

export async function checkSlug(client: PublishApiClient, slug: string): Promise<SlugAvailability> {
  const path = `/v1/slugs/${checked(slug)}`;
  const answer = await request(client, { method: 'GET', path, patience: 10_000 });
  const { slug: answered, available, reason, yours } = accepted(answer);
  const known = (['invalid', 'reserved', 'taken'] as const).find((one) => one === reason) ?? null;
  if (answered !== slug || typeof available !== 'boolean' || !(available || known)) {
    throw new PublishError('service-unavailable');
  }
  return { available, reason: available ? null : known, yours: yours === true };
}

/** Answers the site's address. */
export async function putSite(
  client: PublishApiClient,
  slug: string,
  archive: SiteArchive,
): Promise<string> {
  const path = `/v1/sites/${checked(slug)}`;
  const answer = await request(client, { method: 'PUT', path, patience: 180_000, archive });
  const { slug: answered, url } = accepted(answer);
  if (answered !== slug || !isValidSiteUrl(url, slug, client.config)) {
    throw new PublishError('invalid-response');
  }
  return url as string;
}

/** False when the service knows no such site of this user. */
export async function deleteSite(client: PublishApiClient, slug: string): Promise<boolean> {
  const path = `/v1/sites/${checked(slug)}`;
  const answer = await request(client, { method: 'DELETE', path, patience: 15_000 });
  if (answer.status !== 200 && answer.status !== 404) throw errorForResponse(answer);
  return answer.status === 200;
}

export async function listSites(client: PublishApiClient): Promise<ListedSites> {
  const answer = await request(client, { method: 'GET', path: '/v1/sites', patience: 10_000 });
  const { sites, limits, usage } = accepted(answer);
  if (!Array.isArray(sites)) throw new PublishError('service-unavailable');
  return {
    sites: sites.filter(isListedSite).map(({ slug, status }) => ({ slug, status })),
    ...(isLimits(limits) && { limits }),
    ...(isUsage(usage) && { usage }),
  };
}

/** A credential that is refused is renewed once. */
async function request(client: PublishApiClient, asked: Request): Promise<Answer> {
  const answer = await send(client, asked, false);
  return answer.status === 401 ? send(client, asked, true) : answer;
}

async function send(client: PublishApiClient, asked: Request, force: boolean): Promise<Answer> {
  const credential = await client.credentials(force).catch((error) => {
    throw new PublishError(isNetworkFailure(error) ? 'offline' : 'unauthenticated');
  });
  if (!credential) throw new PublishError('unauthenticated');
  const { method, path, patience, archive } = asked;
  const headers = {
    accept: 'application/json',
    authorization: `Bearer ${credential.token}`,
    'x-orvane-device': credential.device,
    ...(archive && { 'content-type': ARCHIVE_TYPE, 'content-length': String(archive.size) }),
  };
  const response = await client
    .fetch(client.config.base + path, {
      method,
      headers,
      ...(archive && { body: streamOf(archive), duplex: 'half' }),
      redirect: 'manual',
      signal: AbortSignal.timeout(patience),
    })
    .catch((error) => {
      throw new PublishError(isNetworkFailure(error) ? 'offline' : 'unknown');
    });
  const { status } = response;
  const body = await readJson(response);
  if (status >= 300 && status < 400) throw new PublishError('unknown', `HTTP ${status}`);
  return { status, body };
}

function streamOf(archive: SiteArchive): ReadableStream {
  return Readable.toWeb(Readable.from(slicesOf(archive))) as ReadableStream;
}

function* slicesOf({ pieces }: SiteArchive): Generator<Uint8Array> {
  for (const piece of pieces) {
    for (let at = 0; at < piece.length; at += SLICE) yield piece.subarray(at, at + SLICE);
  }
}

async function readJson(response: Response): Promise<unknown> {
  try {
    return JSON.parse((await readBody(response, LONGEST_ANSWER)).toString());
  } catch {
    return undefined;
  }
}

/** The connection failed, or took too long: no answer came. */
function isNetworkFailure(error: unknown): boolean {
  const { name, code, cause } = error as { name?: unknown; code?: unknown; cause?: unknown };
  return (
    ['TimeoutError', 'AbortError'].includes(String(name)) ||
    code === 'network_error' ||
    typeof recordOf(cause).code === 'string'
  );
}

function checked(slug: string): string {
  if (!isValidSlug(slug)) throw new PublishError('invalid-slug');
  return slug;
}

function accepted(answer: Answer): Record<string, unknown> {
  if (answer.status !== 200) throw errorForResponse(answer);
  if (!isRecord(answer.body)) throw new PublishError('service-unavailable');
  return answer.body;
}

export function errorForResponse({ status, body }: Answer): PublishError {
  const { error, quota, limit, path } = recordOf(body);
  const known = STATUS_ERRORS[status];
  if (known) return new PublishError(known, { 413: limit, 415: path }[status]);
  if (status >= 500 || !isRecord(body)) return new PublishError('service-unavailable');
  if (status === 400 && error === 'invalid_slug') return new PublishError('invalid-slug');
  if (status === 429 && error === 'rate_limited') return new PublishError('rate-limited');
  if (status === 429 && error === 'quota_exceeded') {
    if (quota === 'sites') return new PublishError('quota-sites');
    if (quota === 'deploys_per_day') return new PublishError('quota-deploys');
  }
  return new PublishError('unknown', typeof error === 'string' && error ? error : `HTTP ${status}`);
}

function isListedSite(value: unknown): value is ListedSites['sites'][number] {
  const { slug, status } = recordOf(value);
  return isValidSlug(slug) && (status === 'live' || status === 'disabled');
}

function isLimits(value: unknown): value is HostedLimits {
  const { sites, deploysPerDay, maxBytes, maxFiles } = recordOf(value);
  const isLimit = (limit: unknown) => limit === null || isCount(limit);
  return [sites, deploysPerDay].every(isLimit) && [maxBytes, maxFiles].every(isCount);
}

function isUsage(value: unknown): value is HostedUsage {
  const { sites, deploysToday } = recordOf(value);
  return isCount(sites) && isCount(deploysToday);
}

/** A whole number, from 0. */
export function isCount(value: unknown): boolean {
  return Number.isSafeInteger(value) && (value as number) >= 0;
}
