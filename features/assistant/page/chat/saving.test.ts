import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { ChatController } from '../controller/types.ts';
import { type Conversation, createSaving } from './saving.ts';
import { appendChatMessage, newChatThread } from './thread.ts';

const NOON = new Date(2026, 2, 12, 12).getTime();

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** The vault's folder of conversations, which fails when told to. */
function chats(files: Record<string, string> = {}) {
  const folder = new Map(Object.entries(files));
  const state = { fails: false, saves: 0 };
  const controller = {
    list: async () => ({
      ok: true as const,
      chats: [...folder.keys()].map((filename) => ({
        filename,
        title: '',
        createdAt: 0,
        updatedAt: 0,
      })),
    }),
    open: async (filename: string) => {
      const markdown = folder.get(filename);
      if (markdown === undefined) return { ok: false as const, error: 'not_found' };
      return { ok: true as const, markdown };
    },
    save: async ({ filename, markdown, seen }: Parameters<ChatController['save']>[0]) => {
      state.saves += 1;
      await new Promise((resolve) => setTimeout(resolve, 100));
      if (state.fails) return { ok: false as const, error: 'EIO' };
      if (seen !== (folder.get(filename) ?? null)) return { ok: false as const, error: 'changed' };
      folder.set(filename, markdown);
      return { ok: true as const };
    },
  };
  const heard = vi.fn();
  const saving = createSaving({ controller, onChange: (_conversation, now) => heard(now) });
  return { folder, state, saving, heard };
}

function asking(question: string): Conversation {
  return { thread: newChatThread(question, NOON), isNamed: false };
}

function say(conversation: Conversation, content: string): void {
  conversation.thread = appendChatMessage(
    conversation.thread,
    { role: 'assistant', content },
    NOON,
  );
}

test('the same question twice a day makes two conversations', async () => {
  const { folder, saving } = chats({ '2026-03-12-quoi-de-neuf.md': 'the first' });
  const again = [asking('Quoi de neuf ?'), asking('Quoi de neuf ?')];
  for (const conversation of again) void saving.persist(conversation);
  await vi.runAllTimersAsync();
  expect([...folder.keys()]).toEqual([
    '2026-03-12-quoi-de-neuf.md',
    '2026-03-12-quoi-de-neuf-2.md',
    '2026-03-12-quoi-de-neuf-3.md',
  ]);
  expect(folder.get('2026-03-12-quoi-de-neuf.md')).toBe('the first');
  say(again[0]!, 'Rien.');
  void saving.persist(again[0]!);
  await vi.runAllTimersAsync();
  expect(folder.size).toBe(3);
  expect(folder.get('2026-03-12-quoi-de-neuf-2.md')).toContain('Rien.');
});

test('changes during a write cost one more write, of the last state', async () => {
  const { folder, state, saving } = chats();
  const conversation = asking('a');
  void saving.persist(conversation);
  await vi.advanceTimersByTimeAsync(50);
  for (const answer of ['one', 'two', 'three']) {
    say(conversation, answer);
    void saving.persist(conversation);
  }
  await vi.runAllTimersAsync();
  expect(state.saves).toBe(2);
  expect(folder.get('2026-03-12-a.md')).toContain('three');
});

test('a failed save is tried again after 2, 5 and 15 seconds, and its end is told once', async () => {
  const { state, saving, heard } = chats();
  const conversation = asking('a');
  state.fails = true;
  void saving.persist(conversation);
  const counts: number[] = [];
  for (const wait of [200, 2_100, 5_100]) {
    await vi.advanceTimersByTimeAsync(wait);
    counts.push(state.saves);
  }
  expect(counts).toEqual([1, 2, 3]);
  expect(saving.unsaved('2026-03-12-a.md')).toBe(conversation);
  state.fails = false;
  await vi.advanceTimersByTimeAsync(15_100);
  expect(heard.mock.calls.flat()).toEqual(['unsaved', 'unsaved', 'unsaved', 'saved']);
  expect(saving.unsaved('2026-03-12-a.md')).toBeUndefined();
});

test('a deleted conversation is not written again', async () => {
  const { folder, saving } = chats();
  const conversation = asking('a');
  void saving.persist(conversation);
  await vi.advanceTimersByTimeAsync(50);
  say(conversation, 'late');
  void saving.persist(conversation);
  const deleting = saving.deleting('2026-03-12-a.md', async () => folder.delete('2026-03-12-a.md'));
  await vi.runAllTimersAsync();
  expect(await deleting).toBe(true);
  expect(folder.size).toBe(0);
});

test('what others write into the file of a conversation outlasts its next messages', async () => {
  const { folder, saving } = chats();
  const [conversation, file] = [asking('a'), '2026-03-12-a.md'];
  const persist = async () => {
    void saving.persist(conversation);
    await vi.runAllTimersAsync();
  };
  say(conversation, 'one');
  await persist();
  const change = (from: string, to: string) =>
    folder.set(file, folder.get(file)!.replace(from, to));
  change('# a', '# Mine');
  change('one', 'one, as I said');
  change('type: kivo-chat', 'type: kivo-chat\ntags: [x]');
  say(conversation, 'two');
  await persist();
  folder.set(file, `${folder.get(file)}\n**Toi** — 13:00\n\n> Asked elsewhere\n`);
  say(conversation, 'three');
  await persist();
  const { messages } = conversation.thread;
  conversation.thread = { ...conversation.thread, messages: messages.slice(0, -1) };
  say(conversation, 'four');
  await persist();
  expect(folder.get(file)).toMatch(
    /tags: \[x\]\n---\n# Mine\n.*one, as I said\n.*two\n.*Asked elsewhere\n.*four\n$/s,
  );
  expect(folder.get(file)).not.toContain('three');
  expect(conversation.thread.messages).toHaveLength(5);
});

test('a conversation leaves its file to what somebody writes there, during a save or in its place', async () => {
  const { folder, saving } = chats();
  const [conversation, file] = [asking('a'), '2026-03-12-a.md'];
  void saving.persist(conversation);
  await vi.runAllTimersAsync();
  say(conversation, 'one');
  void saving.persist(conversation);
  await vi.advanceTimersByTimeAsync(50);
  folder.set(file, folder.get(file)!.replace('# a', '# Mine'));
  await vi.runAllTimersAsync();
  expect(folder.get(file)).toMatch(/# Mine\n.*one\n$/s);

  folder.set(file, 'A list of my own');
  say(conversation, 'two');
  void saving.persist(conversation);
  await vi.runAllTimersAsync();
  expect(folder.get(file)).toBe('A list of my own');
  expect(folder.get('2026-03-12-a-2.md')).toMatch(/one\n.*two\n$/s);
});
