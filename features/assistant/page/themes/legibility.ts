// Keeps the conversation readable: behind its column the cells fade, and none of them comes near the
// colour of the text.

import { BLACK, mixShade, relativeLuminance, TRANSPARENT, WHITE } from './colour.ts';
import type { ColumnSpan } from './types.ts';

/** Colours are at most (`cap`) or at least (`floor`) as light as the limit. */
export interface Guard {
  mode: 'cap' | 'floor';
  limit: number;
}

/** The guard at which text of this luminance stands out by the contrast `ratio`. */
export function legibilityGuard(textLuminance: number, ratio: number): Guard {
  return textLuminance > 0.179
    ? { mode: 'cap', limit: Math.max(0, (textLuminance + 0.05) / ratio - 0.05) }
    : { mode: 'floor', limit: Math.min(1, ratio * (textLuminance + 0.05) - 0.05) };
}

export function enforceGuard(colour: number, { mode, limit }: Guard): number {
  const shade = mode === 'cap' ? BLACK : WHITE;
  const isSafe = (candidate: number) =>
    mode === 'cap' ? relativeLuminance(candidate) <= limit : relativeLuminance(candidate) >= limit;
  if (colour === TRANSPARENT || isSafe(colour)) return colour;
  let tooLittle = 0;
  let enough = 1;
  for (let round = 0; round < 12; round++) {
    const share = (tooLittle + enough) / 2;
    if (isSafe(mixShade(colour, shade, share))) enough = share;
    else tooLittle = share;
  }
  return mixShade(colour, shade, enough);
}

/** How strongly a column is guarded, from 0 to `BAND_LEVELS`. */
export const BAND_LEVELS = 4;

/** What is left of each column's opacity; null when there is no conversation to spare. */
export function bandFactors(
  cols: number,
  cellWidth: number,
  span: ColumnSpan | null,
): Float32Array | null {
  if (!span || cols === 0) return null;
  const factors = new Float32Array(cols);
  if (span.x1 - span.x0 >= 0.8 * cols * cellWidth) return factors.fill(0.6);
  return factors.map((_, col) => {
    const centre = (col + 0.5) * cellWidth;
    const depth = Math.min(centre - span.x0, span.x1 - centre) / cellWidth;
    return 1 - 0.58 * Math.min(1, Math.max(0, (depth + 1.5) / 3));
  });
}

export function bandLevels(factors: Float32Array): Uint8Array {
  const least = factors.reduce((a, b) => Math.min(a, b), 1);
  const levels = new Uint8Array(factors.length);
  if (least >= 0.999) return levels;
  return levels.map((_, col) => Math.round(((1 - factors[col]!) / (1 - least)) * BAND_LEVELS));
}

/** The guard of a column at this level: at 0 everything is allowed. */
export function guardAtLevel({ mode, limit }: Guard, level: number): Guard {
  const strength = level / BAND_LEVELS;
  return { mode, limit: mode === 'cap' ? 1 - (1 - limit) * strength : limit * strength };
}
