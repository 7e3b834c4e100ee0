import { isChatPath } from '#vault/common/chat-note.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';

/** The notes in which somebody linked this one; conversations and Orvane's indexes speak of every note. */
export function backlinksOf(node?: { incoming_links?: readonly string[] }): string[] {
  return (node?.incoming_links ?? []).filter((id) => !isChatPath(id) && !isIndexInfra(id));
}
