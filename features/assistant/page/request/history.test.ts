import { expect, test } from 'vitest';
import { historyBlock } from './history.ts';

test('a prompt gets the latest messages that fit', () => {
  const said = (content: string) => ({ role: 'user' as const, content, ts: 0 });
  expect(historyBlock([])).toBeNull();
  expect(historyBlock([said('un'), said('deux')])).toContain('**Toi** — un\n**Toi** — deux');
  const long = historyBlock([said('a'), said('b'.repeat(9_000))]);
  expect(long).toHaveLength(4_000);
  expect(long?.endsWith('…')).toBe(true);
  const some = historyBlock([said('x'.repeat(3_000)), said('y'.repeat(3_000))]);
  expect(some).toMatch(/:\n…\n\*\*Toi\*\* — y+$/);
});
