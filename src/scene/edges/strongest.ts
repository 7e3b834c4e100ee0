// Of more links than anyone can tell apart, those that matter most.

import type { GraphEdge } from '../../../common/graph/types.ts';
import type { GraphScene } from '../graph-scene.ts';

/** At most `most` links: those between the best linked notes. */
export function strongestLinks(
  { links, nodeById }: Pick<GraphScene, 'links' | 'nodeById'>,
  most: number,
): readonly GraphEdge[] {
  if (links.length <= most) return links;
  const countOf = (id: string) => nodeById.get(id)?.connections ?? 0;
  const weights = Float64Array.from(links, ({ source, target }) =>
    Math.min(countOf(source), countOf(target)),
  );
  const least = weights.toSorted()[links.length - most]!;
  return links.filter((_, i) => weights[i]! >= least).slice(0, most);
}
