// Markdown as notes use it. Fenced code and HTML are not parsed any further: whoever draws them
// reads them on its own.

import {
  commonmarkLanguage,
  deleteMarkupBackward,
  insertNewlineContinueMarkupCommand,
} from '@codemirror/lang-markdown';
import { Language, LanguageSupport } from '@codemirror/language';
import { Prec } from '@codemirror/state';
import { keymap } from '@codemirror/view';
import { GFM, type MarkdownParser } from '@lezer/markdown';

export const noteLanguage = new Language(
  commonmarkLanguage.data,
  (commonmarkLanguage.parser as MarkdownParser).configure(GFM),
  [],
  'markdown',
);

/** With the keys that continue lists and quotes; on an empty item, Enter ends its list. */
export const noteMarkdown = new LanguageSupport(
  noteLanguage,
  Prec.high(
    keymap.of([
      { key: 'Enter', run: insertNewlineContinueMarkupCommand({ nonTightLists: false }) },
      { key: 'Backspace', run: deleteMarkupBackward },
    ]),
  ),
);
