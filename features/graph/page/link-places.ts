// Links by the places of their notes in a list: what layouts reckon with.

import { createSlices } from '#base/page/slices.ts';
import type { GraphEdge } from '../common/types.ts';

/** Links that are looked up in one go. */
const PORTION = 1000;

/**
 * Two places for each link between notes of `placeOf`. Found in slices: the page has better things to do
 * than to look up tens of thousands.
 */
export async function linkPlaces(
  edges: Iterable<GraphEdge>,
  placeOf: ReadonlyMap<string, number>,
): Promise<Uint32Array<ArrayBuffer>> {
  const breathe = createSlices();
  const places: number[] = [];
  let met = 0;
  for (const { source, target } of edges) {
    const [from, to] = [placeOf.get(source), placeOf.get(target)];
    if (from !== undefined && to !== undefined) places.push(from, to);
    if (++met % PORTION === 0) await breathe();
  }
  return Uint32Array.from(places);
}
