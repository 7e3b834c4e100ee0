// The colour of each region: the largest take the first hues, and keep theirs from then on.

import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { DEFAULT_NODE_COLOR } from '#vault/page/color-groups.ts';
import type { Ink } from '../light/inks.ts';

/** In degrees, far apart at the beginning of the list. */
const HUES = [288, 232, 58, 158, 8, 195, 92, 262, 325, 40, 130] as const;

/** A place in the list of hues for each key; `kept` are those of before. */
function assignHues(
  keys: readonly string[],
  kept: ReadonlyMap<string, number>,
): Map<string, number> {
  const uses = HUES.map(() => 0);
  const hues = new Map<string, number>();
  for (const key of keys) {
    const hue = kept.get(key);
    if (hue === undefined || !(hue in uses)) continue;
    hues.set(key, hue);
    uses[hue]!++;
  }
  for (const key of keys) {
    if (hues.has(key)) continue;
    const hue = uses.indexOf(Math.min(...uses));
    hues.set(key, hue);
    uses[hue]!++;
  }
  return hues;
}

/** The ink of each region, the same on every start. `keys` with the largest region first. */
export function regionInks(keys: readonly string[]): Map<string, Ink> {
  const stored: unknown = readStoredJson('REGION_HUES', {});
  const kept = new Map(Object.entries(stored ?? {}) as [string, number][]);
  const hues = assignHues(keys, kept);
  writeStoredJson('REGION_HUES', Object.fromEntries(hues));
  return new Map(
    [...hues].map(([key, hue]) => [
      key,
      { dark: `oklch(0.74 0.12 ${HUES[hue]})`, light: `oklch(0.53 0.12 ${HUES[hue]})` },
    ]),
  );
}

/** A colour that the user chose, as light as the theme needs it. */
export function chosenInk(color: number): Ink {
  const hex = `#${color.toString(16).padStart(6, '0')}`;
  return {
    dark: `oklch(from ${hex} max(l, 0.66) c h)`,
    light: `oklch(from ${hex} min(l, 0.58) c h)`,
  };
}

/** Where the user gave most notes a colour, the most common one. */
export function commonColor(colors: readonly number[]): number | undefined {
  const counts = new Map<number, number>();
  for (const color of colors) counts.set(color, (counts.get(color) ?? 0) + 1);
  const left = counts.get(DEFAULT_NODE_COLOR) ?? 0;
  if (left * 2 >= colors.length) return undefined;
  counts.delete(DEFAULT_NODE_COLOR);
  return [...counts].reduce((most, next) => (next[1] > most[1] ? next : most))[0];
}
