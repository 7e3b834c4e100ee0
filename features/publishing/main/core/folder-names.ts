// Takes the folders of the vault out of what a note says of itself: a client's name may be one.

import { isFolderLine } from '#features/ingest/common/fixed-sentences.ts';
import { frontmatterSpan, repairFrontmatter } from '#vault/common/header/frontmatter.ts';
import { parseFrontmatter, valueEnd } from '#vault/common/header/properties.ts';
import { ancestorsOf, baseName } from '#vault/common/paths/entries.ts';
import { normalizePath } from './paths.ts';

const KEYS = ['cluster', 'domain'];

/** `paths`: of everything in the vault. */
export function createFolderRemover(paths: readonly string[]): (note: string) => string {
  const folders = new Set(paths.flatMap((path) => ancestorsOf(keyOf(path))));
  const names = new Set(Array.from(folders, baseName));
  const namesFolder = (value: string) => {
    const key = keyOf(value).replace(/\/$/, '');
    return names.has(key) || [key, ...ancestorsOf(key)].some((path) => folders.has(path));
  };
  return (note) => {
    const told = parseFrontmatter(note, Infinity)
      .filter(({ key, values }) => KEYS.includes(key.toLowerCase()) && values.some(namesFolder))
      .map(({ key }) => key);
    return withoutFolderLines(told.length === 0 ? note : withoutKeys(note, told));
  };
}

function withoutKeys(note: string, keys: readonly string[]): string {
  const text = repairFrontmatter(note)?.text ?? note;
  const lines = text.split('\n');
  const { closeLine } = frontmatterSpan(text);
  for (let at = closeLine - 1; at > 0; at--) {
    const isTold = keys.some(
      (key) => /^\s*:/.test(lines[at]!.slice(key.length)) && lines[at]!.startsWith(key),
    );
    if (isTold) lines.splice(at, valueEnd(lines, at, closeLine) - at);
  }
  return lines.join('\n');
}

function withoutFolderLines(note: string): string {
  const lines = note.split('\n');
  return lines.some(isFolderLine) ? lines.filter((line) => !isFolderLine(line)).join('\n') : note;
}

function keyOf(path: string): string {
  return normalizePath(path.trim()).toLowerCase();
}
