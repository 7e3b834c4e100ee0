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

/** The first of them that nothing tells apart. */
export function sharedNameIn(request: string, titles: TitleMatcher | null): SharedName | undefined {
  return sharedNamesIn(request, titles)[0];
}

/** The request with links to the notes that were chosen, in place of names that they share with others. */
export function withChosenNotes(
  request: string,
  titles: TitleMatcher | null,
  chosen: readonly string[],
): string {
  return sharedNamesIn(request, titles).reduceRight((text, name) => {
    const path = name.notes.find((note) => chosen.includes(note));
    return path === undefined ? text : withNote(text, name, titles!.links().linkTo(path));
  }, request);
}

/** The request with the name of one note in place of the shared one. */
export function withNote(request: string, { start, end }: SharedName, name: string): string {
  const isLink = request.slice(0, start).endsWith('[[');
  return request.slice(0, start) + (isLink ? name : `[[${name}]]`) + request.slice(end);
}

/** In their order. Whoever links to one of the notes as well has said which one is meant. */
function sharedNamesIn(request: string, titles: TitleMatcher | null): SharedName[] {
  if (!titles) return [];
  const text = cutText(request, LONGEST_REQUEST);
  const { meantBy } = titles.links();
  const links = Array.from(text.matchAll(/\[\[([^[\]|#\n]+)/g), ({ 1: name = '', index }) => {
    const start = index + 2;
    return { start, end: start + name.trimEnd().length, notes: meantBy(name) };
  });
  const plain = text.replace(/\[\[[^\]\n]*\]\]/g, (link) => ' '.repeat(link.length));
  const names = asksForNote(request) ? links : [...links, ...namesIn(plain, meantBy)];
  const clear = links.flatMap(({ notes }) => (notes.length === 1 ? notes : []));
  return names
    .filter(({ notes }) => notes.length > 1 && !notes.some((path) => clear.includes(path)))
    .sort((a, b) => a.start - b.start)
    .filter(({ start }, at, all) => start >= (all[at - 1]?.end ?? 0));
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
