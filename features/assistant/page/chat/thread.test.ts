import { expect, test } from 'vitest';
import { appendChatMessage, historyBlock, newChatThread } from './thread.ts';

test('a conversation keeps its last 400 messages, and no more of one than it can hold', () => {
  let thread = newChatThread('Bonjour', 1);
  for (let n = 0; n < 400; n++) {
    thread = appendChatMessage(thread, { role: 'assistant', content: `${n}` }, 2);
  }
  expect(thread.messages).toHaveLength(400);
  expect(thread.messages[0]?.content).toBe('0');
  const long = appendChatMessage(thread, { role: 'user', content: 'a'.repeat(60_000) }, 3);
  expect(long.messages.at(-1)?.content).toHaveLength(50_000);
});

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
