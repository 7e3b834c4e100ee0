// A name in a request that several notes have: "ouvre Sommeil", "que dit [[Sommeil]] ?"

import { cutText } from '#base/common/prose/cuts.ts';
import type { TitleMatcher } from './titles.ts';
import { asksForNote } from './wants.ts';

export interface SharedName {
  /** Where it stands in the request. */
  start: number;
  end: number;
  notes: readonly string[];
}

const LONGEST_REQUEST = 2000;
const MOST_WORDS = 10;
/** A shorter name is also an ordinary word, unless the words before it call for a note. */
const SURE_CHARS = 12;
const CALLS_FOR_NOTE =
  /(?:[«“"]|(?<!\p{L})(?:notes?|fiches?|notas?|fichas?|(?:ouvre|montre|affiche)(?:-moi)?|corrige|compl[eè]te|modifie|r[eé]sume|traduis|renomme|d[eé]place|supprime|efface|relie|compare|open|show|fix|correct|edit|summari[sz]e|translate|rename|move|delete|link|abre|muestra|corrige|edita|resume|traduce|renombra|mueve|borra|enlaza))\s*$/iu;

/** The first of them that nothing tells apart. `chosen` are notes that were chosen already. */
export function sharedNameIn(
  request: string,
  titles: TitleMatcher | null,
  chosen: readonly string[],
): SharedName | undefined {
  if (!titles) return undefined;
  const text = cutText(request, LONGEST_REQUEST);
  const { meantBy } = titles.links();
  const links = Array.from(text.matchAll(/\[\[([^[\]|#\n]+)/g), ({ 1: name = '', index }) => {
    const start = index + 2;
    return { start, end: start + name.trimEnd().length, notes: meantBy(name) };
  });
  const clear = links.flatMap(({ notes }) => (notes.length === 1 ? notes : []));
  const isOpen = ({ notes }: SharedName) =>
    notes.length > 1 && !notes.some((path) => chosen.includes(path) || clear.includes(path));
  const shared = links.find(isOpen);
  if (shared || asksForNote(request)) return shared;
  const plain = text.replace(/\[\[[^\]\n]*\]\]/g, (link) => ' '.repeat(link.length));
  return namesIn(plain, meantBy).find(isOpen);
}

/** Each run of words that is a name of notes, the longest from each place. */
function namesIn(text: string, meantBy: (name: string) => readonly string[]): SharedName[] {
  const words = Array.from(
    text.matchAll(/[\p{L}\p{N}](?:\S*[\p{L}\p{N})])?/gu),
    ({ 0: word, index }) => {
      return { start: index, end: index + word.length };
    },
  );
  return words.flatMap(({ start }, first) => {
    const isCalledFor = CALLS_FOR_NOTE.test(text.slice(Math.max(0, start - 30), start));
    for (const { end } of words.slice(first, first + MOST_WORDS).toReversed()) {
      const name = text.slice(start, end);
      if (name.includes('/') || (!isCalledFor && name.length < SURE_CHARS)) continue;
      const notes = meantBy(name);
      if (notes.length > 0) return [{ start, end, notes }];
    }
    return [];
  });
}
