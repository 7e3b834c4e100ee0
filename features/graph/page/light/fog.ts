// How much air lies between the camera and the notes: the user's choice, thinned in large universes.

import type { FogExp2, Scene } from 'three';
import { SCENE_CONSTANTS } from '../constants.ts';

/** 0 takes the fog away, 2 doubles it; what is no number counts as 1. */
export function setFogMultiplier(scene: Scene, value: number): void {
  scene.userData.fogMul = Number.isFinite(value) ? Math.min(2, Math.max(0, value)) : 1;
  updateFog(scene);
}

/** Follows the size of the universe; what is not above 0 counts as 1. */
export function setFogScale(scene: Scene, value: number): void {
  scene.userData.fogScale = Number.isFinite(value) && value > 0 ? value : 1;
  updateFog(scene);
}

export function updateFog({ fog, userData: { fogMul = 1, fogScale = 1 } }: Scene): void {
  if (fog) (fog as FogExp2).density = SCENE_CONSTANTS.FOG_DENSITY * fogMul * fogScale;
}
