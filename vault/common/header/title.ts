// The title under which a note is shown everywhere: its header's, else its file name.

import { type FrontmatterEntry, parseFrontmatter } from './properties.ts';

/** The text of a note never names it: to change a title, rename the file or set `title`. */
export function deriveNoteTitle(path: string, text: string): string {
  return titleFromHeader(path, parseFrontmatter(text));
}

/** For those who have read the header already. */
export function titleFromHeader(path: string, header: readonly FrontmatterEntry[]): string {
  const title = header.find(({ key }) => key.toLowerCase() === 'title');
  return title?.values[0] || basenameTitle(path);
}

/** The file name without its extension; for a note that could not be read. */
export function basenameTitle(path: string): string {
  const name = path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1);
  return name.replace(/\.(?:md|markdown)$/i, '') || name;
}
