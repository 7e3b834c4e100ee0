import { afterEach, expect, test, vi } from 'vitest';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import {
  addRejectedMemories,
  readLearnedRules,
  readMemoryEpisodes,
  recordDecisionEpisode,
  recordOutcomeEpisode,
  writeLearnedRules,
} from './client.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

function serve(memory: NonNullable<PageBridge['memory']>): void {
  globalThis.orvane = { memory };
}

test('a decision is stored as the user said it, and nothing without a text', async () => {
  const append = vi.fn(async () => ({ ok: true }) as const);
  serve({ append });
  expect(await recordDecisionEpisode('  ')).toBe(false);
  expect(append).not.toHaveBeenCalled();
  expect(await recordDecisionEpisode('Linux', { confidence: 'firm' })).toBe(true);
  expect(append.mock.lastCall).toEqual([
    {
      store: 'decisions',
      event: { v: 1, ts: expect.any(Number), text: 'Linux', source: 'chat', confidence: 'firm' },
    },
    { actor: 'system', tool: 'episodes', approvedPaths: ['.orvane/memory'], confirmed: true },
  ]);
});

test('a memory that cannot be kept or found disturbs nobody', async () => {
  expect(await recordOutcomeEpisode('x', 'tensions')).toBe(false);
  expect(await readMemoryEpisodes('decisions', 5)).toEqual([]);
  expect(await readLearnedRules()).toEqual({ rules: [], rejected: [] });
  const refuse = () => Promise.reject(new Error('NOT_BUILT'));
  serve({ append: refuse, read: refuse, rejectedAdd: refuse, rulesRead: refuse });
  expect(await recordOutcomeEpisode('x', 'tensions')).toBe(false);
  expect(await readMemoryEpisodes('decisions', 5)).toEqual([]);
  expect(await addRejectedMemories(['x'])).toBe(false);
});

test('rules that could not be read are told from none, and a refused write says why', async () => {
  const refuse = () => Promise.reject(new Error("Error invoking remote method 'x': Error: NO"));
  serve({ rulesRead: refuse, rulesWrite: refuse });
  expect(await readLearnedRules()).toEqual({ rules: [], rejected: [], failed: true });
  expect(await writeLearnedRules({ rules: [], rejected: [] })).toEqual({ ok: false, error: 'NO' });
});
