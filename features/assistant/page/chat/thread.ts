// A conversation as it grows. Each change answers a new thread.

import { cutText } from '#base/common/prose/cuts.ts';
import {
  type AttachmentName,
  type ChatMessage,
  type ChatThread,
  chatIdFor,
  chatTitleFrom,
  isRoleId,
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
