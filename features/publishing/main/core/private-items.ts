// Takes out of a map the list items and table rows in which given places lie: beside each link it tells
// what that note says.

import { MOC_TEXTS } from '#features/ingest/common/moc-texts.ts';
import { fencedStretches } from '#features/rendering/common/fences.ts';
import { readItem } from '#features/rendering/common/lists.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';

/** An item with what belongs to it, or a table or one of its rows. */
interface Part {
  /** In which it lies. */
  parent: Part | undefined;
  /** Of its first line. */
  indent: number;
  goes: boolean;
}

interface Line {
  text: string;
  start: number;
  part: Part | undefined;
}

/** `places` are offsets, in order. */
export function withoutItemsAt(text: string, places: readonly number[]): string {
  if (places.length === 0) return text;
  const lines = partsOf(text);
  let next = 0;
  for (const { text, start, part } of lines) {
    for (; places[next]! <= start + text.length; next++) if (part) part.goes = true;
  }
  // A part begins before those in it.
  const isKept = ({ part }: Line) => {
    if (part?.parent?.goes) part.goes = true;
    return !part?.goes;
  };
  const names = new Set(
    places.flatMap((at) => LINKED_NAMES.exec(text.slice(at, at + 1000))?.slice(1) ?? []),
  );
  const kept = lines
    .filter(isKept)
    .map(({ text }) => text)
    .filter((text) => !CONNECTIONS.some((label) => text.startsWith(label)));
  const isIndex = /^type: index\s*$/m.test(text.slice(0, frontmatterEnd(text)));
  return withoutEmptySections(isIndex ? withoutSectionsOn(names, kept) : kept)
    .join('\n')
    .replace(READING_STEP, (step, title: string) =>
      names.has(title.replace(/ {2}\(.*/, '').trim()) ? '' : step,
    );
}

/** In the reading order of a map, which stands in a block of code. */
const READING_STEP = /^ {2}→ (.*)\r?\n/gm;
/** The name of the note, and what the link calls it. */
const LINKED_NAMES = /^!?\[\[(?:[^\]|#]*\/)?([^\]|#\\]+)[^\]|]*(?:\|([^\]]+))?/;

/** Lines on how the notes of a list hang together, which need not link to them. */
const CONNECTIONS = Object.values(MOC_TEXTS).map(({ structuring }) => structuring);

/** The index of a source has a section for each of its notes, with what that was made of. */
function withoutSectionsOn(names: ReadonlySet<string>, lines: readonly string[]): string[] {
  /** Of the heading whose section goes. */
  let depth = 0;
  return lines.filter((line) => {
    const [, marks, title = ''] = /^(#{2,})\s+(.*)/.exec(line) ?? [];
    if (marks && (depth === 0 || marks.length <= depth)) {
      depth = names.has(title.trim()) ? marks.length : 0;
    }
    return depth === 0;
  });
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

/** The lines with the innermost part to which each belongs. A block of code is part of one line. */
function partsOf(text: string): Line[] {
  const headerEnd = frontmatterEnd(text);
  let start = 0;
  /** The innermost part that the next line may belong to. */
  let open: Part | undefined;
  let table: Part | undefined;
  let quotes = '';
  let isLoose = false;
  return linesOf(text).map((line, at, lines) => {
    const own = { text: line, start };
    start += line.length + 1;
    const [marks] = /^(?:> ?)*/.exec(line)!;
    const plain = line.slice(marks.length).replace(/\t/g, '    ');
    const indent = plain.search(/\S/);
    if (marks.trim() !== quotes) open = table = undefined;
    quotes = marks.trim();
    if (indent === -1) {
      isLoose = true;
      table = undefined;
      return { ...own, part: open };
    }
    // A line at the margin goes on with an item only when it follows at once, and never in a header.
    const isItem = readItem(plain) !== undefined;
    const endsItems = isItem || isLoose || start <= headerEnd || STARTS_BLOCK.test(plain);
    while (open && endsItems && indent <= open.indent) open = open.parent;
    isLoose = false;
    if (plain[indent] === '|') {
      const row: Part = { parent: table ?? open, indent, goes: false };
      if (!table && SEPARATOR.test(lines[at + 1] ?? '')) table = row; // without its head, it is none
      return { ...own, part: row };
    }
    table = undefined;
    if (isItem) open = { parent: open, indent, goes: false };
    return { ...own, part: open };
  });
}

const STARTS_BLOCK = /^(?:#{1,6}\s|-{3,}\s*$|\|)/;
const SEPARATOR = /^[\s>]*\|[\s:|-]+$/;

function linesOf(text: string): string[] {
  const lines: string[] = [];
  const fences = fencedStretches(text);
  let start = 0;
  let fence = 0;
  for (let at = text.indexOf('\n'); at !== -1; ) {
    while (fence < fences.length && fences[fence]!.end <= at) fence++;
    const around = fences[fence];
    if (around && around.start < at) {
      at = text.indexOf('\n', around.end);
      continue;
    }
    lines.push(text.slice(start, at));
    start = at + 1;
    at = text.indexOf('\n', start);
  }
  return [...lines, text.slice(start)];
}
