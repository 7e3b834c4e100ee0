// The notes of a vault as the graph needs them: path, time, title, header, links.

import type { Dirent } from 'node:fs';
import { readdir, readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { parseFrontmatter } from '../../../common/notes/properties.ts';
import { basenameTitle, deriveNoteTitle } from '../../../common/notes/title.ts';
import { relJoin } from '../../../common/paths/vault-path.ts';

export interface NoteFacts {
  title: string;
  tags: string[];
  /** The first value of each key, without a prototype: any key may occur. */
  frontmatter: Record<string, string>;
  /** What stands between the brackets of each link, embeds left out. */
  links: string[];
}

/** A larger vault is shown in part. */
export const MOST_NOTES = 50_000;

/** Every note's path, folder by folder. Throws when the vault itself cannot be listed. */
export async function listNotes(root: string): Promise<string[]> {
  const paths: string[] = [];
  async function walk(folder: string, entries: readonly Dirent[]): Promise<void> {
    for (const entry of entries) {
      if (paths.length >= MOST_NOTES) return;
      if (isIgnored(entry.name)) continue;
      const path = relJoin(folder, entry.name);
      if (entry.isDirectory()) {
        const inside = await readdir(join(root, path), { withFileTypes: true }).catch(() => []);
        await walk(path, inside);
      } else if (/\.md$/i.test(path) && (entry.isFile() || entry.isSymbolicLink())) {
        paths.push(path);
      }
    }
  }
  await walk('', await readdir(root, { withFileTypes: true }));
  return paths;
}

/** The text is null when the note cannot be read, the time 0 when it is gone. */
export async function readNote(
  root: string,
  path: string,
): Promise<{ text: string | null; mtime: number }> {
  const file = join(root, path);
  const stats = await stat(file).catch(() => null);
  const text = stats?.isFile() ? await readFile(file, 'utf8').catch(() => null) : null;
  return { text, mtime: (stats?.mtimeMs ?? 0) / 1000 };
}

export function factsOf(path: string, text: string | null): NoteFacts {
  const frontmatter: Record<string, string> = Object.create(null);
  if (text === null) return { title: basenameTitle(path), tags: [], frontmatter, links: [] };
  const tags = new Set<string>();
  for (const { key, values } of parseFrontmatter(text, Number.POSITIVE_INFINITY)) {
    frontmatter[key] ??= values.join(', ');
    if (key.toLowerCase() === 'tags') for (const tag of values) tags.add(tag);
  }
  const links = [...text.matchAll(/(?<!!)\[\[([^\]\r\n]+)\]\]/g)].map((match) => match[1]!);
  return { title: deriveNoteTitle(path, text), tags: [...tags], frontmatter, links };
}

function isIgnored(name: string): boolean {
  return name.startsWith('.') || name === 'node_modules' || name === 'dist';
}
