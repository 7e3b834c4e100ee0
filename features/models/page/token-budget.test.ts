import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readBudgetUsage, recordLlmUsage, resetBudgetUsage, usageRatio } from './token-budget.ts';

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers({ now: new Date(2026, 11, 31) });
});
afterEach(() => void vi.useRealTimers());

test('the tokens of a month add up, and a new month begins at nothing', () => {
  recordLlmUsage(
    { ok: true, provider: 'OpenAI', usage: { prompt_tokens: 10, completion_tokens: 5 } },
    'quick',
  );
  recordLlmUsage({ ok: true, usage: { input_tokens: 3 } });
  recordLlmUsage({ ok: false, usage: { input_tokens: 100 } });
  expect(readBudgetUsage()).toMatchObject({
    monthKey: '2026-12',
    total: 18,
    byTier: { quick: 15, unknown: 3 },
    byProvider: { openai: 15, unknown: 3 },
  });
  vi.setSystemTime(new Date(2027, 0, 1));
  expect(readBudgetUsage()).toMatchObject({ monthKey: '2027-01', total: 0 });
  expect(resetBudgetUsage().total).toBe(0);
  expect([usageRatio(150, 100), usageRatio(5, 0)]).toEqual([1, 0]);
});
