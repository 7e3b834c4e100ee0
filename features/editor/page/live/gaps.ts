// The room between blocks: each blank line knows what stands above and below it.

import type { Line } from '@codemirror/state';
import type { SyntaxNode } from '@lezer/common';
import { isMarkBegun } from '../syntax.ts';
import type { LiveBuild } from './build.ts';
import { calloutHead } from './quotes.ts';

export function decorateGaps(build: LiveBuild): void {
  const { doc } = build;
  if (doc.lines < 2) return;
  for (const line of build.linesIn(0, doc.length)) {
    if (build.isInHeader(line.from)) continue;
    const previous = line.number > 1 ? doc.line(line.number - 1) : undefined;
    if (!isBlank(line)) decorateTightLine(build, previous, line);
    else if (!build.owned.has(line.from)) decorateBlankLine(build, previous, line);
  }
}

function decorateBlankLine(build: LiveBuild, previous: Line | undefined, line: Line): void {
  if (previous && isBlank(previous)) {
    build.line(line.from, 'cm-lp-blank cm-lp-blank-extra');
    return;
  }
  let next = line.number + 1;
  while (next <= build.doc.lines && isBlank(build.doc.line(next))) next++;
  const below = next <= build.doc.lines ? build.doc.line(next) : undefined;
  build.line(line.from, `cm-lp-blank ${between(build, previous, below)}`);
}

/** Two blocks that touch have their room inside the second one. */
function decorateTightLine(build: LiveBuild, previous: Line | undefined, line: Line): void {
  if (!previous || isBlank(previous)) return;
  if (
    !build.isInHeader(previous.from) &&
    blockAt(build, previous)?.from === blockAt(build, line)?.from
  )
    return;
  build.line(line.from, `cm-lp-tight ${between(build, previous, line)}`);
}

function between(build: LiveBuild, above: Line | undefined, below: Line | undefined): string {
  return `cm-lp-prev-${kindOf(build, above)} cm-lp-next-${kindOf(build, below)}`;
}

const KINDS: Readonly<Record<string, string>> = {
  FencedCode: 'code',
  CodeBlock: 'code',
  BulletList: 'list',
  OrderedList: 'list',
  HorizontalRule: 'hr',
  Table: 'table',
};

function kindOf(build: LiveBuild, line: Line | undefined): string {
  if (!line) return 'none';
  if (build.isInHeader(line.from)) return 'props';
  if (build.isInDisplayMath(line.from)) return 'code';
  const block = blockAt(build, line);
  if (!block) return 'p';
  if (block.name === 'Blockquote') {
    return calloutHead(build.doc.lineAt(block.from)) ? 'callout' : 'quote';
  }
  if (isMarkBegun(block)) return 'p';
  const level = /^(?:ATX|Setext)Heading(\d)$/.exec(block.name)?.[1];
  return level ? `h${level}` : (KINDS[block.name] ?? 'p');
}

/** The outermost block that holds a line. */
function blockAt({ tree }: LiveBuild, line: Line): SyntaxNode | null {
  return tree.topNode.enter(line.from + /^\s*/.exec(line.text)![0].length, 1);
}

function isBlank({ text }: Line): boolean {
  return text.trim() === '';
}
