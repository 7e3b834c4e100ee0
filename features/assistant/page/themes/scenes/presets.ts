// The scenes that come with Orvane, by the name of their background.

import type { BackgroundSource, BackgroundTheme, PresetBackgroundId } from '../types.ts';

/** What a background takes over from its scene. */
export interface SceneLook {
  style?: BackgroundTheme['style'];
  /** Of a scene made of characters: from dark to bright. */
  ramp?: string;
  chars: string;
}

export const PRESET_SCENES: { readonly [Id in PresetBackgroundId]?: SceneLook } = {};

/** Null when there is no such scene. */
export function presetSource(_id: PresetBackgroundId): BackgroundSource | null {
  return null;
}
