// The forces that lay the library's graph out, and their bounds.

import { isNumber, recordOf } from '#base/common/records.ts';

export const LIBRARY_FORCE_SLIDERS = [
  { key: 'center', min: 0, max: 0.006, step: 0.0001, usual: 0 },
  { key: 'charge', min: 200, max: 3000, step: 50, usual: 1800 },
  { key: 'linkDistance', min: 30, max: 320, step: 5, usual: 150 },
  { key: 'linkStrength', min: 0.0005, max: 0.02, step: 0.0005, usual: 0.0012 },
] as const;

type ForceKey = (typeof LIBRARY_FORCE_SLIDERS)[number]['key'];

export type LibraryForces = Record<ForceKey, number>;

/** What was stored, within its bounds; what makes no sense is as usual. */
export function clampLibraryForces(stored: unknown): LibraryForces {
  const values = recordOf(stored);
  const forces = LIBRARY_FORCE_SLIDERS.map(({ key, min, max, usual }) => {
    const value = values[key];
    return [key, isNumber(value) ? Math.min(max, Math.max(min, value)) : usual];
  });
  return Object.fromEntries(forces) as LibraryForces;
}
