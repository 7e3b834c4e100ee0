// Which note of the vault a published note refers to: the one that Orvane would open.

import type { HeaderMap } from '#vault/common/header/provenance.ts';
import { decodedSource, joinVaultPath } from '#vault/common/links/media-paths.ts';
import { aliasesOfNode, buildWikilinkIndex } from '#vault/common/links/wikilinks.ts';
import { parentPath, withoutMd } from '#vault/common/paths/entries.ts';
import { normalizePath } from './paths.ts';

export interface NoteResolver<Note> {
  /** The note of a `[[link]]` that stands in the note `fromPath`. */
  byName(target: string, fromPath: string): Note | undefined;
  /** The note that lies where an address or a path leads, with or without its `.md`. */
  byPath(address: string, fromPath: string): Note | undefined;
}

/** `isListed` is false for notes that Orvane does not show: no name leads to them. */
export function createNoteResolver<Note extends { path: string; header?: HeaderMap }>(
  notes: readonly Note[],
  isListed: (note: Note) => boolean = () => true,
): NoteResolver<Note> {
  const known = new Map(notes.map((note) => [note.path, note]));
  const places = new Map(notes.map((note) => [keyOf(note.path), note]));
  const index = buildWikilinkIndex(
    notes.filter(isListed).map(({ path }) => path),
    (path) => aliasesOfNode({ frontmatter: known.get(path)?.header }),
  );
  return {
    byName(target, fromPath) {
      const found =
        index.resolve(target, fromPath) ?? index.resolve(decodedSource(target), fromPath);
      return known.get(found ?? '');
    },
    byPath(address, fromPath) {
      const written = decodedSource(address).replaceAll('\\', '/');
      const folders = written.startsWith('/') ? [''] : [parentPath(fromPath), ''];
      return folders
        .map((folder) => joinVaultPath(folder, written))
        .map((path) => known.get(path) ?? known.get(`${path}.md`) ?? places.get(keyOf(path)))
        .find((note) => note !== undefined);
    },
  };
}

function keyOf(path: string): string {
  return normalizePath(withoutMd(path)).toLowerCase();
}
