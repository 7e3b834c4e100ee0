// Settings that hold for everyone, whatever an older file or a page says.

import type { Settings } from '#contract/channels/settings.ts';
import { recordOf } from '../../common/records.ts';

export const FORCED_SETTINGS = Object.freeze({
  semantic: Object.freeze({ enabled: true }),
  privacy: Object.freeze({ semanticIndexEnabled: true }),
  kivo: Object.freeze({ localRouter: true }),
});

/** The document as it is read, saved and announced. */
export function applyForcedSettings(settings: Settings): Settings {
  const groups = Object.entries(FORCED_SETTINGS).map(([group, forced]) => [
    group,
    { ...recordOf(settings[group as keyof Settings]), ...forced },
  ]);
  return { ...settings, ...Object.fromEntries(groups) };
}
