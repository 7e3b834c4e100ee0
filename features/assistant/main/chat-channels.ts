// The conversations with the assistant, each a note that any other application can read.

import { readFile } from 'node:fs/promises';
import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { recordOf } from '#base/common/records.ts';
import { answering, refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { ChatSummary } from '#contract/channels/kivo.ts';
import { CHAT_FILE } from '#vault/common/chat-note.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { sha256 } from '#vault/main/registry/index.ts';
import { createShelf, type ShelvedFile } from './shelf.ts';

/** Read at the same time: a process may not open thousands, and those beyond would seem gone. */
const OPEN_FILES = 16;

export function registerKivoChatsHandlers(vaultRoot: string): void {
  const chats = createShelf(vaultRoot, 'Chats', CHAT_FILE);
  const summarize = rememberSummaries();

  handleRegisteredWrite('kivoChats:save', async (_event, payload) => {
    const { filename, markdown, seen } = recordOf(payload);
    if (typeof filename !== 'string' || typeof markdown !== 'string') {
      return refusal('invalid_payload');
    }
    return answering('kivo-chats', async () => {
      const isNew = typeof seen !== 'string';
      await chats.write(
        filename,
        markdown,
        isNew ? { exclusive: true } : { expectedHash: sha256(seen) },
      );
      return { ok: true };
    });
  });
  handleTyped('kivoChats:list', () =>
    answering('kivo-chats', async () => {
      const files = await chats.list((name) => CHAT_FILE.test(name));
      const found = await mapWithConcurrency(files, OPEN_FILES, summarize);
      const summaries = found.flatMap((summary) => summary ?? []);
      return { ok: true, chats: summaries.sort((a, b) => b.updatedAt - a.updatedAt) };
    }),
  );
  handleTyped('kivoChats:open', async (_event, filename) => {
    if (typeof filename !== 'string') return refusal('invalid_filename');
    const markdown = await chats.open(filename);
    return markdown === undefined ? refusal('not_found') : { ok: true, markdown };
  });
  handleRegisteredWrite('kivoChats:delete', async (_event, filename) => {
    if (typeof filename !== 'string') return refusal('invalid_filename');
    try {
      await chats.remove(filename);
      return { ok: true };
    } catch {
      return refusal('not_found');
    }
  });
}

/** The list is asked for at each message: only what changed since is read again. */
function rememberSummaries() {
  const known = new Map<string, ShelvedFile & { summary: ChatSummary }>();
  /** Undefined when the file is gone by now. */
  return async (file: ShelvedFile): Promise<ChatSummary | undefined> => {
    const last = known.get(file.name);
    if (last?.mtime === file.mtime && last.bytes === file.bytes) return last.summary;
    const text = await readFile(file.path, 'utf8').catch(() => undefined);
    if (text === undefined) return undefined;
    const summary = summarizeChat(file.name, text);
    known.set(file.name, { ...file, summary });
    return summary;
  };
}

/** What the text does not say, the name of its file does. */
function summarizeChat(filename: string, text: string): ChatSummary {
  const heading = /^#[^\S\n]+(.*)/m.exec(text)?.[1]?.trim();
  const day = Date.parse(filename.slice(0, 10)) || 0;
  const timeOf = (line: RegExp) => Date.parse(line.exec(text)?.[1]?.trim() ?? '') || day;
  return {
    filename,
    title: heading || filename.slice(11, -'.md'.length).replaceAll('-', ' '),
    createdAt: timeOf(/^created:(.*)/m),
    updatedAt: timeOf(/^updated:(.*)/m),
  };
}
