// Display formulas of the note being written. Finding them takes the whole text, so it is done again
// only when a change may have made, moved or broken one.

import { type ChangeSet, type EditorState, StateField, type Text } from '@codemirror/state';
import { findDisplayMathBlocks } from '#features/rendering/common/math-spans.ts';
import { textOf } from './scans.ts';

export interface FormulaRange {
  /** The start of the line with the opening dollars or bracket. */
  from: number;
  to: number;
}

export const displayFormulas = StateField.define<readonly FormulaRange[]>({
  create: ({ doc }) => findFormulas(doc),
  update(formulas, { docChanged, changes, startState, newDoc }) {
    if (!docChanged) return formulas;
    const moved = formulas.map(({ from, to }) => ({
      from: changes.mapPos(from, -1),
      to: changes.mapPos(to, 1),
    }));
    return mayMatter(changes, startState.doc, newDoc, moved) ? findFormulas(newDoc) : moved;
  },
});

export function formulasOf(state: EditorState): readonly FormulaRange[] {
  return state.field(displayFormulas, false) ?? findFormulas(state.doc);
}

/** Between the dollars and the first letter of a formula. */
const MOST_BLANK = 100;
/** As long as a formula in brackets may be. */
const LONGEST = 4000;

function findFormulas(doc: Text): FormulaRange[] {
  return findDisplayMathBlocks(textOf(doc)).map(({ start, end }) => ({
    from: doc.lineAt(start).from,
    to: end,
  }));
}

function mayMatter(
  changes: ChangeSet,
  before: Text,
  after: Text,
  formulas: readonly FormulaRange[],
): boolean {
  let matters = false;
  changes.iterChangedRanges((fromA, toA, fromB, toB) => {
    matters ||= isDelicate(before, fromA, toA) || isDelicate(after, fromB, toB);
    matters ||= formulas.some(
      ({ from, to }) => from <= toB && to >= fromB && !/[^\s$]/.test(after.sliceString(from, to)),
    );
  });
  return matters;
}

/**
 * Whether a change here can tell formulas anew beyond its own lines. Inline formulas end with their
 * line; display formulas, code marks and what escapes them reach further.
 */
function isDelicate(doc: Text, from: number, to: number): boolean {
  if (/[`\\]/.test(doc.sliceString(Math.max(0, from - 1), to + 1))) return true;
  // What stands behind an open bracket, words or a blank line, tells whether it begins a formula.
  const before = doc.sliceString(Math.max(0, from - LONGEST), from);
  if (before.lastIndexOf('\\[') > before.lastIndexOf('\\]')) return true;
  // The first letter between two dollar lines makes a formula of them.
  if (/\$\$\s*$/.test(before.slice(-MOST_BLANK))) return true;
  const lines = doc.sliceString(doc.lineAt(from).from, doc.lineAt(to).to);
  return /\$\$|\\[[\]]/.test(lines) || (lines.includes('$') && lines.includes('`'));
}
