// Models write the names of notes nearly right: "Décision - arrêter le café", with another dash.

import { foldForMatch } from '#base/common/prose/fold.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { linkNameOf } from '#vault/page/link-names.ts';

/** Code, or `[[Thé`, or `[Thé]` where it is no link to an address, no callout and no place in a list. */
const LINK =
  /```[\s\S]*?(?:```|$)|`[^`\n]+`|\[\[([^\]\n|#]+)|(?<![\p{L}\p{N}[\\!])\[([^![\]\n][^[\]\n]{2,})\](?![[\](:])/gu;

/** Links to notes that the model was given get their exact names, so that they lead there. */
export function withExactLinks(answer: string, paths: Iterable<string>): string {
  const names = new Map<string, Set<string>>();
  for (const path of paths) {
    const key = lettersOf(basenameTitle(path));
    if (key === '') continue; // "💡" would be meant by "[...]"
    names.set(key, (names.get(key) ?? new Set()).add(linkNameOf(path)));
  }
  return answer.replace(LINK, (link, written?: string, single?: string, at = 0) => {
    if (written === undefined && single === undefined) return link; // code
    const name = basenameTitle((written ?? single ?? '').trim());
    const [title, ...others] = names.get(lettersOf(name)) ?? [];
    if (title === undefined || others.length > 0) return link;
    if (single !== undefined) return `[[${withLabel(title)}]]`;
    const isClear = written!.includes('/') || plain(title) === plain(name);
    const isBare = answer[at + link.length] === ']';
    return isClear ? link : `[[${isBare ? withLabel(title) : title}`;
  });
}

/** The folder tells two notes of one name apart, but is no part of a sentence. */
function withLabel(title: string): string {
  return title.includes('/') ? `${title}|${basenameTitle(title)}` : title;
}

function plain(title: string): string {
  return foldForMatch(title).replace(/\s+/g, ' ').trim();
}

function lettersOf(title: string): string {
  return (plain(title).match(/[\p{L}\p{N}]+/gu) ?? []).join(' ');
}
