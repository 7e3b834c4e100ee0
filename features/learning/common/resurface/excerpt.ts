// The first sentence of a note, as cards show it.

import { cutText } from '#base/common/prose/cuts.ts';
import { withoutOwnSigns } from '#vault/common/header/body.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';

/** Links by what they show: a folder such as "02. Projects" would end a sentence. */
export function linksAsRead(text: string): string {
  return text
    .replace(/\[\[([^[\]|]*)(?:\|([^[\]]*))?\]\]/g, (_link, target: string, shown?: string) =>
      (shown ?? noteBaseName(target)).trim(),
    )
    .replace(/\[([^[\]]+)\]\([^()\s]*\)/g, '$1');
}

/** Empty for a note of headings, quotations and code alone. */
export function firstSentenceExcerpt(text: string | null | undefined, most = 120): string {
  let isCode = false;
  for (const source of withoutOwnSigns(frontmatterBody(text ?? '')).split(/\r?\n/)) {
    const line = source.trim();
    if (line.startsWith('```')) isCode = !isCode;
    else if (!isCode && line !== '' && !/^(?:#+\s|!\[|\||>)/.test(line)) {
      const read = linksAsRead(line.replace(/^(?:[-*+]|\d+[.)])\s+(?:\[[ xX]\]\s+)?/, ''));
      const sentence = /^.{1,200}?[.!?…](?=\s|$)/.exec(read)?.[0] ?? read;
      return sentence.length > most ? `${cutText(sentence, most - 1).trimEnd()}…` : sentence;
    }
  }
  return '';
}
