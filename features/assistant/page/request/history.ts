// What was said before, as a prompt has it.

import { cutText } from '#base/common/prose/cuts.ts';
import type { ChatMessage } from '#vault/common/chat-note.ts';

const HISTORY_MAX_TURNS = 10;
const HISTORY_MAX_CHARS = 4_000;
const HISTORY_HEADER = 'Historique de la conversation :';

/** The latest messages for a prompt; null when there are none. */
export function historyBlock(
  history: readonly ChatMessage[],
  mostTurns = HISTORY_MAX_TURNS,
  mostChars = HISTORY_MAX_CHARS,
): string | null {
  const turns = history.slice(-mostTurns);
  if (turns.length === 0) return null;
  const room = Math.max(0, mostChars - HISTORY_HEADER.length - 1);
  const lines: string[] = [];
  let used = 0;
  for (const { role, content } of turns.toReversed()) {
    const line = `**${role === 'user' ? 'Toi' : 'Kivo'}** — ${content.trim()}`;
    const cost = line.length + (lines.length > 0 ? 1 : 0);
    if (used + cost > room) {
      if (lines.length === 0) return blockOf([`${cutText(line, room - 1).trimEnd()}…`]);
      break;
    }
    lines.unshift(line);
    used += cost;
  }
  if (lines.length === turns.length) return blockOf(lines);
  while (lines.length > 1 && used + 2 > room) used -= lines.shift()!.length + 1;
  return blockOf(used + 2 <= room ? ['…', ...lines] : lines);
}

function blockOf(lines: readonly string[]): string {
  return [HISTORY_HEADER, ...lines].join('\n');
}
