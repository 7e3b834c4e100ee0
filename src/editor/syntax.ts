// Where a place in the text lies, by the editor's reading of the Markdown.

import { syntaxTree } from '@codemirror/language';
import type { EditorState } from '@codemirror/state';
import type { SyntaxNode } from '@lezer/common';

const CODE = new Set(['InlineCode', 'FencedCode', 'CodeBlock']);
/** Text in these is shown as it stands, or drawn by someone else. */
const LITERAL = new Set([...CODE, 'Table', 'HTMLBlock', 'Comment', 'CommentBlock']);

/** `side` says which neighbour counts at a border: -1 the one before, 1 the one after. */
export function isInCode(state: EditorState, position: number, side: -1 | 0 | 1 = -1): boolean {
  return enclosing(state, position, CODE, side) !== undefined;
}

export function isInLiteral(state: EditorState, position: number, side: -1 | 0 | 1 = 1): boolean {
  return enclosing(state, position, LITERAL, side) !== undefined;
}

/** The innermost node of one of these kinds around a place. */
export function enclosing(
  state: EditorState,
  position: number,
  names: ReadonlySet<string>,
  side: -1 | 0 | 1 = 0,
): SyntaxNode | undefined {
  let node: SyntaxNode | null = syntaxTree(state).resolveInner(position, side);
  while (node && !names.has(node.name)) node = node.parent;
  return node ?? undefined;
}
