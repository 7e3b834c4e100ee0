// The notes that a question names, with their text.

import {
  buildTitleLookup,
  findIndexEntry,
  type NoteIndexManifest,
} from '#vault/common/note-index/model.ts';
import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import type { Mention } from '../loop/types.ts';

const MOST_MENTIONS = 3;

/** Those of its [[links]], in their order. */
export function linkedNotes(question: string, index: NoteIndexManifest | null): string[] {
  const links = Array.from(question.matchAll(/\[\[([^[\]\n|#]+)/g), ([, name = '']) => name.trim());
  if (!index || links.length === 0) return [];
  const lookup = buildTitleLookup(index);
  const paths = links.flatMap((name) => findIndexEntry(index, name, lookup)?.path ?? []);
  return [...new Set(paths)];
}

/** The first of them that can be read. */
export async function readMentions(
  paths: readonly string[],
  readNote: (path: string) => Promise<string | null>,
): Promise<Mention[]> {
  const wanted = [...new Set(paths)]
    .filter((path) => !isKivoBlindPath(path) && !isIndexInfra(path))
    .slice(0, MOST_MENTIONS);
  const mentions = await Promise.all(
    wanted.map(async (path) => ({ path, excerpt: (await readNote(path).catch(() => null)) ?? '' })),
  );
  return mentions.filter(({ excerpt }) => excerpt.trim());
}
