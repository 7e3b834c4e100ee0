// The first sentence of a note, as cards show it.

import { cutText } from '#base/common/prose/cuts.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';

/** Empty for a note of headings, quotations and code alone. */
export function firstSentenceExcerpt(text: string | null | undefined, most = 120): string {
  let isCode = false;
  for (const source of frontmatterBody(text ?? '').split(/\r?\n/)) {
    const line = source.trim();
    if (line.startsWith('```')) isCode = !isCode;
    else if (!isCode && line !== '' && !/^(?:#+\s|!\[|\||>)/.test(line)) {
      const sentence = /^.{1,200}?[.!?…](?=\s|$)/.exec(line)?.[0] ?? line;
      return sentence.length > most ? `${cutText(sentence, most - 1).trimEnd()}…` : sentence;
    }
  }
  return '';
}
