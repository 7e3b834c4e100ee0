// Cuts a source into pieces that a model reads one at a time: by its chapters, by its numbered
// headings, or else by length.

import { cutText } from '#base/common/prose/cuts.ts';

export interface SourceChunk {
  /** From 0, in the order of the text. */
  index: number;
  title: string;
  text: string;
}

interface Section {
  title: string;
  text: string;
}

const TARGET = 6000;
const MOST = 12_000;
/** A shorter piece says too little to be worth a call. */
const LEAST = 400;
/** How far a paragraph may reach beyond the target. */
const REACH = 1.4;
const FEWEST_HEADINGS = 3;

const CHAPTER =
  /(?:^|\n)[ \t]*(?:Chapter|Chapitre|CHAPTER|CHAPITRE|Part|Partie)[ \t]+(?:\d+|[IVX]+|[ivx]+)(?=[\s.:—-])/g;
const NUMBERED = /\n[ \t]*\n[ \t]*(\d{1,2}\.\d?)[ \t]+([A-ZÀ-Ü][^.\n]{8,80})/g;

export function chunkSource(text: string, target = TARGET): SourceChunk[] {
  const found = [chapters(text, target), numberedSections(text)].find((way) => way.length >= 2);
  const pieces = found
    ? found.flatMap((section) => piecesOf(section, target))
    : splitByLength(text, target).map((piece, at) => ({
        title: firstLine(piece, 80) || `Section ${at + 1}`,
        text: piece,
      }));
  return pieces.map((piece, index) => ({ index, ...piece }));
}

/** Ends at a paragraph where one is near. A short rest is left out. */
export function splitByLength(text: string, target: number): string[] {
  const pieces: string[] = [];
  for (let start = 0; start < text.length; ) {
    let end = start + cutText(text.slice(start, start + target + 1), target).length;
    const paragraph = end < text.length ? text.indexOf('\n\n', end) : -1;
    if (paragraph !== -1 && paragraph < start + REACH * target) end = paragraph;
    const piece = text.slice(start, end).trim();
    if (piece.length >= LEAST) pieces.push(cutText(piece, MOST));
    start = end;
  }
  return pieces;
}

function chapters(text: string, target: number): Section[] {
  const starts = Array.from(text.matchAll(CHAPTER), ({ index }) => index);
  if (starts.length < FEWEST_HEADINGS) return [];
  const sections = sectionsFrom(text, starts).map((text) => ({
    title: firstLine(text, 100),
    text,
  }));
  const before = text.slice(0, starts[0]).trim();
  return before.length >= target
    ? [{ title: 'Introduction', text: before }, ...sections]
    : sections;
}

function numberedSections(text: string): Section[] {
  const headings = [...text.matchAll(NUMBERED)];
  if (headings.length < FEWEST_HEADINGS) return [];
  const starts = headings.map(({ index }) => index);
  return sectionsFrom(text, starts).map((text) => {
    const [, number = '', heading = ''] = NUMBERED_START.exec(text) ?? [];
    return { title: cutText(`${number} ${heading}`.trim(), 100), text };
  });
}

const NUMBERED_START = /^(\d{1,2}\.\d?)[ \t]+([^.\n]+)/;

function sectionsFrom(text: string, starts: readonly number[]): string[] {
  return starts
    .map((start, at) => text.slice(start, starts[at + 1]).trim())
    .filter((section) => section.length >= LEAST);
}

function piecesOf({ title, text }: Section, target: number): Section[] {
  const pieces = splitByLength(text, target);
  return pieces.map((piece, at) => ({
    title: pieces.length > 1 ? cutText(`${title} (${at + 1}/${pieces.length})`, 110) : title,
    text: piece,
  }));
}

function firstLine(text: string, most: number): string {
  return cutText(text.trimStart().split('\n', 1)[0]!, most).trim();
}
