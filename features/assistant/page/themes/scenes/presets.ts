// The scenes that come with the application.

import type { BackgroundSource, PresetBackgroundId } from '../types.ts';
import { createSceneSource, type SceneDescriptor } from './kit.ts';
import { ORB } from './orb.ts';

export const PRESET_SCENES: Partial<Record<PresetBackgroundId, SceneDescriptor>> = { orb: ORB };

export function presetSource(id: PresetBackgroundId): BackgroundSource | null {
  const scene = PRESET_SCENES[id];
  return scene ? createSceneSource(scene) : null;
}
