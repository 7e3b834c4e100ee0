// What an islet is called: its folder, the concept that its notes share, or its best linked note.

import { compareIds } from '#base/common/compare-ids.ts';
import { plainSlug } from '#base/common/prose/letters.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import { byDegree } from './graph.ts';
import type { Islet, IsletContext, IsletGroup } from './islet-context.ts';
import { isConceptPage } from './weights.ts';

/**
 * Takes the first name that isn't empty: the folder's, then the shared concept's, then the title
 * of the hub. The result keeps the order of `groups`, so an islet and its order in the plan share
 * an index.
 */
export function nameIslets(context: IsletContext, groups: readonly IsletGroup[]): Islet[] {
  const titleOf = (id: string) => context.sources.titles.get(id) ?? noteBaseName(id);
  return groups.map(({ key, hubId, ids }) => {
    const domains = [...Map.groupBy(ids, (id) => context.domainOf.get(id))]
      .flatMap(([part, { length }]) => (part ? [{ ...part, length }] : []))
      .sort((a, b) => b.length - a.length || compareIds(a.key, b.key));
    const own = domains.find((domain) => domain.key === key);
    // In folder mode a key may be that of a domain, whose label then stands in for it. Notes of no
    // domain share the empty key, which falls through to the concept name.
    const folder = context.folderMode ? (own?.label ?? key) : '';
    const name = folder || conceptName(ids, context, titleOf) || titleOf(hubId);
    const isNamesake = (id: string) =>
      titleOf(id).trim().toLowerCase() === name.trim().toLowerCase();
    const keyIds = ids
      .toSorted(byDegree(context.degree))
      .filter((id) => !isNamesake(id))
      .slice(0, 2);
    const source = context.folderMode ? 'folder' : context.graph.mode;
    const largest = domains.map(({ label }) => label).filter((label) => label !== name);
    // Domains of 6 and 4 notes make an islet of one domain, since 6 > 5; with 5 and 5 neither has
    // more than half, so `largest` is set.
    const isOne = !domains[0] || domains[0].length > ids.length / 2;
    return {
      key,
      name,
      ids,
      hubId,
      keyIds,
      source,
      ...(!isOne && { largest: largest.slice(0, 2) }),
    };
  });
}

/** The concept page to which most notes of the islet are linked, at least two. */
function conceptName(
  ids: readonly string[],
  { adjacency, members }: IsletContext,
  titleOf: (id: string) => string,
): string | null {
  const citations = new Map<string, number>();
  for (const id of ids) {
    for (const page of adjacency.get(id) ?? []) {
      // A concept page that is itself a note of the domain doesn't count.
      if (!isConceptPage(page) || members.has(page)) continue;
      citations.set(page, (citations.get(page) ?? 0) + 1);
    }
  }
  const [best] = [...citations].sort((a, b) => b[1] - a[1] || compareIds(a[0], b[0]));
  if (!best || best[1] < 2) return null;
  const slug = noteBaseName(best[0]);
  // A note whose title yields the same slug lends its own spelling; without one, `deep-sea`
  // becomes "Deep sea".
  const titled = ids.map(titleOf).find((title) => conceptSlug(title) === slug);
  if (titled !== undefined) return titled;
  const words = slug.replaceAll('-', ' ');
  return words.charAt(0).toUpperCase() + words.slice(1);
}

/** The file name of the concept page for a title. */
function conceptSlug(title: string): string {
  const words = plainSlug(title);
  // The cut at 64 characters can end on a hyphen, which is dropped. A title that leaves nothing
  // becomes `page`.
  return words.slice(0, 64).replace(/-$/, '') || 'page';
}
