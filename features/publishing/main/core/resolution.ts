// Which note of the vault a link of a note means, when the answer decides what becomes public.
//
// Where people would be led to the nearest of several notes, publishing is led to none.

import type { HeaderMap } from '#vault/common/header/provenance.ts';
import { decodedSource } from '#vault/common/links/media-paths.ts';
import { aliasesOfNode, wikilinkKey } from '#vault/common/links/wikilinks.ts';
import { baseName, parentPath, withoutMd } from '#vault/common/paths/entries.ts';
import { normalizePath } from './paths.ts';

export function createNoteResolver<Note extends { path: string; header?: HeaderMap }>(
  notes: readonly Note[],
) {
  const byPath = new Map(notes.map((note) => [keyOf(note.path), note]));
  const byName = Map.groupBy(notes, ({ path }) => baseName(keyOf(path)));
  const byPlainName = Map.groupBy(notes, ({ path }) => wikilinkKey(baseName(keyOf(path))));
  const aliases = notes.flatMap((note) =>
    aliasesOfNode({ frontmatter: note.header }).map((alias) => ({ note, key: wikilinkKey(alias) })),
  );
  const byAlias = Map.groupBy(aliases, ({ key }) => key);
  return (target: string, fromPath: string): Note | undefined => {
    const key = keyOf(decodedSource(target));
    if (key === '') return undefined;
    const beside = keyOf(`${parentPath(fromPath)}/${key}`);
    // A link may leave out accents, or have some that the file has not.
    const named = byName.get(baseName(key)) ?? byPlainName.get(wikilinkKey(baseName(key))) ?? [];
    const exact = byPath.get(key) ?? byPath.get(beside);
    if (exact || named.length > 0) return exact ?? (named.length === 1 ? named[0] : undefined);
    const aliased = byAlias.get(wikilinkKey(key)) ?? [];
    return aliased.length === 1 ? aliased[0]!.note : undefined;
  };
}

function keyOf(path: string): string {
  return normalizePath(withoutMd(path)).toLowerCase();
}
