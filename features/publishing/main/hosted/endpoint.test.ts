import { expect, test } from 'vitest';
import { expectedSiteUrl, isValidSiteUrl, resolvePublishApi } from './endpoint.ts';

const resolve = (address: string) => resolvePublishApi({ ORVANE_PUBLISH_API_URL: address });

test.each([
  ['http://localhost:3000', 'http://jardin.localhost:3000/'],
  ['http://127.0.0.1/', 'http://jardin.localhost/'],
  ['https://publish.test', 'https://jardin.sites.orvane.invalid/'],
  ['', 'https://jardin.sites.orvane.invalid/'],
  ['http://example.com', null],
  ['https://publish.test/api', null],
  ['https://me:secret@publish.test', null],
  ['https://publish.test?x', null],
  ['elsewhere', null],
])('with the service at "%s", a site stands at %s', (address, site) => {
  const config = resolve(address);
  expect(config && expectedSiteUrl(config, 'jardin')).toBe(site);
});

test.each([
  ['https://jardin.sites.orvane.invalid/', true, true],
  ['http://jardin.localhost:3000/', true, false],
  ['http://jardin.localhost:0/', false, false],
  ['http://jardin.localhost:65536/', false, false],
  ['http://autre.localhost:3000/', false, false],
  ['https://jardin.example.com/', false, false],
])('%s is an address of a site: %s with a service of one’s own, else %s', (url, local, online) => {
  expect(isValidSiteUrl(url, 'jardin', resolve('http://localhost:3000')!)).toBe(local);
  expect(isValidSiteUrl(url, 'jardin', resolve('')!)).toBe(online);
});
