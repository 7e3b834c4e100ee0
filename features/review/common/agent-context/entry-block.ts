// The few lines in the instruction files of coding agents that belong to Orvane. All else is the user's.

const BEGIN = '<!-- orvane:begin -->';
const END = '<!-- orvane:end -->';

export const ENTRY_BLOCK = `${BEGIN}
<!-- Written by ORVANE (Settings → Privacy). Only the text between these two markers is rewritten; everything outside is yours. Turning the setting off removes this block. -->
## ORVANE context

This folder is a ORVANE universe. Before working here, read \`.orvane/context/README.md\`: it points to a short, generated summary of who the user is, how the notes are organised, recent decisions, open tensions and recent activity.

- Paths in those files are relative to this folder.
- The notes are the source of truth; \`.orvane/context/\` is a derived snapshot that ORVANE regenerates — do not edit it.
- To act inside ORVANE (search, propose a note, open a panel), use its MCP bridge if the user enabled it.
${END}`;

/** Null without a block. */
function findEntryBlock(text: string): { from: number; to: number } | 'malformed' | null {
  const [from, end] = [text.indexOf(BEGIN), text.indexOf(END)];
  if (from === -1 && end === -1) return null;
  const isWhole = from !== -1 && end > from;
  const isDoubled = text.lastIndexOf(BEGIN) !== from || text.lastIndexOf(END) !== end;
  return isWhole && !isDoubled ? { from, to: end + END.length } : 'malformed';
}

/** Null when the markers are broken: nobody can tell what is ours. */
export function upsertEntryBlock(text: string | null): string | null {
  if (!text) return `${ENTRY_BLOCK}\n`;
  const block = findEntryBlock(text);
  if (block === 'malformed') return null;
  if (block) return text.slice(0, block.from) + ENTRY_BLOCK + text.slice(block.to);
  return `${text}${text.endsWith('\n') ? '\n' : '\n\n'}${ENTRY_BLOCK}\n`;
}

/** The text without the block, empty when nothing else was there; null when there is no block. */
export function removeEntryBlock(text: string): string | 'malformed' | null {
  const block = findEntryBlock(text);
  if (block === null || block === 'malformed') return block;
  const before = text.slice(0, block.from);
  const after = text.slice(block.to).replace(/^\r?\n/, '');
  const rest = after === '' ? before.replace(/(\r?\n)(?:\r?\n)+$/, '$1') : before + after;
  return rest.trim() === '' ? '' : rest;
}
