// Lists, tasks and numbered steps.

import type { SyntaxNode } from '@lezer/common';
import { depthOf, enclosing, marksOf } from '../syntax.ts';
import type { LiveBuild, Step } from './build.ts';
import { calloutHead } from './quotes.ts';
import { bulletWidget, StepNumberWidget, TaskWidget } from './widgets.ts';

const MAX_DEPTH_CLASS = 5;

export function decorateListItem(build: LiveBuild, node: SyntaxNode): void {
  const mark = node.getChild('ListMark');
  const list = node.parent;
  if (!mark || !list) return;
  const line = build.doc.lineAt(node.from);
  const depth = listDepth(list);
  const level = Math.min(depth, MAX_DEPTH_CLASS);
  const isOrdered = list.name === 'OrderedList';
  const task = node.getChild('Task')?.getChild('TaskMarker');
  const hasBody = node.to > line.to;
  const step = isOrdered ? stepOf(build, node, list, depth) : undefined;

  const classes = ['cm-lp-li', `cm-lp-d${level}`];
  if (isOrdered) classes.push('cm-lp-ol');
  if (task) classes.push('cm-lp-task-line');
  if (depth === 0 && !itemBeside(node, 'prevSibling')) classes.push('cm-lp-li-first');
  if (step) {
    classes.push('cm-lp-step');
    if (step.isLast) classes.push('cm-lp-step-last');
    if (hasBody) classes.push('cm-lp-step-has-body');
  }
  build.itemLines.add(line.from);
  build.line(line.from, classes.join(' '));
  build.mark(line.from, mark.from, `cm-lp-indent cm-lp-indent-${level}`);
  if (hasBody) build.bodies.push({ from: line.to + 1, to: node.to, level, step });

  const end = (task ?? mark).to;
  const to = /[ \t]/.test(build.doc.sliceString(end, end + 1)) ? end + 1 : end;
  const { from } = mark;
  const isEntered = build.isEntered(from, to);
  if (task) {
    const isChecked = /x/i.test(build.doc.sliceString(task.from, task.to));
    if (isEntered) build.mark(from, to, 'cm-lp-li-mark cm-lp-mark');
    else build.widget(from, to, new TaskWidget(isChecked));
  } else if (step && !isEntered) {
    build.widget(from, to, new StepNumberWidget(step.number));
  } else if (isOrdered) {
    build.mark(from, to, 'cm-lp-li-mark cm-lp-ol-mark');
  } else if (isEntered) {
    build.mark(from, to, 'cm-lp-li-mark cm-lp-mark');
  } else {
    build.widget(from, to, bulletWidget(depth));
  }
}

/** In a quote, the marks of its lines stand between the items. */
function itemBeside(node: SyntaxNode, side: 'prevSibling' | 'nextSibling'): boolean {
  let item = node[side];
  while (item && item.name !== 'ListItem') item = item[side];
  return item !== null;
}

/** The lists around this one. */
function listDepth(list: SyntaxNode): number {
  let depth = 0;
  for (let { parent } = list; parent; parent = parent.parent) {
    if (parent.name === 'BulletList' || parent.name === 'OrderedList') depth++;
  }
  return depth;
}

/** The place of an item among the steps of a callout; undefined for items of other lists. */
function stepOf(
  { doc }: LiveBuild,
  node: SyntaxNode,
  list: SyntaxNode,
  depth: number,
): Step | undefined {
  const quote = list.parent;
  if (depth > 0 || quote?.name !== 'Blockquote') return undefined;
  if (calloutHead(doc.lineAt(quote.from))?.style !== 'steps') return undefined;
  let number = 1;
  for (let item = node.prevSibling; item; item = item.prevSibling) {
    if (item.name === 'ListItem') number++;
  }
  return { number, isLast: !itemBeside(node, 'nextSibling') };
}

/** The lines below the first of each item: they stand under its text. */
export function decorateListBodies(build: LiveBuild): void {
  const levels = new Map<number, number>();
  for (const { from, to, level, step } of build.bodies) {
    let last = -1;
    for (const line of build.linesIn(from, to)) {
      if (line.text.trim() === '' || build.itemLines.has(line.from)) continue;
      levels.set(line.from, Math.max(level, levels.get(line.from) ?? 0));
      if (!step) continue;
      last = line.from;
      build.line(last, step.isLast ? 'cm-lp-step-body cm-lp-step-in-last' : 'cm-lp-step-body');
    }
    if (last >= 0) build.line(last, 'cm-lp-step-body-end');
  }
  for (const [at, level] of levels) {
    build.line(at, `cm-lp-li-cont cm-lp-d${level}`);
    const { text, to } = build.doc.lineAt(at);
    const code = enclosing(build.state, to, ['FencedCode'], -1);
    const before = code ? marksOf(text, depthOf(build.state, code)).marks : text;
    const [lead, quotes] = /^((?:[ \t]{0,3}>[ \t]?)*)[ \t]*/.exec(before)!;
    build.mark(at + quotes!.length, at + lead.length, 'cm-lp-indent-cont');
  }
}
