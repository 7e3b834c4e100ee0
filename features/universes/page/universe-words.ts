// Words and places as the lists of universes show them, safe inside markup.

import { escapeHtml } from '#base/common/escape-html.ts';
import { ellipsizeMiddle, shortenHomePath } from '#base/common/path-display.ts';
import { translate } from '#base/page/i18n.ts';
import type { TextValues } from '#contract/texts/lookup.ts';

export function say(key: string, values?: TextValues): string {
  return escapeHtml(translate(key, values));
}

export function placeOf(path: string, universesDir: string, length?: number): string {
  return escapeHtml(ellipsizeMiddle(shortenHomePath(path, universesDir), length));
}

/** The folder in which new universes are made. */
export function universesPlace(universesDir: string): string {
  return shortenHomePath(universesDir, universesDir) || '~/Documents/ORVANE';
}
