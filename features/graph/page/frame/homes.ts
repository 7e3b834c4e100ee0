// Where every note belongs at the moment: between the free layout and the planetary one, or on the
// heat terrain.

import type { Vector3 } from 'three';
import type { NoteNode } from '../nodes/note-node.ts';
import type { GraphViewState } from '../view-state.ts';

export function blendHomes(notes: readonly NoteNode[], layoutT: number, terrT: number): void {
  for (const { userData } of notes) {
    const { home, forceHome, structuredHome, terrainY } = userData;
    home.lerpVectors(forceHome, structuredHome, layoutT);
    if (terrT <= 0.001) continue;
    // The terrain lays the free layout flat: its height becomes depth.
    home.y += (terrainY - home.y) * terrT;
    home.z += (-forceHome.y - home.z) * terrT;
  }
}

/** Where a note rests, or will when the layout that was asked for is there. */
export function restingPlace(
  { userData: { home, forceHome, structuredHome } }: NoteNode,
  { layoutMode, layoutT }: Pick<GraphViewState, 'layoutMode' | 'layoutT'>,
): Vector3 {
  const [goal, place] = layoutMode === 'force' ? [0, forceHome] : [1, structuredHome];
  return layoutT === goal ? home : place;
}

/**
 * Brings notes to their homes, or round the chosen note. Answers whether all that are not on an orbit
 * are at home.
 */
export function moveNotes(notes: readonly NoteNode[], dt: number, isStill: boolean): boolean {
  const toOrbit = 1 - 0.015 ** dt;
  const toHome = 1 - 0.01 ** dt;
  let isHome = true;
  for (const { position, userData } of notes) {
    const { home, orbit } = userData;
    if (orbit) {
      const { center, u, v, radius } = orbit;
      if (!isStill) orbit.angle += orbit.speed * orbit.dir * dt;
      orbit.blend += (1 - orbit.blend) * toOrbit;
      const [cos, sin] = [Math.cos(orbit.angle) * radius, Math.sin(orbit.angle) * radius];
      position.x = home.x + (center.x + cos * u.x + sin * v.x - home.x) * orbit.blend;
      position.y = home.y + (center.y + cos * u.y + sin * v.y - home.y) * orbit.blend;
      position.z = home.z + (center.z + cos * u.z + sin * v.z - home.z) * orbit.blend;
    } else if (!position.equals(home)) {
      position.lerp(home, toHome);
      if (position.distanceToSquared(home) < 0.01) position.copy(home);
      else isHome = false;
    }
  }
  return isHome;
}
