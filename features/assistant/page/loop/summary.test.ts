import { expect, test, vi } from 'vitest';
import type { ChatMessage } from '#vault/common/chat-note.ts';
import { createHistorySummarizer } from './summary.ts';

const history = (length: number): ChatMessage[] =>
  Array.from({ length }, (_, index) => ({
    role: index % 2 ? 'assistant' : 'user',
    content: `message ${index}`,
    ts: 0,
  }));

test('only what came since is summarised anew, and the last messages stay whole', async () => {
  const summarize = vi.fn(async (_system: string, _user: string) => 'Du café.');
  const compact = createHistorySummarizer({ summarize });
  expect(await compact(history(8), 'fr')).toBeNull();
  expect(await compact(history(9), 'fr')).toEqual({
    summary: 'Du café.',
    recent: history(9).slice(4),
  });
  await compact(history(11), 'fr');
  expect(summarize).toHaveBeenCalledOnce();
  expect((await compact(history(12), 'fr'))?.recent).toHaveLength(4);
  const [, user = ''] = summarize.mock.calls[1]!;
  expect(user).toContain('RÉSUMÉ PRÉCÉDENT :\nDu café.');
  expect(user).not.toContain('message 3');
});

test('a summary that is late serves a later turn', async () => {
  const answer = Promise.withResolvers<string>();
  const summarize = vi.fn(() => answer.promise);
  const compact = createHistorySummarizer({ summarize, timeoutMs: 5 });
  expect(await compact(history(9), 'fr')).toBeNull();
  answer.resolve('Du thé.');
  expect((await compact(history(10), 'fr'))?.summary).toBe('Du thé.');
  expect(summarize).toHaveBeenCalledOnce();
});

test('a summary that failed is asked for again', async () => {
  const summarize = vi.fn(async () => 'Du thé.').mockRejectedValueOnce(new Error('offline'));
  const compact = createHistorySummarizer({ summarize });
  expect(await compact(history(9), 'fr')).toBeNull();
  expect(await compact(history(9), 'fr')).not.toBeNull();
});
