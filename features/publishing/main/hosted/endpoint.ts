// Where the hosted service is, and the only addresses of sites that are stored, copied or opened.

import { DEFAULT_PUBLISH_API_URL, isValidSlug, SITES_DOMAIN } from '../../common/site-slug.ts';

export interface PublishApiConfig {
  /** Without a slash at its end. */
  base: string;
  /** A service on this computer, for development and tests. */
  local: boolean;
  port: string;
}

/** Null when the environment names a service to which the user's credential must not be sent. */
export function resolvePublishApi(environment: NodeJS.ProcessEnv): PublishApiConfig | null {
  const named = environment.ORVANE_PUBLISH_API_URL?.trim();
  if (!named) return { base: DEFAULT_PUBLISH_API_URL, local: false, port: '' };
  const url = URL.parse(named);
  if (url?.href !== `${url?.origin}/`) return null; // more than a scheme, a host and a port
  const { protocol, hostname, origin, port } = url;
  const local = /^(?:localhost|127\.0\.0\.1|.+\.localhost)$/.test(hostname);
  const isSafe = protocol === 'https:' || (protocol === 'http:' && local);
  return isSafe ? { base: origin, local, port } : null;
}

export function expectedSiteUrl({ local, port }: PublishApiConfig, slug: string): string {
  return local ? `http://${slug}.localhost${port && `:${port}`}/` : publicSiteUrl(slug);
}

export function isValidSiteUrl(url: unknown, slug: string, { local }: PublishApiConfig): boolean {
  if (typeof url !== 'string' || !isValidSlug(slug)) return false;
  if (url === publicSiteUrl(slug)) return true;
  const [, name, port = '80'] = /^http:\/\/([^.]+)\.localhost(?::(\d{1,5}))?\/$/.exec(url) ?? [];
  return local && name === slug && Number(port) >= 1 && Number(port) <= 65_535;
}

function publicSiteUrl(slug: string): string {
  return `https://${slug}.${SITES_DOMAIN}/`;
}
