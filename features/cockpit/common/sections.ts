// Notes that the application edits section by section, each under a heading of level 2.

import { mergeTexts } from '#vault/common/text/merge.ts';

const LINE_BREAK = /\r?\n/;

export interface Section {
  heading: string;
  content: string;
}

/** `lead` is what stands before the first section. */
export function splitSections(body: string): { lead: string; sections: Section[] } {
  const groups: { heading: string; lines: string[] }[] = [{ heading: '', lines: [] }];
  for (const line of body.split(LINE_BREAK)) {
    const heading = headingOf(line, 2);
    if (heading === undefined) groups.at(-1)!.lines.push(line);
    else groups.push({ heading, lines: [] });
  }
  const [lead, ...sections] = groups.map(({ heading, lines }) => ({
    heading,
    content: lines.join('\n').trim(),
  }));
  return { lead: lead!.content, sections };
}

/** The lines of a section, with an empty one behind each paragraph. */
export function sectionLines({ heading, content }: Section): string[] {
  return [`## ${heading}`, '', ...(content ? [content, ''] : [])];
}

/** What people type into a section must not end it: its headings go one level down. */
export function asSectionContent(typed: string): string {
  const lines = typed
    .split(LINE_BREAK)
    .map((line) => (headingOf(line, 2) === undefined ? line : `#${line}`));
  return lines.join('\n').trim();
}

/** What was typed from `before`, with what others have written in the section since then. */
export function withOthersLines(typed: string, before: string, there: string): string {
  const [mine, seen] = [typed, before].map(asSectionContent) as [string, string];
  const { text, isComplete } = mergeTexts(seen, mine, there);
  if (isComplete) return text;
  const known = new Set([...seen.split('\n'), ...text.split('\n')]);
  return [text, ...there.split('\n').filter((line) => !known.has(line))].join('\n');
}

export function headingOf(line: string, level: 1 | 2): string | undefined {
  const marks = '#'.repeat(level);
  if (!line.startsWith(marks) || !/^\s/.test(line.slice(level))) return undefined;
  return line.slice(level).trim() || undefined;
}
