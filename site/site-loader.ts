// Loads a published site from wherever it is served.

import {
  type PublishedGraph,
  type PublishedSite,
  validateGraphJson,
  validateSiteJson,
} from '#features/publishing/common/site-format.ts';

/** The folder that holds the page; ends with a slash. */
export function siteBaseUrl(page: Document = document): string {
  return new URL('.', page.baseURI).href;
}

/** The text of a file of the site. Nothing is asked of another server. */
export async function fetchSiteFile(base: string, path: string): Promise<string> {
  const address = new URL(path, base);
  if (address.origin !== new URL(base).origin) throw new Error('Fichier hors du site');
  const response = await fetch(address, { credentials: 'same-origin' });
  if (!response.ok) throw new Error(`HTTP ${response.status} — ${path}`);
  return response.text();
}

/** All or nothing: what is missing or wrong ends the load. */
export async function loadPublishedSite(
  base: string,
): Promise<{ site: PublishedSite; graph: PublishedGraph }> {
  const site = validateSiteJson(JSON.parse(await fetchSiteFile(base, 'data/site.json')));
  const graph = validateGraphJson(JSON.parse(await fetchSiteFile(base, 'data/graph.json')), site);
  return { site, graph };
}
