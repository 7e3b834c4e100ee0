// The scenes that come with the application.

import type { BackgroundSource, PresetBackgroundId } from '../types.ts';
import { ARMILLARY } from './armillary.ts';
import { CONSTELLATION } from './constellation.ts';
import { GARDEN } from './garden.ts';
import { INK } from './ink.ts';
import { createSceneSource, type SceneDescriptor } from './kit.ts';
import { LAKE } from './lake.ts';
import { LIBRARY } from './library.ts';
import { MEADOW } from './meadow.ts';
import { ORB } from './orb.ts';
import { PALACE } from './palace.ts';
import { TENSIONS } from './tensions.ts';
import { TOKYO } from './tokyo.ts';

/**
 * The `Record` type demands a scene for every `PresetBackgroundId`, so a new id without an entry
 * here does not compile. The keys are also the list that the scene tests run through.
 */
export const PRESET_SCENES: Readonly<Record<PresetBackgroundId, SceneDescriptor>> = {
  orb: ORB,
  constellation: CONSTELLATION,
  armillary: ARMILLARY,
  palace: PALACE,
  library: LIBRARY,
  ink: INK,
  garden: GARDEN,
  tensions: TENSIONS,
  tokyo: TOKYO,
  lake: LAKE,
  meadow: MEADOW,
};

/**
 * Nothing is kept here: each call asks `createSceneSource` for a source, so callers with the same
 * id do not share one through this function.
 */
export function presetSource(id: PresetBackgroundId): BackgroundSource {
  return createSceneSource(PRESET_SCENES[id]);
}
