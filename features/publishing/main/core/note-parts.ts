// The parts of a note that stay or go as a whole: paragraphs, quotes, list items with what belongs to
// them, tables and their rows, headings, and the values of the header.

import { MOC_TEXTS } from '#features/ingest/common/moc-texts.ts';
import { fencedStretches } from '#features/rendering/common/fences.ts';
import { readItem } from '#features/rendering/common/lists.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';

export interface Part {
  /** In which it lies, or which says what it is about. */
  parent: Part | undefined;
  /** Such as "See also:", which is nothing without the parts below it. */
  introduces: boolean;
  goes: boolean;
}

/** A block of code is part of one line. */
export interface Line {
  text: string;
  start: number;
  /** The innermost one. */
  part: Part | undefined;
}

export interface NoteParts {
  lines: Line[];
  /** Each before those in it. */
  parts: Part[];
}

/** How the notes of a list hang together, as a map says below it. */
const CONNECTIONS = Object.values(MOC_TEXTS).map(({ structuring }) => structuring);

export function isConnectionLine(line: string): boolean {
  return CONNECTIONS.some((label) => line.startsWith(label));
}

/** 0 for a line that is no heading. */
export function headingDepth({ text }: Pick<Line, 'text'>): number {
  return /^#{1,6}(?=\s)/.exec(text)?.[0].length ?? 0;
}

export function partsOf(text: string): NoteParts {
  const note: NoteParts = { lines: linesOf(text), parts: [] };
  const headerEnd = frontmatterEnd(text);
  const header = note.lines.filter(({ start }) => start < headerEnd);
  const body = note.lines.slice(header.length);
  readHeader(header, note.parts);
  readBlocks(
    body.map((line) => ({ line, shown: line.text })),
    note.parts,
  );
  return note;
}

function addPart(parts: Part[], parent?: Part, introduces = false): Part {
  const part = { parent, introduces, goes: false };
  parts.push(part);
  return part;
}

function readHeader(lines: readonly Line[], parts: Part[]): void {
  let value: Part | undefined;
  let current: Part | undefined;
  for (const line of lines) {
    const [, written] = /^[\w-]+[ \t]*:[ \t]*(.*)$/.exec(line.text.trimEnd()) ?? [];
    if (written !== undefined) {
      const isRow = /^\[(?!\[)/.test(written); // what else stands in it stays
      current = value = isRow ? undefined : addPart(parts, undefined, written === '');
    } else if (/^\s*-\s/.test(line.text)) current = addPart(parts, value);
    else if (line.text.startsWith('---')) current = undefined;
    line.part = current;
  }
}

/** `shown`: without the marks of the quote in which the line stands. */
interface ShownLine {
  line: Line;
  shown: string;
}

function readBlocks(lines: readonly ShownLine[], parts: Part[], quote?: Part): void {
  /** The block above, and whether no blank line parts it from the next one. */
  let above: Part | undefined;
  let isNear = false;
  for (let at = 0; at < lines.length; ) {
    const { line, shown } = lines[at]!;
    const kind = kindOf(shown);
    if (kind === 'blank' || kind === 'rule') {
      line.part = (isNear ? above : undefined) ?? quote;
      if (kind === 'rule') above = undefined;
      isNear = false;
      at++;
      continue;
    }
    // What stands right below a sentence, or below "He says:", is about that.
    const isNext = isNear && !STARTS_TEXT.test(shown);
    const leader = above && (isNext || above.introduces) ? above : quote;
    const end = blockEnd(lines, at, kind);
    const block = lines.slice(at, end);
    above = undefined;
    if (kind === 'list') readItems(block, parts, leader);
    else if (kind === 'table') {
      const hasHead = /^[\s|:-]+$/.test(block[1]?.shown ?? '');
      const head = hasHead ? addPart(parts, leader, true) : leader;
      for (const [row, { line }] of block.entries()) {
        line.part = hasHead && row < 2 ? head : addPart(parts, head);
      }
    } else {
      const isLabel = LABEL.test(block.at(-1)!.shown.trim());
      const part =
        kind === 'text' && quote ? quote : addPart(parts, leader, kind === 'text' && isLabel);
      for (const { line } of block) line.part = part;
      if (kind === 'text' || kind === 'quote') above = part;
      if (kind === 'quote') {
        const inside = block.map(({ line, shown }) => ({ line, shown: shown.replace(/^> ?/, '') }));
        readBlocks(inside, parts, part);
      }
    }
    isNear = true;
    at = end;
  }
}

/** "He says:", or a line in bold that stands for a heading. */
const LABEL = /[:：](?:\*\*|__)?$|^(\*\*|__)(?:(?!\1).)+\1$/;

type Kind = 'blank' | 'rule' | 'heading' | 'code' | 'quote' | 'table' | 'list' | 'text';

function kindOf(shown: string): Kind {
  const text = shown.trim();
  if (text === '') return 'blank';
  if (/^(?:-{3,}|={3,})$/.test(text)) return 'rule';
  if (/^#{1,6}\s/.test(shown)) return 'heading';
  if (text.startsWith('```')) return 'code';
  if (text.startsWith('>')) return 'quote';
  if (text.startsWith('|')) return 'table';
  return readItem(shown) ? 'list' : 'text';
}

function blockEnd(lines: readonly ShownLine[], from: number, kind: Kind): number {
  if (kind === 'heading' || kind === 'code') return from + 1;
  const goesOn = (at: number) => {
    const { shown } = lines[at]!;
    const next = kindOf(shown);
    if (kind !== 'list')
      return next === kind && !STARTS_TEXT.test(shown) && !isConnectionLine(shown);
    if (next === 'blank' || next === 'list' || /^\s/.test(shown)) return true;
    // A line at the margin goes on with an item only when it follows at once.
    const isNear = kindOf(lines[at - 1]!.shown) !== 'blank';
    return isNear && ['text', 'code'].includes(next) && !isConnectionLine(shown);
  };
  let end = from + 1;
  while (end < lines.length && goesOn(end)) end++;
  return end;
}

/** Footnotes and addresses follow each other line by line. */
const STARTS_TEXT = /^\[[^\]]+\]:/;

function readItems(lines: readonly ShownLine[], parts: Part[], leader: Part | undefined): void {
  /** The item of the line before, and those in which it lies. */
  let open: { part: Part; indent: number }[] = [];
  let isLoose = false;
  for (const { line, shown } of lines) {
    const plain = shown.replace(/\t/g, '    ');
    const indent = plain.search(/\S/);
    const isItem = readItem(plain) !== undefined;
    if (indent !== -1 && (isItem || isLoose)) open = open.filter((item) => item.indent < indent);
    if (isItem) open.push({ part: addPart(parts, open.at(-1)?.part ?? leader), indent });
    const item = open.at(-1)?.part;
    if (item && indent !== -1) item.introduces = LABEL.test(plain.trim());
    line.part = item ?? leader;
    isLoose = indent === -1;
  }
}

function linesOf(text: string): Line[] {
  const lines: Line[] = [];
  const add = (start: number, end?: number) =>
    lines.push({ text: text.slice(start, end), start, part: undefined });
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
    add(start, at);
    start = at + 1;
    at = text.indexOf('\n', start);
  }
  add(start);
  return lines;
}
