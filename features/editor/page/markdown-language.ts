// Markdown as notes use it. Fenced code and HTML are not parsed any further: whoever draws them
// reads them on its own.

import { commonmarkLanguage, deleteMarkupBackward } from '@codemirror/lang-markdown';
import { Language, LanguageSupport } from '@codemirror/language';
import { Prec } from '@codemirror/state';
import { keymap } from '@codemirror/view';
import { type Input, Parser, type PartialParse, TreeFragment } from '@lezer/common';
import { GFM, type MarkdownParser } from '@lezer/markdown';
import { continueLine } from './line-keys.ts';

const markdown = (commonmarkLanguage.parser as MarkdownParser).configure(GFM);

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
