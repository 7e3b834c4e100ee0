// Markdown as notes use it. Fenced code and HTML are not parsed any further: whoever draws them
// reads them on its own.

import { commonmarkLanguage, deleteMarkupBackward } from '@codemirror/lang-markdown';
import { Language, LanguageSupport } from '@codemirror/language';
import { Prec } from '@codemirror/state';
import { keymap } from '@codemirror/view';
import { type Input, Parser, type PartialParse, TreeFragment } from '@lezer/common';
import {
  type BlockContext,
  GFM,
  type LeafBlock,
  type Line,
  type MarkdownConfig,
  type MarkdownParser,
} from '@lezer/markdown';
import { continueLine } from './line-keys.ts';
import { readInPieces } from './long-paragraphs.ts';

/**
 * As in reading, a line without their mark is no part of the quote or table above it. The grid would
 * write the source that stands below a table back as one of its rows.
 */
const markedBlocks: MarkdownConfig = {
  parseBlock: [
    {
      name: 'MarkedBlock',
      endLeaf: (context, line, leaf) => isBelowQuote(context, line) || isBelowTable(line, leaf),
    },
  ],
};

function isBelowQuote(context: BlockContext, { text, basePos }: Line): boolean {
  let missing = 0;
  for (let depth = 1; depth < context.depth; depth++) {
    if (context.parentType(depth).name === 'Blockquote') missing++;
  }
  for (let at = 0; missing > 0 && at < basePos; at++) if (text[at] === '>') missing--;
  return missing > 0;
}

/** Told by its second line, since the text of a long block costs time to look at. */
const isTable = new WeakMap<LeafBlock, boolean>();

function isBelowTable({ text, pos }: Line, leaf: LeafBlock): boolean {
  const known = isTable.get(leaf);
  if (known === undefined) {
    isTable.set(leaf, leaf.content.startsWith('|') && /^[ \t|:-]+$/.test(text.slice(pos)));
  }
  return known === true && text[pos] !== '|';
}

const markdown = readInPieces(
  (commonmarkLanguage.parser as MarkdownParser).configure([GFM, markedBlocks]),
);

/** Characters of the first part of the old tree that is taken over by itself. */
const FIRST_STEP = 8192;

/**
 * After a change the parser takes the old tree over in parts, which may be as large as a share of
 * what it has passed where a fragment begins. Fragments that grow spare it a walk over each block.
 */
class NoteParser extends Parser {
  override createParse(
    input: Input,
    fragments: readonly TreeFragment[],
    ranges: readonly { from: number; to: number }[],
  ): PartialParse {
    return markdown.createParse(input, fragments.flatMap(inGrowingSteps), ranges);
  }
}

function inGrowingSteps(fragment: TreeFragment): TreeFragment[] {
  const { from, to, tree, offset, openStart, openEnd } = fragment;
  const steps: TreeFragment[] = [];
  for (let length = FIRST_STEP; from + length < to; length *= 4) {
    steps.push(new TreeFragment(from, from + length, tree, offset, openStart, openEnd));
  }
  return [...steps, fragment];
}

const noteLanguage = new Language(commonmarkLanguage.data, new NoteParser(), [], 'markdown');

/** With the keys that continue lists and quotes; on an empty item, Enter ends its list. */
export const noteMarkdown = new LanguageSupport(
  noteLanguage,
  Prec.high(
    keymap.of([
      { key: 'Enter', run: continueLine },
      { key: 'Backspace', run: deleteMarkupBackward },
    ]),
  ),
);
