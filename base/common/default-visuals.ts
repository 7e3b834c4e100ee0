// How the universe looks as long as nobody has chosen anything else.

import type { Settings } from '#contract/channels/settings.ts';

/** Stands for the colours of the theme, which are no single ones. */
const THEME_COLOR = '#A03048';

export const DEFAULT_VISUALS: Settings['visuals'] = {
  layerColors: [THEME_COLOR, '#4A78B0', '#5BB088', '#D89048'],
  edgeOpacity: 0.42,
  beaconIntensity: 1,
  autoRotateSpeed: 0,
  fogIntensity: 1,
  tryskColor: THEME_COLOR,
  edgeColor: THEME_COLOR,
};

export function isThemeColor(color: string): boolean {
  return color.toUpperCase() === THEME_COLOR;
}
