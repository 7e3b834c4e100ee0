// The universe that this run should have opened and could not find.

import type { MissingUniverse } from './decision.ts';
import { forgetUniverseMarker } from './marker-file.ts';
import { universeKey } from './markers.ts';
import { updateSecondaryVaults } from './recents.ts';

let missing: MissingUniverse | undefined;

export function setMissingUniverse(universe: MissingUniverse | undefined): void {
  missing = universe;
}

export function getMissingUniverse(): MissingUniverse | undefined {
  return missing;
}

/**
 * Takes the lost universe out of the lists, unless it is the `chosen` one: its disk is back then. No
 * file of the vault is touched.
 */
export async function forgetMissingUniverse(chosen: string): Promise<void> {
  if (!missing?.path || universeKey(missing.path) === universeKey(chosen)) return;
  await forgetKnownUniverse(missing.path);
}

/** Takes `path` out of the recents and of the markers. */
export async function forgetKnownUniverse(path: string): Promise<void> {
  const key = universeKey(path);
  updateSecondaryVaults((vaults) => vaults.filter((one) => universeKey(one.absPath) !== key));
  forgetUniverseMarker(path);
}
