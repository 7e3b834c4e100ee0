// A conversation as it grows. Each change answers a new thread.

import { cutText } from '#base/common/prose/cuts.ts';
import {
  type AttachmentName,
  type ChatMessage,
  type ChatThread,
  chatIdFor,
  chatTitleFrom,
  isRoleId,
  parseChatNote,
  serializeChatNote,
} from '#vault/common/chat-note.ts';

const CHAT_MESSAGE_MAX_CHARS = 50_000;
const MOST_MESSAGES = 400;

export function newChatThread(
  question: string,
  ts = Date.now(),
  roleId?: string | null,
  attachments: readonly AttachmentName[] = [],
): ChatThread {
  const title = chatTitleFrom(question);
  const thread = {
    id: chatIdFor(title, ts),
    title,
    createdAt: ts,
    updatedAt: ts,
    messages: [],
    ...(isRoleId(roleId) && { roleId }),
  };
  return appendChatMessage(thread, { role: 'user', content: question.trim(), attachments }, ts);
}

export function appendChatMessage(
  thread: ChatThread,
  { attachments = [], ...message }: Omit<ChatMessage, 'ts'> & { ts?: number },
  now = Date.now(),
): ChatThread {
  const added: ChatMessage = {
    ...message,
    content: cutText(message.content, CHAT_MESSAGE_MAX_CHARS),
    ts: message.ts ?? now,
    ...(attachments.length > 0 && { attachments }),
  };
  return {
    ...thread,
    messages: [...thread.messages, added].slice(-MOST_MESSAGES),
    updatedAt: now,
  };
}

/** Whether somebody changed the file of a conversation since it was `known`. */
export function isChangedByOthers(stored: ChatThread, known: ChatThread): boolean {
  const before = parseChatNote(serializeChatNote(known), known.createdAt);
  return before !== null && wordsOf(before) !== wordsOf(stored);
}

/**
 * The thread with what others wrote into its file since it was `known`: a title, a remark, questions
 * that were asked on another computer.
 */
export function withChangesOfOthers(
  stored: ChatThread,
  known: ChatThread,
  { own: _before, ...thread }: ChatThread,
): ChatThread {
  const added = thread.messages.filter((message) => !known.messages.includes(message));
  const last = known.messages.findLastIndex((message) => thread.messages.includes(message));
  // An answer that is given anew goes; what others added stays.
  const isAsLong = stored.messages.length === known.messages.length;
  const kept = isAsLong ? stored.messages.slice(0, last + 1) : stored.messages;
  return {
    ...thread,
    title: stored.title,
    messages: [...kept, ...added].slice(-MOST_MESSAGES),
    ...(stored.own && { own: stored.own }),
  };
}

function wordsOf({ title, own, messages }: ChatThread): string {
  return JSON.stringify([title, own, messages.map(({ role, content }) => [role, content])]);
}
