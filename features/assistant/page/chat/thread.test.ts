import { expect, test } from 'vitest';
import { appendChatMessage, newChatThread } from './thread.ts';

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
