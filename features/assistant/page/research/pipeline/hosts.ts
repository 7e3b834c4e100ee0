// What the address of a page says of its worth.

/** Search engines, social networks, videos and stores: there is nothing to read and quote. */
export const JUNK_DOMAINS = [
  ...['google.com', 'google.fr', 'bing.com', 'duckduckgo.com', 'search.yahoo.com'],
  ...['facebook.com', 'instagram.com', 'linkedin.com', 'pinterest.com', 'tiktok.com'],
  ...['twitter.com', 'x.com', 'youtube.com', 'youtu.be', 'apps.apple.com', 'play.google.com'],
  ...['amazon.com', 'amazon.fr'],
];

const INSTITUTIONS = [
  ...['wikipedia.org', 'europa.eu', 'who.int', 'un.org', 'oecd.org', 'nih.gov', 'arxiv.org'],
  ...['doi.org', 'nature.com', 'science.org', 'insee.fr', 'legifrance.gouv.fr'],
];
const OFFICIAL_SUFFIX = /\.(?:gov|edu|gouv\.fr|ac\.[a-z]{2})$/;
const PRESS_AND_REFERENCE = [
  ...['britannica.com', 'reuters.com', 'apnews.com', 'bbc.com', 'bbc.co.uk', 'lemonde.fr'],
  ...['theguardian.com', 'nytimes.com', 'economist.com', 'ft.com', 'github.com'],
  ...['stackoverflow.com', 'developer.mozilla.org', 'w3.org'],
];
const ANYBODY = [
  ...['blogspot.com', 'wordpress.com', 'medium.com', 'substack.com', 'quora.com', 'reddit.com'],
];

/** Empty when the address has none. */
export function hostOf(url: string): string {
  return (URL.parse(url)?.hostname ?? '').replace(/^www\./, '');
}

export function isJunkDomain(url: string): boolean {
  const host = hostOf(url);
  return host === '' || isUnder(host, JUNK_DOMAINS);
}

/** From 0 to 3. */
export function sourceAuthority(url: string): number {
  const host = hostOf(url);
  if (host === '') return 0;
  if (OFFICIAL_SUFFIX.test(host) || isUnder(host, INSTITUTIONS)) return 3;
  if (isUnder(host, ANYBODY)) return 0;
  return isUnder(host, PRESS_AND_REFERENCE) || host.endsWith('.org') ? 2 : 1;
}

function isUnder(host: string, domains: readonly string[]): boolean {
  return domains.some((domain) => host === domain || host.endsWith(`.${domain}`));
}
