// What was said before, as a prompt has it.

import { cutText } from '#base/common/prose/cuts.ts';
import type { ChatMessage } from '#vault/common/chat-note.ts';

const HISTORY_MAX_TURNS = 10;
const HISTORY_MAX_CHARS = 4_000;
const HISTORY_HEADER = 'Historique de la conversation :';
const ROOM = HISTORY_MAX_CHARS - HISTORY_HEADER.length - 1;

/** The latest messages for a prompt; null when there are none. */
export function historyBlock(history: readonly ChatMessage[]): string | null {
  const lines = saidInPrompt(history).map(lineOf);
  const [first] = lines;
  if (first === undefined) return null;
  if (first.length > ROOM) return blockOf([`${cutText(first, ROOM - 1).trimEnd()}…`]);
  const isWhole = lines.length === Math.min(history.length, HISTORY_MAX_TURNS);
  return blockOf(isWhole || lengthOf(lines) + 2 > ROOM ? lines : ['…', ...lines]);
}

/** The messages that stand there. Of the latest at least the beginning always does. */
export function saidInPrompt(history: readonly ChatMessage[]): readonly ChatMessage[] {
  const turns = history.slice(-HISTORY_MAX_TURNS);
  const lengths = turns.map((message) => lineOf(message).length);
  const lengthFrom = (first: number) =>
    lengths.slice(first).reduce((sum, length) => sum + length + 1, -1);
  const last = turns.length - 1;
  let first = 0;
  while (first < last && lengthFrom(first) + (first > 0 ? 2 : 0) > ROOM) first += 1;
  return turns.slice(first);
}

function lineOf({ role, content }: ChatMessage): string {
  return `**${role === 'user' ? 'Toi' : 'Kivo'}** — ${content.trim()}`;
}

function lengthOf(lines: readonly string[]): number {
  return lines.join('\n').length;
}

function blockOf(lines: readonly string[]): string {
  return [HISTORY_HEADER, ...lines].join('\n');
}
