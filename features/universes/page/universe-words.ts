// Words and places as the lists of universes show them, safe inside markup.

import { escapeHtml } from '#base/common/escape-html.ts';
import { ellipsizeMiddle, shortenHomePath } from '#base/common/path-display.ts';
import { isMacPlatform } from '#base/common/shortcuts.ts';
import { translate } from '#base/page/i18n.ts';
import type { TextValues } from '#contract/texts/lookup.ts';

export function say(key: string, values?: TextValues): string {
  return escapeHtml(translate(key, values));
}

/** The key of a text that names the Finder, or of its twin for systems without one. */
export function revealKey(key: string): string {
  return isMacPlatform() ? key : `${key}Elsewhere`;
}

export function placeOf(path: string, universesDir: string, length?: number): string {
  return escapeHtml(ellipsizeMiddle(shortenHomePath(path, universesDir), length));
}

/** The folder in which new universes are made. */
export function universesPlace(universesDir: string): string {
  return shortenHomePath(universesDir, universesDir) || '~/Documents/ORVANE';
}
