// What a release feed says: the published version, and where a feed lies.

import { recordOf } from '#base/common/records.ts';

const VERSION = /^v?(\d+\.\d+\.\d+(?:[-+][A-Za-z0-9.-]+)?)$/;

/** The channel file that the packages of a system are announced in. */
export function updateChannelFile(platform: NodeJS.Platform): string {
  if (platform === 'win32') return 'latest.yml';
  return platform === 'linux' ? 'latest-linux.yml' : 'latest-mac.yml';
}

/**
 * The published version without its "v"; undefined when the text names none. Throws when a manifest
 * is no JSON. Nothing but a version passes: the page shows what comes out of here.
 */
export function publishedVersion(feed: URL, text: string): string | undefined {
  const version = /\.ya?ml$/i.test(feed.pathname)
    ? yamlValue(text, 'version')
    : recordOf(JSON.parse(text)).version;
  return typeof version === 'string' ? VERSION.exec(version.trim())?.[1] : undefined;
}

/** The first value of a plain line `name: value`. */
export function yamlValue(text: string, name: 'version' | 'url'): string | undefined {
  return new RegExp(`^[ \\t]*${name}:[ \\t]*['"]?([^'"\\s]+)['"]?[ \\t]*$`, 'm').exec(
    text.replaceAll('\r', ''),
  )?.[1];
}

/** Undefined for anything but an address of the web. */
export function webAddress(text: string | undefined): URL | undefined {
  const url = URL.parse(text?.trim() ?? '');
  return url && /^https?:$/.test(url.protocol) ? url : undefined;
}

/** `owner/name` of a repository on GitHub, as a manifest names it. */
export function gitHubRepository(repository: unknown): string | undefined {
  const named = typeof repository === 'string' ? repository : recordOf(repository).url;
  if (typeof named !== 'string') return undefined;
  const address = named
    .trim()
    .replace(/^git\+/, '')
    .replace(/\.git$/, '');
  return /^https?:\/\/github\.com\/([^/]+\/[^/?#]+)/i.exec(address)?.[1];
}

/** For a log that people hand on: an address may carry a password or a token. */
export function withoutSecrets(url: URL): string {
  return `${url.protocol}//${url.host}${url.pathname}`;
}
