// Whether a note still says what it said.

import { frontmatterSpan, frontmatterYaml } from '#vault/common/header/frontmatter.ts';
import { isNoteOrigin, isNoteRole } from '#vault/common/header/provenance.ts';
import { contentHash } from '#vault/common/note-index/entry.ts';

/** Changes with the text and the user's own properties, not with the stamp that each save adds. */
export function noteHash(text: string): string {
  const { kind, end } = frontmatterSpan(text);
  if (kind !== 'ok') return contentHash(text);
  const lines = (frontmatterYaml(text) ?? '').split(/\r?\n/);
  const own = lines.filter((line) => line.trim() !== '' && !isStamp(line));
  return contentHash([...own, text.slice(end)].join('\n'));
}

function isStamp(line: string): boolean {
  const [, key, value] = /^(origin|origin_tool|role): (.*)$/.exec(line) ?? [];
  if (key === 'origin') return isNoteOrigin(value);
  return key === 'role' ? isNoteRole(value) : key === 'origin_tool';
}
