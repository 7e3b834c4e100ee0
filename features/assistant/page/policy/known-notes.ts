// Whether a name that an answer gives is that of a note.

import { foldForMatch } from '#base/common/prose/fold.ts';
import {
  buildTitleLookup,
  findIndexEntry,
  type NoteIndexManifest,
} from '#vault/common/note-index/model.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';

/** Conversations and system notes are no notes here, whoever names them. */
export function noteExistsChecker(
  paths: readonly string[],
  manifest?: NoteIndexManifest | null,
): (name: string) => boolean {
  const known = new Set(
    paths
      .filter((path) => path !== '' && !isKivoBlindPath(path))
      .flatMap((path) => [nameKey(path), nameKey(baseName(path))]),
  );
  const lookup = manifest && buildTitleLookup(manifest);
  return (name) => {
    const wanted = name.trim();
    if (wanted === '') return false;
    if (known.has(nameKey(wanted)) || known.has(nameKey(baseName(wanted)))) return true;
    const entry = manifest && lookup && findIndexEntry(manifest, wanted, lookup);
    return !!entry && !isKivoBlindPath(entry.path);
  };
}

function nameKey(name: string): string {
  return foldForMatch(name).replace(/\.md$/, '').replace(/\s+/g, ' ').trim();
}
