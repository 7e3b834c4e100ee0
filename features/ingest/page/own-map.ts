// A map of Orvane's that is to be written anew, unless somebody made it their own.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { Language } from '#contract/texts/languages.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { provenanceFrontmatter, resolveOrigin } from '#vault/common/header/provenance.ts';
import { isMapAsLeft, withMapSign } from '../common/map-sign.ts';
import { GENERATED_MOC_MARKER } from '../common/moc-texts.ts';
import { rewrittenNote } from '../common/rewritten-note.ts';

/** Whether the map at `path` still is what Orvane wrote there. */
export async function isOwnMap(path: string, map: string): Promise<boolean> {
  const origin = resolveOrigin(path, provenanceFrontmatter(map));
  if (origin !== 'ai') return false;
  if (frontmatterBody(map).trim() === '') return true; // written when the author had no notes yet
  if (!map.includes(GENERATED_MOC_MARKER)) return false;
  return isMapAsLeft(map) ?? (await getOrvane()?.vault?.isOwnWork?.(path)) === true;
}

/** What the former map got since, such as accepted links, stays. */
export function finishedMap(map: string, former: string | null, lang: Language): string {
  if (former === null) return withMapSign(map);
  return withMapSign(rewrittenNote(map, { before: former, now: former, lang }));
}
