import { mkdir, mkdtemp, readFile, realpath, rm, writeFile } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import { settleRegistries } from '#vault/main/registry/index.ts';
import { confirmed } from '#vault/main/registry/testing.ts';
import { defaultDigestConfig } from '../common/digest-config.ts';
import { registerDigestHandlers } from './digest-channels.ts';

const { ask } = openTestPage();
const ANSWERS: Readonly<Record<string, string>> = {
  '/rss': `<rss><item><title>Un &amp;lt; deux</title><link>https://a.test/1</link><description>Le <b>début</b></description></item>
    <item></item><item><title><![CDATA[L&#8217;été & <i>après</i>]]></title><guid>id-2</guid><description>&lt;p&gt;Le soir&lt;/p&gt;</description></item></rss>`,
  '/atom': `<feed><entry><title>Trois</title><link rel="x" href='https://a.test/3'/><summary>${'s'.repeat(300)}</summary></entry></feed>`,
  '/page':
    '<!doctype html><html><head><title>Une page</title><style>p {}</style></head><body>Son texte</body></html>',
  '/hostile': '<'.repeat(1_500_000),
  '/many': `<rss>${'<item><title>x</title></item>'.repeat(30)}</rss>`,
};
const server = createServer(({ url = '' }, response) => {
  if (url === '/endless') {
    response.write(`<rss>${'<item><title>sans fin</title></item>'.repeat(10)}`);
    const more = setInterval(() => response.write(' '.repeat(500_000)), 5);
    response.on('close', () => clearInterval(more));
  } else
    response.writeHead(url in ANSWERS ? 200 : 404).end(ANSWERS[url] ?? '<title>Erreur</title>');
});
let scratch: string;
let root: string;
let site: string;

beforeAll(async () => {
  scratch = await realpath(await mkdtemp(join(tmpdir(), 'orvane-digest-')));
  root = join(scratch, 'vault');
  setUserDataFolder(join(scratch, 'data'));
  await mkdir(join(root, '.orvane'), { recursive: true });
  registerDigestHandlers(root);
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  site = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(async () => {
  server.close();
  await settleRegistries();
  await rm(scratch, { recursive: true });
});

test('the configuration is kept within its bounds', async () => {
  const path = join(root, '.orvane/digest-config.json');
  expect(await ask('digest:readConfig')).toEqual(defaultDigestConfig());
  for (const damaged of ['', '{', '[]', '{"mode":"weekly","prompt":"x"}']) {
    await writeFile(path, damaged);
    expect(await ask('digest:readConfig')).toEqual(defaultDigestConfig());
  }

  const search = { query: 'https://a.test/', limit: 3 };
  const config = { ...defaultDigestConfig(), mode: 'both', prompt: 'Résume', searches: [search] };
  const context = confirmed('.orvane');
  expect(await ask('digest:writeConfig', config, context)).toEqual({ ok: true, truncated: false });
  expect(await readFile(path, 'utf8')).toBe(`${JSON.stringify(config, null, 2)}\n`);
  expect(await ask('digest:readConfig')).toEqual(config);

  const tooMuch = {
    ...config,
    prompt: `${'p'.repeat(1999)}🌅`,
    searches: [{ query: 'q'.repeat(301), limit: 1 }, ...Array(11).fill({ ...search, limit: 50 })],
  };
  expect(await ask('digest:writeConfig', tooMuch, context)).toEqual({ ok: true, truncated: true });
  const kept = { prompt: 'p'.repeat(1999), searches: Array(10).fill({ ...search, limit: 20 }) };
  expect(await ask('digest:readConfig')).toEqual({ ...config, ...kept });
});

test('feeds and pages come as a few short results, and a failure as none', async () => {
  const search = (path: string, limit?: number) => ({ query: site + path, limit });
  const hits = async (...searches: unknown[]) => {
    const found = (await ask('digest:search', searches)) as { results: unknown[] }[];
    return found.map(({ results }) => results);
  };
  expect(await hits(search('/rss'), search('/atom'), search('/page'))).toEqual([
    [
      { title: 'Un < deux', url: 'https://a.test/1', snippet: 'Le début' },
      { title: 'L’été & après', url: 'id-2', snippet: 'Le soir' },
    ],
    [{ title: 'Trois', url: 'https://a.test/3', snippet: 's'.repeat(280) }],
    [{ title: 'Une page', url: `${site}/page`, snippet: 'Une page Son texte' }],
  ]);
  const counts = await hits(
    ...[undefined, 0, 2.6, 50].map((limit) => search('/many', limit)),
    search('/endless', 20),
  );
  expect(counts.map(({ length }) => length)).toEqual([5, 1, 3, 20, 10]);
  expect(await hits(search('/404'), 42, { query: 7 }, { query: 'file:///etc/passwd' })).toEqual([
    ...[[], [], [], []],
  ]);
  const [[hostile]] = (await hits(search('/hostile'))) as [[{ url: string }]];
  expect(hostile.url).toBe(`${site}/hostile`);
});
