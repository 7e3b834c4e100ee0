// What a note's new name changes in texts: the links that point to it, and its own title.

import { frontmatterSpan, repairFrontmatter } from './frontmatter.ts';

/** Code first: what looks like a link in it is none. */
const CODE_OR_LINK = /```[\s\S]*?(?:```|$)|`[^`\n]*`|(!?\[\[)([^|#\]]+)([^\]]*\]\])/g;

/** The text with every link to the note at `oldPath` leading to `newTitle`; labels stay. */
export function relinkRenamedNote(text: string, oldPath: string, newTitle: string): string {
  const path = oldPath.replace(/\.md$/i, '');
  const names = [path, `${path}.md`, titleOfPath(oldPath)].map((name) => name.toLowerCase());
  return text.replace(CODE_OR_LINK, (found, open?: string, name?: string, rest?: string) => {
    const isMeant = name !== undefined && names.includes(name.trim().toLowerCase());
    return isMeant ? `${open}${newTitle}${rest}` : found;
  });
}

/** The text with its header's title replaced, if that was the note's old name. */
export function renameFrontmatterTitle(text: string, oldTitle: string, newTitle: string): string {
  const { kind } = frontmatterSpan(text);
  if (kind !== 'ok' && kind !== 'fused') return text;
  const sound = kind === 'fused' ? (repairFrontmatter(text)?.text ?? text) : text;
  const { end } = frontmatterSpan(sound);
  const line = /^(title[ \t]*:[ \t]*)(.*?)([ \t]*\r?)$/im.exec(sound.slice(0, end));
  if (!line) return text;
  const [whole, key = '', value = '', rest = ''] = line;
  const quote = /^(["']).*\1$/.exec(value)?.[1] ?? '';
  const bare = quote ? value.slice(1, -1) : value;
  if (bare !== oldTitle) return text;
  const written = key + quote + newTitle + quote + rest;
  return sound.slice(0, line.index) + written + sound.slice(line.index + whole.length);
}

/** A note's file name without `.md`. */
export function titleOfPath(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1).replace(/\.md$/i, '');
}

/** What a title becomes as a file name; empty when nothing of it can stand there. */
export function sanitizeNoteFileName(title: string): string {
  return title
    .replace(/[\\/:*?"<>|]/g, ' ')
    .replace(/[\x00-\x1F]/g, '')
    .replace(/\s+/g, ' ')
    .replace(/^[\s.]+/, '')
    .slice(0, 120)
    .trim();
}
