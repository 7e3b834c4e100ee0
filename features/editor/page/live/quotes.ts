// Quotes and callouts.

import type { Line } from '@codemirror/state';
import type { SyntaxNode } from '@lezer/common';
import {
  CALLOUT_HEADER_RE,
  type CalloutStyle,
  resolveCalloutStyle,
} from '#features/rendering/common/callouts.ts';
import type { LiveBuild } from './build.ts';
import { CalloutIconWidget } from './widgets.ts';

export interface CalloutHead {
  /** As written. */
  type: string;
  style: CalloutStyle;
  fold: string;
  title: string;
  /** Where the title begins on its line. */
  titleAt: number;
}

/** What the first line of a quote says, if the quote is a callout. */
export function calloutHead({ text }: Line): CalloutHead | undefined {
  const mark = /^> ?/.exec(text)?.[0];
  const header = mark === undefined ? null : CALLOUT_HEADER_RE.exec(text.slice(mark.length));
  if (!header) return undefined;
  const [, type = '', fold = '', title = ''] = header;
  const style = resolveCalloutStyle(type.toLowerCase());
  return { type, style, fold, title, titleAt: text.length - title.length };
}

export function decorateQuote(build: LiveBuild, node: SyntaxNode): void {
  if (isInQuote(node)) return;
  const first = build.doc.lineAt(node.from);
  const last = build.doc.lineAt(node.to);
  const head = calloutHead(first);
  const base = head ? 'cm-lp-callout' : 'cm-lp-quote';
  const attributes = head && { 'data-callout': head.style };
  for (const line of build.linesIn(first.from, last.to)) {
    const classes = [base];
    if (line.from === first.from) classes.push(head ? 'cm-lp-callout-head' : 'cm-lp-q-first');
    else {
      if (head) classes.push('cm-lp-callout-body');
      if (/^[ \t]{0,3}>[ \t]*$/.test(line.text)) classes.push('cm-lp-q-gap');
    }
    if (line.from === last.from) classes.push('cm-lp-q-last');
    build.line(line.from, classes.join(' '), attributes);
  }
  if (head) decorateHead(build, first, head);
}

function decorateHead(build: LiveBuild, line: Line, head: CalloutHead): void {
  const title = line.from + head.titleAt;
  const isUntitled = head.title.trim() === '';
  if (build.isTouched(line.from, line.to)) {
    build.mark(line.from, title, 'cm-lp-mark');
  } else {
    const { style, fold, type } = head;
    const icon = new CalloutIconWidget({ style, fold, untitled: isUntitled ? type : undefined });
    build.widget(line.from, isUntitled ? line.to : title, icon);
    build.icons.add(line.from);
  }
  if (!isUntitled) build.mark(title, line.to, 'cm-lp-callout-title-text');
}

export function decorateQuoteMark(build: LiveBuild, { from, to }: SyntaxNode): void {
  const line = build.doc.lineAt(from);
  if (build.isTouched(line.from, line.to)) build.mark(from, to, 'cm-lp-mark');
  else if (!build.icons.has(line.from)) {
    build.hide(from, build.doc.sliceString(to, to + 1) === ' ' ? to + 1 : to);
  }
}

/** Before the lines of code or a table: all of them show while one writes there. */
export function decorateInnerQuoteMarks(build: LiveBuild, block: SyntaxNode): void {
  const isTouched = build.isTouched(block.from, block.to);
  for (const mark of block.getChildren('QuoteMark')) {
    if (isTouched) build.mark(mark.from, mark.to, 'cm-lp-mark');
    else decorateQuoteMark(build, mark);
  }
}

function isInQuote(node: SyntaxNode): boolean {
  for (let { parent } = node; parent; parent = parent.parent) {
    if (parent.name === 'Blockquote') return true;
  }
  return false;
}
