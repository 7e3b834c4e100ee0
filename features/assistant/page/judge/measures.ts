// An answer in Markdown as its judges measure it: its words and its sections.

import { markdownLines, readHeading } from '#base/common/prose/markdown-lines.ts';

export interface AnswerSection {
  heading: string;
  /** From 1 to 6. */
  level: number;
  body: string;
  /** The body with the sections below it. */
  fullBody: string;
}

export interface ParsedAnswer {
  /** What comes before the first heading. */
  lead: string;
  sections: AnswerSection[];
}

/** The text as it is read, without code. */
export function stripMarkdown(text: string): string {
  return [...markdownLines(text)]
    .filter(({ isCode }) => !isCode)
    .map((line) => line.text.replace(/^\s*(?:(?:#{1,6}|>|[-*+]|\d+[.)])\s+)+/, ''))
    .join('\n')
    .replace(/`[^`\n]+`/g, ' ')
    .replace(/!?\[\[([^[\]\n]+)\]\]/g, (_link, inner: string) => inner.split('|').at(-1)!)
    .replace(/!?\[([^[\]\n]*)\]\([^()\n]*\)/g, '$1')
    .replace(/https?:\/\/\S+/g, ' ')
    .replace(/[*_~|]+/g, ' ');
}

export function answerWordCount(text: string): number {
  return stripMarkdown(text).match(/[\p{L}\p{N}]+(?:['’-][\p{L}\p{N}]+)*/gu)?.length ?? 0;
}

export function parseSections(text: string): ParsedAnswer {
  const lead: string[] = [];
  const found: { heading: string; level: number; lines: string[] }[] = [];
  for (const { text: line, isCode } of markdownLines(text)) {
    const heading = isCode ? undefined : readHeading(line);
    if (heading) found.push({ heading: heading.title, level: heading.level, lines: [] });
    else (found.at(-1)?.lines ?? lead).push(line);
  }
  const sections = found.map(({ heading, level, lines }, index) => {
    const next = found.findIndex((other, at) => at > index && other.level <= level);
    const below = found.slice(index + 1, next === -1 ? undefined : next);
    const rest = below.flatMap((section) => [section.heading, ...section.lines]);
    const full = [...lines, ...rest].join('\n').trim();
    return { heading, level, body: lines.join('\n').trim(), fullBody: full };
  });
  return { lead: lead.join('\n').trim(), sections };
}

export function renderSections({ lead, sections }: ParsedAnswer): string {
  const blocks = sections.flatMap(({ heading, level, body }) => [
    `${'#'.repeat(Math.min(6, Math.max(1, level)))} ${heading}`,
    body.trim(),
  ]);
  return [lead.trim(), ...blocks].filter((block) => block !== '').join('\n\n');
}

/** With what the answer begins. */
export function openingWords(text: string, count: number): string {
  const { lead, sections } = parseSections(text);
  const [first] = sections;
  const opening = lead || first?.body.split(/\n\s*\n/)[0] || first?.heading || '';
  return (opening.match(/\S+/g) ?? []).slice(0, count).join(' ');
}

/** The sections that divide the answer; a title above all of them divides nothing. */
export function outlineSections(text: string): AnswerSection[] {
  const { sections } = parseSections(text);
  const below = sections.filter(({ level }) => level > 1);
  return below.length >= 2 && below.length < sections.length ? below : sections;
}
