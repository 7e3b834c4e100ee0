import { isChatPath } from '#vault/common/chat-note.ts';

/** The notes in which somebody linked this one; conversations speak of every note. */
export function backlinksOf(node?: { incoming_links?: readonly string[] }): string[] {
  return (node?.incoming_links ?? []).filter((id) => !isChatPath(id));
}
