// How the note of a drawing names the note that it was drawn from.

import {
  type NodeMap,
  parseWikilinkTarget,
  wikilinkIndexFor,
} from '#vault/common/links/wikilinks.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';

/** The shortest link that leads there; undefined for a note whose name no link can hold. */
export function visualSourceLink(path: string, nodes: NodeMap): string | undefined {
  const index = wikilinkIndexFor(nodes);
  const name = noteBaseName(path);
  const isClear = index.resolveUnique(name) === path || index.resolve(name, path) === null;
  const link = isClear ? name : path.replace(/\.md$/i, '');
  // "C# notes" would lead to the part "notes" of a note "C".
  const isNameable = parseWikilinkTarget(link) === link.normalize('NFC') && !/[[\]|]/.test(link);
  return isNameable ? link : undefined;
}
