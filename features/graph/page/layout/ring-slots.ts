// Places along a ring of lanes. Each item asks for a place worked out from its key, so that it keeps
// it while others come and go.

import { compareIds } from '#base/common/compare-ids.ts';
import type { BeltPolicy } from '../constants.ts';
import { hashFraction } from './geometry.ts';

export interface RingItem {
  key: string;
  /** In slots. */
  width: number;
}

export interface RingSlots {
  lanes: number;
  /** Slots of each lane. */
  slots: number;
  /** By item: its lane and the angle of its middle. */
  places: Map<string, { lane: number; angle: number }>;
}

export function allocateRingSlots(
  items: readonly RingItem[],
  radius: number,
  { slot, maxLoad }: BeltPolicy,
): RingSlots {
  const slots = Math.max(8, Math.floor((2 * Math.PI * radius) / slot));
  const needed = items.reduce((sum, { width }) => sum + width, 0);
  const lanes = Math.max(1, Math.ceil(needed / (slots * maxLoad)));
  const taken = new Uint8Array(lanes * slots);
  /** The cell i places further along the same lane. */
  const along = (cell: number, i: number) => cell - (cell % slots) + ((cell + i) % slots);
  const isFree = (cell: number, width: number) => {
    for (let i = 0; i < width; i++) if (taken[along(cell, i)]) return false;
    return true;
  };

  const places = new Map<string, { lane: number; angle: number }>();
  for (const { key, width } of items.toSorted(
    (a, b) => b.width - a.width || compareIds(a.key, b.key),
  )) {
    const lane = Math.min(lanes - 1, Math.floor(hashFraction(key, 'lane') * lanes));
    const wished = lane * slots + Math.floor(hashFraction(key, 'slot') * slots);
    let cell = wished;
    for (let tries = 1; tries < taken.length && !isFree(cell, width); tries++) {
      cell = (wished + tries) % taken.length;
    }
    if (!isFree(cell, width)) cell = wished; // the ring is full: two things share a place
    for (let i = 0; i < width; i++) taken[along(cell, i)] = 1;
    places.set(key, {
      lane: Math.floor(cell / slots),
      angle: (((cell % slots) + width / 2) * 2 * Math.PI) / slots,
    });
  }
  return { lanes, slots, places };
}
