// Takes out of a note that Orvane wrote what it says of unpublished ones: the parts in which given
// places lie, and what would tell of them all the same.

import type { Language } from '#contract/texts/languages.ts';
import { EVIDENCE_HEADINGS } from '#features/ingest/common/index-note.ts';
import { plainLabel } from '#features/ingest/common/link-label.ts';
import { withoutMapSign } from '#features/ingest/common/map-sign.ts';
import { GENERATED_MOC_MARKER, MOC_TEXTS } from '#features/ingest/common/moc-texts.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { findWikilinks, parseWikilinkTarget, wikilinkKey } from '#vault/common/links/wikilinks.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { splitInner } from '../../common/references.ts';
import {
  headingDepth,
  isConnectionLine,
  type Line,
  type NoteParts,
  type Part,
  partsOf,
} from './note-parts.ts';

export interface SiteNames {
  lang: Language;
  /** Whether a link by this name leads to a published note. */
  isPublished(name: string): boolean;
}

/** `places` are offsets, in order. */
export function withoutPrivateParts(
  text: string,
  places: readonly number[],
  { lang, isPublished }: SiteNames,
): string {
  const isMap = text.includes(GENERATED_MOC_MARKER);
  if (places.length === 0 && !isMap) return text;
  const isIndex = /^type: index\s*$/m.test(text.slice(0, frontmatterEnd(text)));
  const note = partsOf(text);
  if (places.length > 0) markParts(note, withFootnotes(text, places));
  const lines =
    isMap || isIndex ? withoutTellingNames(note.lines, isMap ? 2 : 3, lang) : note.lines;
  if (!areApart(text, places)) markConnections(note);
  const kept = withoutSections(lines, isGoneSection(lines)).filter(({ part }) => !part?.goes);

  // By what the others are called: an unpublished note may have been renamed since.
  const linked = new Set(kept.flatMap(({ text }) => findWikilinks(text)).flatMap(namesOfLink));
  const isKnown = (title: string) => linked.has(nameKey(title)) || isPublished(title);
  const known = (isIndex ? withoutEvidence(kept, isKnown) : kept).map(({ text }) =>
    withoutSteps(text, isKnown),
  );
  const isWhole =
    known.length === lines.length && known.every((text, i) => text === lines[i]!.text);
  // Its hash would prove who guesses what else the map says.
  return withoutMapSign(isWhole ? text : withoutEmptySections(known).join('\n'));
}

function markParts({ lines, parts }: NoteParts, places: readonly number[]): void {
  let next = 0;
  for (const { text, start, part } of lines) {
    for (; places[next]! <= start + text.length; next++) if (part) part.goes = true;
  }
  spreadMarks(parts);
}

/** What is said of all notes of a section needs no link to tell of one. */
function markConnections({ lines, parts }: NoteParts): void {
  for (const { text, part } of lines) if (part && isConnectionLine(text)) part.goes = true;
  spreadMarks(parts);
}

function spreadMarks(parts: readonly Part[]): void {
  for (const part of parts) if (part.parent?.goes) part.goes = true;
  const followed = new Set(parts.map(({ parent }) => parent));
  const needed = new Set<unknown>();
  for (const part of parts.toReversed()) {
    if (part.introduces && followed.has(part) && !needed.has(part)) part.goes = true;
    if (!part.goes) needed.add(part.parent);
  }
}

/** In a map whose private notes stand below all others, a model wrote without knowing of them. */
function areApart(text: string, [first]: readonly number[]): boolean {
  if (first === undefined) return true;
  const headings = Object.values(MOC_TEXTS).map(({ privateNotes }) => `\n${privateNotes}\n`);
  return headings.some((heading) => text.slice(0, first).includes(heading));
}

/** A sentence whose footnote links to a note says what stands there. */
function withFootnotes(text: string, places: readonly number[]): readonly number[] {
  const telling = new Set(
    Array.from(text.matchAll(/^(\[\^[^\]\s]+\]):.*/gm)).flatMap(({ 0: line, 1: mark, index }) =>
      places.some((place) => place > index && place < index + line.length) ? [mark!] : [],
    ),
  );
  if (telling.size === 0) return places;
  const marks = Array.from(text.matchAll(/\[\^[^\]\s]+\]/g)).filter(([mark]) => telling.has(mark));
  return [...places, ...marks.map(({ index }) => index)].sort((a, b) => a - b);
}

/** Headings that Orvane gives to every map. */
const FIXED_HEADINGS: ReadonlySet<string> = new Set(
  Object.values(MOC_TEXTS).flatMap((words) => [
    ...[words.central, words.corpus, words.readingOrder, words.missing, words.vaultConnections],
    words.privateNotes,
  ]),
);

/** A model names the sections of a map, those of this depth and deeper, after all notes in them. */
function withoutTellingNames(lines: readonly Line[], depth: number, lang: Language): Line[] {
  const telling = new Set<Line>();
  let above: Line[] = [];
  for (const line of lines) {
    const own = headingDepth(line);
    if (own > 0) above = [...above.filter((heading) => headingDepth(heading) < own), line];
    else if (line.part?.goes && !line.part.parent)
      for (const heading of above) telling.add(heading);
  }
  const general = MOC_TEXTS[lang].corpus.replace('## II. ', '');
  return lines.map((line) => {
    const isFixed = headingDepth(line) < depth || FIXED_HEADINGS.has(line.text.trim());
    if (isFixed || !telling.has(line)) return line;
    const [, start = '', chapter] = HEADING.exec(line.text) ?? [];
    return { ...line, text: start + (chapter ?? general) };
  });
}

const HEADING = /^(#+\s+(?:(?:[IVXLC]+|\d+)\.\s+)?)((?:Section|Sección) \d+)?/;

/** A heading that links to an unpublished note takes its section with it, unless it is the note's title. */
function isGoneSection(lines: readonly Line[]): (heading: Line) => boolean {
  const titles = lines.filter((line) => headingDepth(line) === 1);
  return (heading) => heading.part?.goes === true && (titles.length > 1 || heading !== titles[0]);
}

function withoutSections(lines: readonly Line[], isGone: (heading: Line) => boolean): Line[] {
  /** Of the heading whose section goes. */
  let depth = 0;
  return lines.filter((line) => {
    const own = headingDepth(line);
    if (own > 0 && (depth === 0 || own <= depth)) depth = isGone(line) ? own : 0;
    return depth === 0;
  });
}

/** The index of a source has a section for each of its notes, with what that was made of. */
function withoutEvidence(lines: readonly Line[], isKnown: (title: string) => boolean): Line[] {
  let isEvidence = false;
  return withoutSections(lines, ({ text }) => {
    const [, marks = '', title = ''] = /^(#+)\s+(.*)/.exec(text.trim()) ?? [];
    if (marks.length < 3) isEvidence = EVIDENCE_HEADINGS.includes(text.trim());
    return isEvidence && marks.length === 3 && !isKnown(title);
  });
}

/** The reading order of a map stands in a block of code. */
function withoutSteps(code: string, isKnown: (title: string) => boolean): string {
  const lines = code.split('\n');
  if (!lines[0]!.startsWith('```') || !LEVELS.includes(lines[1]?.trim() ?? '')) return code;
  const kept = lines.filter((line) => {
    const [, title] = /^ {2}→ (.*?)(?: {2}\(.*)?\r?$/.exec(line) ?? [];
    return title === undefined || isKnown(title);
  });
  const hasSteps = kept.some((line) => line.startsWith('  → '));
  return hasSteps || kept.length === lines.length ? kept.join('\n') : '';
}

const LEVELS = Object.values(MOC_TEXTS).map(({ levelZero }) => levelZero);

function namesOfLink(inner: string): string[] {
  const { target, alias = '' } = splitInner(inner);
  return [baseName(parseWikilinkTarget(target)), alias].map(nameKey);
}

function nameKey(title: string): string {
  return wikilinkKey(plainLabel(title));
}

/** Headings below which nothing is left go, with the rules that follow them. */
function withoutEmptySections(lines: readonly string[]): string[] {
  const kept: string[] = [];
  /** From the end: how deep the heading is that comes next, and how many lines stood there before it. */
  let next = { depth: 1, length: 0 };
  for (const line of lines.toReversed()) {
    const depth = /^#+(?=\s)/.exec(line)?.[0].length;
    if (depth === undefined) {
      kept.push(line);
      if (!/^(?:-{3,})?\s*$/.test(line)) next = { depth: Infinity, length: kept.length };
    } else if (depth > 1 && next.depth <= depth) kept.length = next.length;
    else next = { depth, length: kept.push(line) };
  }
  return kept.toReversed();
}
