// A controller for tests: conversations in memory, and answers as a test writes them.

import type { ChatController, ChatTurnHandlers, ChatTurnRequest } from '../controller/types.ts';

type Run = ChatController['run'];

export function createFakeController(
  answer: (request: ChatTurnRequest, handlers: ChatTurnHandlers) => ReturnType<Run>,
  more: Partial<ChatController> = {},
) {
  const chats = new Map<string, string>();
  const requests: ChatTurnRequest[] = [];
  const refused = { ok: false as const, error: 'not_found' };
  const controller: ChatController = {
    list: async () => ({
      ok: true,
      chats: [...chats].map(([filename, markdown]) => ({
        filename,
        createdAt: 1,
        updatedAt: 1,
        title: /^# (.*)$/m.exec(markdown)?.[1] ?? '',
      })),
    }),
    open: async (filename) => {
      const markdown = chats.get(filename);
      return markdown === undefined ? refused : { ok: true, markdown };
    },
    save: async ({ filename, markdown }) => {
      chats.set(filename, markdown);
      return { ok: true };
    },
    remove: async (filename) => (chats.delete(filename) ? { ok: true } : refused),
    webAllowed: () => false,
    vaultId: () => '/vault',
    setWebAllowed: async (enabled) => ({ ok: true, enabled }),
    openSettings: () => {},
    currentNote: async () => null,
    suggestions: async () => ({ recent: [], tensions: [] }),
    model: {
      current: async () => null,
      providers: async () => [],
      choose: async () => true,
      openSettings: () => {},
    },
    attachFiles: async () => ({ attachments: [], failures: [] }),
    savePdf: async () => ({ path: '' }),
    openNote: async () => {},
    searchNotes: async () => [],
    approve: async () => refused,
    undoWrite: async () => ({ ok: true }),
    reject: async () => ({ ok: true }),
    onThreadClosed: () => {},
    run(request, handlers) {
      requests.push(request);
      return answer(request, handlers);
    },
    ...more,
  };
  return { controller, chats, requests };
}

export function spoken(answer: string, sources: readonly string[] = []) {
  return { kind: 'question' as const, answer, sources, stopped: false };
}
