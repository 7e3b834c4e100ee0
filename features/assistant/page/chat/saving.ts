// Keeps every conversation in the vault: each change is written behind the user's back, and tried again
// until it is.

import { notesBehind } from '#features/thinking/page/handed-texts.ts';
import {
  type ChatMessage,
  type ChatThread,
  chatFileName,
  parseChatNote,
  serializeChatNote,
} from '#vault/common/chat-note.ts';
import type { ChatController } from '../controller/types.ts';
import { privateAmong } from '../tools/private-words.ts';
import { isChangedByOthers, withChangesOfOthers } from './thread.ts';

/** A conversation as the window holds it. Its thread is replaced at each change. */
export interface Conversation {
  thread: ChatThread;
  /** Whether its file has a name that is its own. From then on the thread's id never changes. */
  isNamed: boolean;
  /** As its file was when it was last read or written here. */
  known?: ChatThread;
}

export const SAVE_RETRY_DELAYS_MS = [2_000, 5_000, 15_000, 30_000] as const;

interface SaveRecord {
  revision: number;
  writing?: Promise<void> | undefined;
  retry?: ReturnType<typeof setTimeout> | undefined;
  /** In a row. */
  failures: number;
  isBeingDeleted: boolean;
}

export interface SavingOptions {
  controller: Pick<ChatController, 'list' | 'open' | 'save'>;
  /** After a failure, and after the success that ends a row of them. */
  onChange(conversation: Conversation, state: 'unsaved' | 'saved'): void;
}

export function createSaving({ controller, onChange }: SavingOptions) {
  /** Only those with something left to write. */
  const records = new Map<Conversation, SaveRecord>();
  /** Given out here. A deleted conversation may come back, so its name stays taken. */
  const names = new Set<string>();

  function write(conversation: Conversation): Promise<void> {
    const record = records.get(conversation);
    if (!record || record.isBeingDeleted) return Promise.resolve();
    if (record.writing) return record.writing;
    clearTimeout(record.retry);
    record.writing = attempt(conversation, record);
    return record.writing;
  }

  async function attempt(conversation: Conversation, record: SaveRecord): Promise<void> {
    let revision = record.revision;
    let isSaved = false;
    try {
      if (!conversation.isNamed) await giveName(conversation);
      const seen = await takeOver(conversation);
      revision = record.revision;
      const { thread } = conversation;
      const messages = await Promise.all(thread.messages.map(withNotesBehind));
      const markdown = serializeChatNote({ ...thread, messages });
      const note = { filename: chatFileName(thread), markdown, seen };
      isSaved = (await controller.save(note)).ok === true;
      if (isSaved) conversation.known = thread;
    } catch (error) {
      console.warn('[kivo-chat] conversation non enregistrée', error);
    }
    record.writing = undefined;
    if (records.get(conversation) !== record || record.isBeingDeleted) return;
    if (!isSaved) {
      const last = SAVE_RETRY_DELAYS_MS.length - 1;
      const delay = SAVE_RETRY_DELAYS_MS[Math.min(record.failures++, last)];
      record.retry = setTimeout(() => void write(conversation), delay);
      onChange(conversation, 'unsaved');
    } else if (record.revision !== revision) {
      await write(conversation);
    } else {
      records.delete(conversation);
      if (record.failures > 0) onChange(conversation, 'saved');
    }
  }

  /** A day and a question make the name, and both may come twice: a save would replace the first. */
  async function giveName(conversation: Conversation): Promise<void> {
    const list = await controller.list();
    if (!list.ok) throw new Error(list.error);
    const stored = new Set(list.chats.map(({ filename }) => filename));
    const { id } = conversation.thread;
    for (let count = 1; !conversation.isNamed; count += 1) {
      const free = count === 1 ? id : `${id}-${count}`;
      const filename = chatFileName({ id: free });
      if (names.has(filename) || stored.has(filename)) continue;
      names.add(filename);
      if ((await controller.open(filename)).ok) continue;
      conversation.thread = { ...conversation.thread, id: free };
      conversation.isNamed = true;
    }
  }

  /**
   * A conversation is a note like others: what somebody wrote into it meanwhile stays. Answers what its
   * file holds; null when there is none.
   */
  async function takeOver(conversation: Conversation): Promise<string | null> {
    const { known, thread } = conversation;
    const file = await controller.open(chatFileName(thread));
    if (!file.ok || file.markdown.trim() === '') return file.ok ? file.markdown : null;
    const stored = parseChatNote(file.markdown, thread.createdAt);
    if (!stored) {
      conversation.isNamed = false; // somebody made another note of it
      await giveName(conversation);
      return null;
    }
    if (known && isChangedByOthers(stored, known)) {
      conversation.thread = withChangesOfOthers(stored, known, thread);
      conversation.known = stored;
    }
    return file.markdown;
  }

  return {
    /** Writes what the conversation is now, and what it becomes meanwhile. */
    persist(conversation: Conversation): Promise<void> {
      const record = records.get(conversation) ?? {
        revision: 0,
        failures: 0,
        isBeingDeleted: false,
      };
      record.revision += 1;
      records.set(conversation, record);
      return write(conversation);
    },
    async retry(conversation: Conversation): Promise<void> {
      await records.get(conversation)?.writing;
      await write(conversation);
    },
    /** The conversation of this file, if some of it is not written yet. */
    unsaved(filename: string): Conversation | undefined {
      return [...records.keys()].find(({ thread }) => chatFileName(thread) === filename);
    },
    hasFailed: (conversation: Conversation) => (records.get(conversation)?.failures ?? 0) > 0,
    /** Deletes the conversation's file by `remove`, which no save gets ahead of. */
    async deleting(filename: string, remove: () => Promise<boolean>): Promise<boolean> {
      const conversation = this.unsaved(filename);
      const record = conversation && records.get(conversation);
      if (record) {
        record.isBeingDeleted = true;
        clearTimeout(record.retry);
        await record.writing;
      }
      const isRemoved = await remove();
      if (!record) return isRemoved;
      record.isBeingDeleted = false;
      if (isRemoved) records.delete(conversation);
      else void write(conversation);
      return isRemoved;
    },
    destroy(): void {
      for (const { retry } of records.values()) clearTimeout(retry);
      records.clear();
    },
  };
}

/** A passage does not say where it was taken from: after a restart only the file can tell. */
async function withNotesBehind(message: ChatMessage): Promise<ChatMessage> {
  if (message.role !== 'user' || message.madeFrom) return message;
  const madeFrom = await privateAmong(notesBehind(message.content));
  return { ...message, madeFrom };
}
