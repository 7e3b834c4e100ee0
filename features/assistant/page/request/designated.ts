// The notes that a request points to, by whatever means, and those that it compares.

import { contentWords } from '#base/common/prose/fold.ts';
import { MASK_SIGN } from './lexicon.ts';
import { quotedPhrases } from './masking.ts';
import { resolveDescribedNote } from './note-words.ts';
import { anywhere, phrases } from './phrases.ts';
import { type TitleMatcher, wikilinkedNotes } from './titles.ts';

export interface DesignatedNote {
  text: string;
  /** Null when no one note can be told. */
  path: string | null;
  /** `described`: "ma note sur le café"; `source`: one of those of a book or an author that is asked. */
  kind: 'mention' | 'source' | 'link' | 'quoted' | 'title' | 'described';
}

export interface Comparison {
  /** `relation`: what links or opposes things. */
  kind: 'explicit' | 'relation' | null;
  operands: readonly Pick<DesignatedNote, 'text' | 'path'>[];
}

const DETERMINERS = phrases('ma, la, cette, une, mon, cet, my, the, this, mi, esta, el');
const NOTE_WORDS = phrases('note, fiche, article, texte, nota, ficha, articulo');
const ABOUT = phrases(`
  sur, a propos de, au sujet de, concernant, on, about, sobre, acerca de`);
const SUBJECT_END = phrases('et, and, y, ou, or, avec, with, con, vs, versus');
const NOTE_DESCRIPTION = new RegExp(
  [
    `\\b(?:(?:(?:${DETERMINERS}) |l')(?:${NOTE_WORDS})|celle|celui|the one)`,
    ` (?:(?:${ABOUT}) |(?:a propos|au sujet) d')`,
    `([^,;:.!?§]{1,160}?)(?= (?:${SUBJECT_END}) |[,;:.!?§]|$)`,
  ].join(''),
  'g',
);

const COMPARE_WORDS = `compare, comparer, compares, comparez, comparons, comparaison, comparison,
  comparing, comparar, compara, comparacion`;
const DIFFERENCE = 'differences? (?:entre|between), diferencias? entre';
const COMPARES = anywhere(`${COMPARE_WORDS}, versus, vs, ${DIFFERENCE}`);
const COMPARED = new RegExp(
  `\\b(?:(?:${phrases(COMPARE_WORDS)})(?: (?:de|entre|between|of))?|${phrases(DIFFERENCE)})\\b(.*)`,
);
const RELATES = new RegExp(
  `\\b(?:${phrases(
    'liens?, rapports?, relations?, tensions?, links?, connections?, relacion, relaciones',
  )})\\b[^.?!]{0,40}\\b(?:entre|between)\\b|\\b(?:${phrases(`
    qu'est-ce qui (?:relie|rapproche|oppose), what (?:connects|links), que relaciona, que une`)})\\b`,
);

/** What was picked when Kivo asked which note was meant stands at the end of the request. */
const PICKED = / — « [^»\n]+ »\s*$/;

/** The subjects of "ma note sur…", "the one about…". */
export function describedNotes(masked: string): string[] {
  const subjects = Array.from(masked.matchAll(NOTE_DESCRIPTION), ([, subject = '']) =>
    subject.trim(),
  );
  return [...new Set(subjects)].filter((subject) => contentWords(subject).length > 0);
}

export function collectDesignatedNotes(
  question: string,
  masked: string,
  {
    mentions,
    sources = [],
    titles,
  }: {
    mentions: readonly string[];
    sources?: readonly string[] | undefined;
    titles: TitleMatcher | null;
  },
): DesignatedNote[] {
  const byPath = (kind: DesignatedNote['kind']) => (path: string) => ({ text: path, path, kind });
  const quoted = quotedPhrases(question).flatMap((text) => {
    const path = titles?.pathOf(text);
    return path === undefined ? [] : [{ text, path, kind: 'quoted' as const }];
  });
  const described = describedNotes(masked).map((text) => ({
    text,
    path: resolveDescribedNote(text, titles),
    kind: 'described' as const,
  }));
  const all: DesignatedNote[] = [
    ...mentions.map((path) => byPath(sources.includes(path) ? 'source' : 'mention')(path)),
    ...(titles ? wikilinkedNotes(question, titles).map(byPath('link')) : []),
    ...quoted,
    ...(titles?.mentionedIn(question).map(byPath('title')) ?? []),
    ...described.filter(({ path }) => path !== null || !PICKED.test(question)),
  ];
  const isSame = (a: DesignatedNote, b: DesignatedNote) =>
    a.path === b.path && (a.path !== null || a.text === b.text);
  return all.filter((note, index) => all.findIndex((other) => isSame(note, other)) === index);
}

export function detectComparison(
  masked: string,
  designated: readonly DesignatedNote[],
  titles: TitleMatcher | null,
): Comparison {
  if (!COMPARES.test(masked)) {
    return RELATES.test(masked)
      ? { kind: 'relation', operands: designated }
      : { kind: null, operands: [] };
  }
  if (designated.length >= 2) return { kind: 'explicit', operands: designated };
  const compared = COMPARED.exec(masked)?.[1] ?? masked;
  const listed = partsOf(compared, / (?:et|and|y|vs\.?|versus|\/) |,/);
  const parts = listed.length >= 2 ? listed : partsOf(compared, / (?:avec|with|con) /);
  if (parts.length < 2) return { kind: 'explicit', operands: designated };
  const operands = parts.map((part) => {
    const text = describedNotes(part)[0] ?? part;
    return { text, path: resolveDescribedNote(text, titles) };
  });
  return { kind: 'explicit', operands };
}

function partsOf(text: string, separator: RegExp): string[] {
  return text
    .split(separator)
    .map((part) => part.replace(/[.?!;:\s]+$/, '').trim())
    .filter(
      (part) => part !== MASK_SIGN && (part.includes(MASK_SIGN) || contentWords(part).length > 0),
    );
}
