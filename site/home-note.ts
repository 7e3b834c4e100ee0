// Which note a visitor sees first.

import type { Language } from '#contract/texts/languages.ts';
import { baseName, folderNames, noteBaseName } from '#vault/common/paths/entries.ts';

/** The earlier name wins. */
const HOME_NOTE_NAMES = ['readme', 'index', 'home', 'accueil', 'inicio'];
const NUMBER_PREFIX = /^\d+[\s._-]+/;
const MAP_OF_CONTENT = /^MOC(?:[\s\-—]+.+)?\.md$/i;

export function chooseHomeNote(ids: readonly string[], language: Language = 'en'): string | null {
  const ordered = orderNoteIdsAsTree(ids, language);
  const folder = commonFolder(ordered);
  const candidates = ordered.filter((id) => folderNames(id).length === folder.length);
  for (const name of HOME_NOTE_NAMES) {
    const named = candidates.find((id) => nameKey(id) === name);
    if (named !== undefined) return named;
  }
  const maps = ordered.filter((id) => MAP_OF_CONTENT.test(baseName(id).replace(NUMBER_PREFIX, '')));
  const depth = Math.min(...maps.map((id) => folderNames(id).length));
  return maps.find((id) => folderNames(id).length === depth) ?? ordered[0] ?? null;
}

/** As the list of notes shows them: folders first, names as people sort them. */
export function orderNoteIdsAsTree(ids: readonly string[], language: Language = 'en'): string[] {
  const { compare } = new Intl.Collator(language, { numeric: true, sensitivity: 'base' });
  return walk(ids, 0);

  function walk(inside: readonly string[], depth: number): string[] {
    const folders = Map.groupBy(inside, (id) => folderNames(id)[depth]);
    const files = folders.get(undefined) ?? [];
    folders.delete(undefined);
    const names = [...folders.keys()].map(String).sort(compare);
    return [
      ...names.flatMap((name) => walk(folders.get(name)!, depth + 1)),
      ...files.toSorted((a, b) => compare(baseName(a), baseName(b))),
    ];
  }
}

/** The folders that lead to every note. */
function commonFolder(ids: readonly string[]): string[] {
  const [first = [], ...others] = ids.map(folderNames);
  const end = first.findIndex((name, at) => others.some((folder) => folder[at] !== name));
  return end === -1 ? first : first.slice(0, end);
}

function nameKey(id: string): string {
  return noteBaseName(id).replace(NUMBER_PREFIX, '').trim().toLowerCase();
}
