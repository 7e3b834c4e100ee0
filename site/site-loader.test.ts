import { afterEach, expect, test, vi } from 'vitest';
import { fetchSiteFile, loadPublishedSite, siteBaseUrl } from './site-loader.ts';

const BASE = 'https://notes.example/sites/a/';
const site = { v: 1, title: 'T', description: '', lang: 'fr', notes: [] };
const asked: string[] = [];

/** A server with these files. */
function serve(files: Record<string, string>): void {
  vi.stubGlobal('fetch', async (address: URL) => {
    asked.push(address.href);
    const text = files[address.href.replace(BASE, '')];
    return new Response(text ?? 'none', { status: text === undefined ? 404 : 200 });
  });
}
afterEach(() => {
  vi.unstubAllGlobals();
  asked.length = 0;
});

test('a site is loaded from the folder of its page', async () => {
  const page = document.implementation.createHTMLDocument();
  page.head.innerHTML = `<base href="${BASE}index.html">`;
  serve({ 'data/site.json': JSON.stringify(site), 'data/graph.json': '{"nodes":[],"edges":[]}' });
  expect(siteBaseUrl(page)).toBe(BASE);
  expect(await loadPublishedSite(siteBaseUrl(page))).toEqual({
    site,
    graph: { nodes: [], edges: [] },
  });
});

test('what is missing or wrong ends the load', async () => {
  serve({ 'data/site.json': JSON.stringify(site) });
  await expect(loadPublishedSite(BASE)).rejects.toThrow('HTTP 404 — data/graph.json');
  serve({ 'data/site.json': 'no' });
  asked.length = 0;
  await expect(loadPublishedSite(BASE)).rejects.toThrow(SyntaxError);
  expect(asked).toEqual([`${BASE}data/site.json`]);
});

test.each(['https://other.example/x', '//other.example/x'])('%s is not asked', async (path) => {
  serve({});
  await expect(fetchSiteFile(BASE, path)).rejects.toThrow('Fichier hors du site');
  expect(asked).toEqual([]);
});
