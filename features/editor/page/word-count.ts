// How many words a note has, kept up to date while one types.

import { type ChangeSet, type EditorState, type Extension, StateField } from '@codemirror/state';
import { type EditorView, ViewPlugin } from '@codemirror/view';
import { frontmatterFoldRange } from './header/range.ts';

export interface WordCount {
  /** Of the body: the header does not count. */
  words: number;
  /** Null while nothing is selected. */
  selected: number | null;
}

/** A run of lines, both ends included. */
type LineRange = [first: number, last: number];

const MARKUP_LINE = /^\s{0,3}(?:`{3,}|~{3,})|^\s{0,3}([-*_])(?:[ \t]*\1){2,}[ \t]*$/;
const TABLE_SEPARATOR = /^(?=[^|]*\|)(?=[^-]*-)[\s|:-]+$/;
const QUOTE_MARKS = /^(?:[ \t]*>[ \t]?)+/;
const CALLOUT_MARK = /^\[![A-Za-z]+\][-+]?[ \t]*/;
const HEADING_MARK = /^[ \t]{0,3}#{1,6}(?:[ \t]+|$)/;
const HEADING_END = /[ \t]+#+[ \t]*$/;
const LIST_MARK = /^[ \t]*(?:[-*+]|\d{1,9}[.)])[ \t]+(?:\[[ xX]\][ \t]+)?/;

/** The words that a reader sees of one line. */
export function countLineWords(line: string): number {
  if (line.trim() === '' || MARKUP_LINE.test(line) || TABLE_SEPARATOR.test(line)) return 0;
  let text = line.replace(QUOTE_MARKS, '').replace(CALLOUT_MARK, '');
  text = HEADING_MARK.test(text)
    ? text.replace(HEADING_MARK, '').replace(HEADING_END, '')
    : text.replace(LIST_MARK, '');
  if (/[[\]<|]/.test(text)) {
    // None looks beyond the next opening: a long line of them would stop the window.
    text = text
      .replace(/!\[[^[\]]*\]\([^()]*\)/g, ' ')
      .replace(/\[\[(?:[^[\]|]*\|)?([^[\]]*)\]\]/g, '$1')
      .replace(/\]\([^()]*\)/g, ']')
      .replace(/<[^<>]+>|\|/g, ' ');
  }
  return text.match(/\S+/g)?.length ?? 0;
}

const bodyWords = StateField.define<number>({
  create: countBody,
  update(words, { docChanged, startState, state, changes }) {
    if (!docChanged) return words;
    if (reachesHeader(changes, startState, state)) return countBody(state);
    const { before, after } = changedLines(changes, startState, state);
    return words - countLines(startState, before) + countLines(state, after);
  },
});

export function wordCountField(onWordCount: (count: WordCount) => void): Extension {
  let last: WordCount | undefined;
  const report = ({ state }: EditorView): void => {
    const count = { words: state.field(bodyWords), selected: countSelection(state) };
    if (last?.words === count.words && last.selected === count.selected) return;
    last = count;
    onWordCount(count);
  };
  return [
    bodyWords,
    ViewPlugin.define((view) => {
      last = undefined;
      report(view);
      return {
        update({ docChanged, selectionSet, view }) {
          if (docChanged || selectionSet) report(view);
        },
      };
    }),
  ];
}

function countBody(state: EditorState): number {
  const header = frontmatterFoldRange(state);
  const first = header ? state.doc.lineAt(header.to).number + 1 : 1;
  return countLines(state, [[first, state.doc.lines]]);
}

function countLines({ doc }: EditorState, ranges: readonly LineRange[]): number {
  let words = 0;
  for (const [first, last] of ranges) {
    if (first > last) continue;
    for (const line of doc.iterLines(first, last + 1)) words += countLineWords(line);
  }
  return words;
}

function countSelection(state: EditorState): number | null {
  const { ranges } = state.selection;
  if (ranges.every((range) => range.empty)) return null;
  const header = frontmatterFoldRange(state);
  const body = header ? Math.min(header.to + 1, state.doc.length) : 0;
  let words = 0;
  for (const { from, to } of ranges) {
    if (to <= body) continue;
    for (const line of state.sliceDoc(Math.max(from, body), to).split('\n')) {
      words += countLineWords(line);
    }
  }
  return words;
}

function reachesHeader(changes: ChangeSet, before: EditorState, after: EditorState): boolean {
  const oldEnd = frontmatterFoldRange(before)?.to ?? -1;
  const newEnd = frontmatterFoldRange(after)?.to ?? -1;
  let reaches = false;
  changes.iterChangedRanges((fromA, _toA, fromB) => {
    if (fromA <= oldEnd || fromB <= newEnd) reaches = true;
  });
  return reaches;
}

function changedLines(changes: ChangeSet, before: EditorState, after: EditorState) {
  const lines = { before: [] as LineRange[], after: [] as LineRange[] };
  changes.iterChangedRanges((fromA, toA, fromB, toB) => {
    extend(lines.before, [before.doc.lineAt(fromA).number, before.doc.lineAt(toA).number]);
    extend(lines.after, [after.doc.lineAt(fromB).number, after.doc.lineAt(toB).number]);
  });
  return lines;
}

/** Adds a range that starts no earlier than the last one. Lines that both touch count once. */
function extend(ranges: LineRange[], range: LineRange): void {
  const last = ranges.at(-1);
  if (last && range[0] <= last[1]) last[1] = Math.max(last[1], range[1]);
  else ranges.push(range);
}
