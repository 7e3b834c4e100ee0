// Why notes that were chosen for a site stay private all the same. Reasons begin small, to follow a path.

import type { Language } from '#contract/texts/languages.ts';
import { fillPlaces } from '#contract/texts/lookup.ts';
import type { HeaderMap } from '#vault/common/header/provenance.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import { keptPrivateFor } from '#vault/common/registry/kept-private.ts';
import { privateNameIn } from '#vault/common/structure/private-notes.ts';
import { KEPT_PRIVATE_TEXTS } from '#vault/texts/kept-private.ts';
import { FINDING_TEXTS } from '../../texts/findings.ts';
import { derivedPath } from './paths.ts';
import type { NoteRecord } from './selection.ts';

/** Without notes that say so themselves, and those that Orvane keeps for itself. */
export function reasonsToStayPrivate(withheld: readonly NoteRecord[], lang: Language) {
  const retold: { path: string; reason: string }[] = [];
  const named: typeof retold = [];
  for (const { path, source, header } of withheld) {
    const byName = derivedPath(path) ? undefined : privateNameReason(path, lang, header);
    const title = keptPrivateFor(source);
    if (byName !== undefined) named.push({ path, reason: byName });
    else if (title !== undefined) retold.push({ path, reason: retoldReason(title, lang) });
  }
  return [...retold, ...named]; // a whole folder must not hide the few that can be allowed
}

export function privateNameReason(
  path: string,
  lang: Language,
  header?: HeaderMap,
): string | undefined {
  const name = privateNameIn(path, header);
  return name && fillPlaces(FINDING_TEXTS['publish.privateName'][lang], { name: withoutMd(name) });
}

/** As the note says it itself. */
function retoldReason(title: string, lang: Language): string {
  const text = fillPlaces(KEPT_PRIVATE_TEXTS['keptPrivate.stays'][lang], { title });
  return text.charAt(0).toLowerCase() + text.slice(1);
}
