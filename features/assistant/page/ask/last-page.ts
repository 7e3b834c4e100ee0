// The page that a conversation has made, and whether a request means it or another one.

import { foldForMatch } from '#base/common/prose/fold.ts';
import type { ChatMessage } from '#vault/common/chat-note.ts';
import { MORE_OR_LESS } from '../request/follow-up.ts';
import { asksForNote, isPageEditRequest } from '../request/wants.ts';
import { PAGE_SLUG_RE } from '../studio/artifacts.ts';

const ANOTHER_PAGE =
  /\b(?:new|another|nouvelle|nouveau|autre|nueva|nuevo|otra|otro)\s+(?:page|site|website|webpage|pagina)\b/;
/** "Make a page on tea", but not "make the page darker" or "add a page title". */
const A_PAGE =
  /\b(?:an?|une|una)\s+(?:[a-z-]+\s+)?(?:page|website|site)\b(?!\s+(?:title|header|footer|background))/;

const CHANGES_IT = new RegExp(
  `^(?:${[
    '(?:rends|fais|raccourcis|rallonge|simplifie|traduis|agrandis|corrige|ameliore|eclaircis|assombris)-(?:la|le)',
    '(?:make|shorten|simplify|translate|improve|fix) it',
    '(?:hazla|acortala|traducela|mejorala|simplificala)',
    '(?:mets|change|put|make|pon|cambia) (?:le texte|the text|el texto)',
    `${MORE_OR_LESS}\\W*$`,
  ].join('|')})(?![a-z])`,
);

/** "Fais-la plus courte" or "shorter", right below a page that was made: the page is meant. */
export function meansPageAbove(message: string, history: readonly ChatMessage[]): boolean {
  const isChange = CHANGES_IT.test(foldForMatch(message).trim()) && !asksForNote(message);
  return isChange && history.at(-1)?.kind === 'page';
}

export function lastPageSlug(history: readonly ChatMessage[]): string | null {
  for (const { kind, artifact } of history.toReversed()) {
    if (kind !== 'page' || !artifact || !('slug' in artifact)) continue;
    if (PAGE_SLUG_RE.test(artifact.slug)) return artifact.slug;
  }
  return null;
}

/** "Crée une page sur X" never rewrites the page that the conversation has made. */
export function startsNewPage(message: string): boolean {
  return wantsNewPage(message) || A_PAGE.test(foldForMatch(message)) || !isPageEditRequest(message);
}

/** "/page nouvelle…", "another page…". */
function wantsNewPage(request: string): boolean {
  const folded = foldForMatch(request).trim();
  return /^\/page\s+(?:new|nouvelle|nueva)\b/.test(folded) || ANOTHER_PAGE.test(folded);
}
