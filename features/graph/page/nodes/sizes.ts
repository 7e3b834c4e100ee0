// How large a note is: by its links in the whole vault, or by its rank in its domain.

import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { NodeRoleIndex } from '../node-roles.ts';
import { BASE_EMISSIVE, HUB_EMISSIVE, type NoteNode } from './note-node.ts';

const { TIER_SIZES } = SCENE_CONSTANTS;
const LEAST_SIZE = 2;
const MOST_SIZE = 6.5;
const HUB_SHARE = 0.18;
const LEAST_HUB_LINKS = 5;

export interface NoteSizes {
  sizeFor(connections?: number): number;
  /** A note with this many links or more is a hub. */
  hubCut: number;
}

/** Indexes lead to everything: they are no measure for the others. */
export function measureNotes(nodes: readonly { id: string; connections?: number }[]): NoteSizes {
  const links = nodes
    .filter(({ id }) => !isIndexInfra(id))
    .map(({ connections = 0 }) => connections)
    .sort((a, b) => b - a);
  const unit = Math.log((links[0] ?? 0) + 1) || 1;
  return {
    sizeFor: (connections = 0) =>
      LEAST_SIZE + Math.min(1, Math.log(connections + 1) / unit) * (MOST_SIZE - LEAST_SIZE),
    hubCut: Math.max(LEAST_HUB_LINKS, links[Math.floor(HUB_SHARE * links.length)] ?? 0),
  };
}

/**
 * Sizes and light of all notes: a note with a tier has the size of its tier, any other that of its
 * links. Notes that hold the vault together are larger, archived ones dimmer.
 */
export function sizeNotes(
  notes: Iterable<NoteNode>,
  { sizeFor, hubCut }: NoteSizes,
  tierOf: (id: string) => number | undefined,
  roles: Pick<NodeRoleIndex, 'scaleFactor' | 'emissiveFactor'>,
): void {
  for (const { userData } of notes) {
    const { id, node } = userData;
    const links = node.connections ?? 0;
    const tier = tierOf(id);
    const untiered = sizeFor(links) * roles.scaleFactor(id);
    userData.sizeTier = tier || undefined;
    userData.untieredSize = tier ? untiered : undefined;
    userData.baseSize = tier ? TIER_SIZES[tier - 1]! : untiered;
    userData.isHub = links >= hubCut;
    const emissive = userData.isHub ? HUB_EMISSIVE : BASE_EMISSIVE;
    userData.baseEmissive = emissive * roles.emissiveFactor(id);
  }
}
