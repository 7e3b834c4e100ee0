// Questions in Russian, Chinese and all other scripts of which the plain search knows no word.

import { holdsOtherScript } from '#base/common/prose/letters.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { QueryContextHit } from '#features/search/common/types.ts';
import { provenanceFrontmatter, resolveProvenance } from '#vault/common/header/provenance.ts';

/** What the plain search found, behind the notes that hold the words of the question in their own script. */
export async function withOtherScripts(
  question: string,
  hits: readonly QueryContextHit[],
  most: number,
): Promise<readonly QueryContextHit[]> {
  if (!holdsOtherScript(question)) return hits;
  const found = (await getOrvane()?.vault?.findTyped?.(question)) ?? [];
  const others = found.map(({ path, content }, at) => {
    const { origin, role } = resolveProvenance(path, provenanceFrontmatter(content));
    return { path, content, score: found.length - at, provenance: { origin, role } };
  });
  const known = new Set(others.map(({ path }) => path));
  return [...others, ...hits.filter(({ path }) => !known.has(path))].slice(0, most);
}
