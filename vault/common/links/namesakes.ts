// Notes that share a name: which of them a link can mean, and how a link has to name each.

import { baseName, noteBaseName, withoutMd } from '../paths/entries.ts';
import { buildWikilinkIndex, parseWikilinkTarget, wikilinkKey } from './wikilinks.ts';

export interface Namesakes {
  /** The notes that `[[target]]` can mean: where it does not say which, the vault's own choice first. */
  meantBy(target: string): readonly string[];
  /** The shortest link that leads to a note from everywhere. */
  linkTo(path: string): string;
}

export function findNamesakes(paths: Iterable<string>): Namesakes {
  const byName = Map.groupBy(paths, (path) => wikilinkKey(noteBaseName(path)));

  function meantBy(target: string): readonly string[] {
    const wanted = parseWikilinkTarget(target);
    const named = byName.get(wikilinkKey(baseName(wanted))) ?? [];
    if (named.length < 2) return named;
    const index = buildWikilinkIndex(named);
    const clear = index.resolveUnique(wanted);
    if (clear !== null) return [clear];
    const first = index.resolve(wanted)!;
    const end = `/${wikilinkKey(wanted)}`;
    const fitting = named.filter((path) => `/${wikilinkKey(withoutMd(path))}`.endsWith(end));
    return [first, ...(fitting.length > 0 ? fitting : named).filter((path) => path !== first)];
  }

  return {
    meantBy,
    linkTo(path) {
      const name = noteBaseName(path);
      const named = byName.get(wikilinkKey(name)) ?? [];
      const [meant, ...others] = meantBy(name);
      const isClear = named.length === 0 || (meant === path && others.length === 0);
      return isClear ? name : withoutMd(path);
    },
  };
}
