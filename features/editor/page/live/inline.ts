// Formulas, wikilinks and colours of one line: the Markdown parser knows none of them.

import type { Line } from '@codemirror/state';
import { findMath } from '#features/rendering/common/math-spans.ts';
import { CLOSE_TAG, COLOR_SPAN_RE, openTag } from '#features/rendering/common/text-colors.ts';
import { mediaKindOf } from '#vault/common/links/media-paths.ts';
import { isInCode, isInLiteral } from '../syntax.ts';
import type { LiveBuild, Span } from './build.ts';
import { MathWidget } from './widgets.ts';

export function decorateLine(build: LiveBuild, line: Line): void {
  if (build.isInHeader(line.from)) {
    build.line(line.from, 'cm-lp-fm');
  } else if (build.isInDisplayMath(line.from)) {
    build.line(line.from, 'cm-lp-math-line');
    build.owned.add(line.from);
  } else {
    decorateMath(build, line);
    if (line.text.includes('[[')) decorateWikilinks(build, line);
    if (line.text.includes(CLOSE_TAG)) decorateColors(build, line);
  }
}

function decorateMath(build: LiveBuild, line: Line): void {
  for (const { start, end, width, tex, display } of findMath(line.text)) {
    const [from, to] = [line.from + start, line.from + end];
    if (!build.isOnScreen(from, to) || isInLiteral(build.state, from)) continue;
    build.formulas.push({ from, to });
    if (build.isTouched(from, to)) {
      build.mark(from, to, 'cm-lp-math-src');
      build.mark(from, from + width, 'cm-lp-mark');
      build.mark(to - width, to, 'cm-lp-mark');
    } else {
      build.widget(from, to, new MathWidget(tex, display));
    }
  }
}

function decorateWikilinks(build: LiveBuild, line: Line): void {
  for (const { index, 0: link, 1: inner = '' } of line.text.matchAll(/\[\[([^[\]\n]+?)\]\]/g)) {
    const from = line.from + index;
    const to = from + link.length;
    if (!build.isOnScreen(from, to) || isInLiteral(build.state, from)) continue;
    if (isWithin(build.formulas, from) || isMediaEmbed(line.text, index, inner)) continue;
    build.links.push({ from, to });

    const pipe = inner.indexOf('|');
    const target = (pipe < 0 ? inner : inner.slice(0, pipe).replace(/\\$/, '')).trim();
    const note = target.split('#')[0]!.trim() || target;
    // The name of a file may hold a `#`.
    const isBroken = note === '' || !(build.resolveLink(note) || build.resolveLink(target));
    const className = isBroken ? 'cm-lp-wiki cm-lp-wiki-broken' : 'cm-lp-wiki';
    const attributes = { 'data-wiki': target, spellcheck: 'false' };
    const written = isEmbed(line.text, index) ? embedSpan(line, from - 1, to) : { from, to };
    if (build.isTouched(written.from, written.to)) {
      build.mark(from, to, className, attributes);
      build.mark(from, from + 2, 'cm-lp-mark');
      build.mark(to - 2, to, 'cm-lp-mark');
    } else {
      const text = from + 2 + pipe + 1;
      build.hide(from, text);
      build.mark(text, to - 2, className, attributes);
      build.hide(to - 2, to);
    }
  }
}

/** `![[photo.png]]` shows as its picture, or as written. */
function isMediaEmbed(line: string, at: number, inner: string): boolean {
  return isEmbed(line, at) && mediaKindOf(inner.split('|', 1)[0]!.trim()) !== null;
}

function isEmbed(line: string, at: number): boolean {
  return line[at - 1] === '!';
}

/** Alone on its line it is drawn in place of the line, and shows its markup wherever one comes to it. */
function embedSpan(line: Line, from: number, to: number): Span {
  return line.text.trim() === line.text.slice(from - line.from, to - line.from)
    ? line
    : { from, to };
}

/** The colour itself is not the live preview's. */
function decorateColors(build: LiveBuild, line: Line): void {
  for (const { index, 0: span, 1: id = '' } of line.text.matchAll(COLOR_SPAN_RE)) {
    const from = line.from + index;
    const to = from + span.length;
    if (!build.isOnScreen(from, to) || build.isTouched(from, to)) continue;
    if (isInCode(build.state, from, 1)) continue;
    build.hide(from, from + openTag(id).length);
    build.hide(to - CLOSE_TAG.length, to);
  }
}

export function isWithin(spans: readonly { from: number; to: number }[], at: number): boolean {
  return spans.some(({ from, to }) => from <= at && at < to);
}
