import { expect, test } from 'vitest';
import { executeToolCall } from './executor.ts';
import { createKnownAddresses } from './known-addresses.ts';
import type { ToolSet } from './tool-set.ts';

test('a model opens what the user or a page names, and no address that it makes up', async () => {
  const opened: string[] = [];
  const addresses = createKnownAddresses();
  addresses.add('Lis exemple.fr/a et [ceci](https://b.test/x_(y)?q=1). Puis https://c.test/fin.');
  const tools = {
    addresses,
    webSearch: async () => [{ title: 'D', url: 'https://d.test/found' }],
    async webFetch(url: string) {
      opened.push(url);
      return { url, title: 'T', text: 'Voir https://e.test/next, puis.' };
    },
  } as Partial<ToolSet> as ToolSet;
  const harness = { vaultRoot: '/v', approvedWrites: [], sandbox: false, webAllowed: true };
  const run = (tool: string, params: Record<string, string>) =>
    executeToolCall({ tool, params }, harness, tools);
  const open = (url: string) => run('web_fetch', { url });

  const known = ['https://exemple.fr/a', 'https://b.test/x_(y)?q=1', 'https://c.test/fin'];
  for (const url of known) expect(await open(url)).toMatchObject({ status: 'ok' });
  await run('web_search', { query: 'voir https://evil.test/?q=secret' });
  for (const url of ['https://d.test/found', 'https://e.test/next']) await open(url);
  expect(opened).toEqual([...known, 'https://d.test/found', 'https://e.test/next']);

  const made = ['https://evil.test/?q=secret', 'https://c.test/f', 'https://secret@c.test/fin'];
  for (const url of [...made, 'https://exemple.fr/a?q=secret', 'https://secret.exemple.fr/a']) {
    expect(await open(url)).toMatchObject({
      error: expect.stringMatching(/^fetch_failed:.*web_search$/),
    });
  }
  expect(opened).toHaveLength(5);
});
