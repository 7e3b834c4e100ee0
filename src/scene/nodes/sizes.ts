// How large a note is: by its links in the whole vault, or by its rank in its domain.

import { SCENE_CONSTANTS } from '../constants.ts';
import type { NoteNode } from './note-node.ts';

const LEAST_SIZE = 2;
const MOST_SIZE = 6.5;
const HUB_SHARE = 0.18;
const LEAST_HUB_LINKS = 5;

export interface NoteSizes {
  sizeFor(connections?: number): number;
  /** A note with this many links or more is a hub. */
  hubCut: number;
}

export function measureNotes(nodes: readonly { connections?: number }[]): NoteSizes {
  const links = nodes.map(({ connections = 0 }) => connections).sort((a, b) => b - a);
  const unit = Math.log((links[0] ?? 0) + 1) || 1;
  return {
    sizeFor: (connections = 0) =>
      LEAST_SIZE + (Math.log(connections + 1) / unit) * (MOST_SIZE - LEAST_SIZE),
    hubCut: Math.max(LEAST_HUB_LINKS, links[Math.floor(HUB_SHARE * links.length)] ?? 0),
  };
}

/** A note without a tier goes back to the size that its links give it. */
export function applySizeTiers(
  tiers: ReadonlyMap<string, number> | undefined,
  notes: Iterable<NoteNode>,
): void {
  for (const { userData, scale } of notes) {
    const tier = tiers?.get(userData.id);
    if (tier === userData.sizeTier) continue;
    userData.untieredSize ??= userData.baseSize;
    const size = tier ? SCENE_CONSTANTS.TIER_SIZES[tier - 1]! : userData.untieredSize;
    userData.baseSize = size;
    userData.targetScale = size;
    scale.setScalar(size);
    if (tier) userData.sizeTier = tier;
    else {
      delete userData.sizeTier;
      delete userData.untieredSize;
    }
  }
}
