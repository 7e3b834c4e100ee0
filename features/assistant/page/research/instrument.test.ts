import { expect, test } from 'vitest';
import type { ToolOutcome } from '#features/commands/common/tool-records.ts';
import type { CrawlerEvent } from './events.ts';
import { instrumentWebTools } from './instrument.ts';

const LONG = 'Les baleines boréales vivent longtemps. '.repeat(10);

function instrumented(text = LONG) {
  const events: CrawlerEvent[] = [];
  const research = instrumentWebTools(
    {
      webSearch: async () => [
        { url: 'https://Site.org/a?utm_source=x#top', title: 'A' },
        { url: 'https://site.org/a', title: 'Encore A' },
      ],
      async webFetch(url: string) {
        if (url.endsWith('broken')) throw new Error('réseau');
        return { url, title: 'Baleines', text };
      },
    },
    { question: 'Combien vivent les baleines ?', lang: 'fr', emit: (event) => events.push(event) },
  );
  const told = () =>
    events.map((event) =>
      event.type === 'fetch_done'
        ? `fetch_done:${event.outcome === 'skip' ? event.reason : 'read'}`
        : event.type,
    );
  return { ...research, events, told };
}

test('a turn tells of its searches and pages as one research', async () => {
  const { tools, observe, finish, fail, events, told } = instrumented();
  expect(await tools.webSearch!('baleines', 5)).toHaveLength(2);
  await tools.webFetch!('https://site.org/a');
  await expect(tools.webFetch!('https://site.org/broken')).rejects.toThrow('réseau');
  observe({ type: 'answer-start' });
  finish({ stopped: false });
  fail(new Error('trop tard'));

  expect(told()).toEqual([
    ...['plan', 'query_sent', 'query_results', 'fetch_start', 'fetch_done:read', 'extract'],
    ...['fetch_start', 'fetch_done:fetch_failed', 'synth', 'done'],
  ]);
  expect(events[2]).toMatchObject({ hits: [{ title: 'A' }] }); // one page, however it is addressed
  expect(events[4]).toMatchObject({ title: 'Baleines', score: 0.67 });
});

test('a page without text is skipped', async () => {
  const { tools, told } = instrumented(' \n ');
  await tools.webFetch!('https://site.org/a');
  expect(told()).toEqual(['plan', 'fetch_start', 'fetch_done:empty']);
});

test.each([
  ['a refusal is known from the turn', 'web_fetch', 'web_blocked:off', ['fetch_done:blocked']],
  ['an address that is none', 'web_fetch', 'invalid_params:url', ['fetch_done:invalid_url']],
  ['what the tool itself told is not told twice', 'web_fetch', 'fetch_failed:x', []],
  ['a search has no page', 'web_search', 'web_blocked:off', []],
])('%s', (_case, tool, error, expected) => {
  const { observe, told } = instrumented();
  const call = { tool, params: { url: 'https://site.org' } };
  observe({ type: 'tool-call', index: 0, call });
  const outcome: ToolOutcome = { status: 'error', tool, error };
  observe({ type: 'tool-outcome', index: 0, call, outcome });
  expect(told()).toEqual(['plan', ...expected]);
});

test('nothing is told of a turn that leaves the web alone', () => {
  const { observe, finish, told } = instrumented();
  observe({ type: 'tool-call', index: 0, call: { tool: 'read_note', params: {} } });
  observe({ type: 'answer-start' });
  finish({});
  expect(told()).toEqual([]);
});
