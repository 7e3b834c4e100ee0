// Which colour and which character a cell shows, between what a scene asked for and what the page
// bears. Asked thousands of times a frame.

import { cellHash } from './cells.ts';
import { alphaOf, colourLuma, mixShade, TRANSPARENT, WHITE, withAlphaByte } from './colour.ts';
import { type ColourMap, tileGlyphColour } from './grading.ts';
import { BAND_LEVELS, bandLevels, enforceGuard, type Guard, guardAtLevel } from './legibility.ts';
import { createMemo } from './memo.ts';
import type { CellField } from './types.ts';

export interface CellStyle {
  colourMap: ColourMap;
  /** Characters for the cells that a scene leaves open. */
  shimmer: readonly string[];
  /** From dark to bright, the first one a space: cells are characters. Null: cells are tiles. */
  ramp: readonly string[] | null;
  guard: Guard | null;
}

export interface CellFrame {
  field: CellField;
  /** Open characters change when this does. */
  step: number;
  /** What is left of each column's opacity. */
  band: Float32Array | null;
  /** How far each column is lit towards white. */
  sweep: Float32Array | null;
}

// Small variations of a colour are none: they would redraw the cell and fill the caches.
const TILE_BITS = 0xf8f8f8f8;
const CHARACTER_BITS = 0xf0f0f0f0;

/** What is opaque stays so. */
function roundColour(colour: number, bits: number): number {
  return (colour & (alphaOf(colour) === 255 ? bits | 255 : bits)) >>> 0;
}

export type CellLook = ReturnType<typeof createCellLook>;

export function createCellLook({ colourMap, shimmer, ramp, guard }: CellStyle) {
  const kind = ramp ? 'ink' : 'tile';
  const bits = ramp ? CHARACTER_BITS : TILE_BITS;
  const graded = createMemo<number, number>();
  const grade = (raw: number) => colourMap(raw, kind);
  const guards = Array.from({ length: BAND_LEVELS + 1 }, (_, level) => {
    const safe = createMemo<number, number>();
    const own = guard && guardAtLevel(guard, level);
    return (colour: number) =>
      own && level > 0 ? safe.get(colour, (it) => enforceGuard(it, own)) : colour;
  });
  let band: Float32Array | null = null;
  let levels: Uint8Array | null = null;

  const levelOf = (col: number) => levels?.[col] ?? 0;

  return {
    /** Before the first cell of a frame. */
    begin(frame: CellFrame): void {
      if (frame.band === band) return;
      band = frame.band;
      levels = guard && band && bandLevels(band);
    },

    colour(raw: number, col: number, sweep: Float32Array | null): number {
      if (raw === TRANSPARENT) return raw;
      let colour = graded.get(raw, grade);
      const light = sweep?.[col] ?? 0;
      if (light > 0.01) colour = mixShade(colour, WHITE, light);
      const factor = band?.[col] ?? 1;
      if (factor < 0.999) colour = withAlphaByte(colour, Math.round(alphaOf(colour) * factor));
      return guards[levelOf(col)]!(roundColour(colour, bits));
    },

    /** Empty for none. */
    character({ field, step }: CellFrame, cell: number): string {
      const col = cell % field.cols;
      const row = Math.floor(cell / field.cols);
      const own = field.glyphs[field.glyph[cell]! - 1] ?? '';
      if (!ramp && levelOf(col) === BAND_LEVELS) return '';
      if (own !== '' && !(ramp && own === ' ')) return own;
      // Cells have turns of their own, or the whole picture would flicker as one.
      const chance = cellHash(col, row, step + Math.floor(cellHash(row, col, 7) * 9));
      return ramp
        ? rampCharacter(ramp, brightnessOf(field.fill[cell]!, field.day), chance)
        : (shimmer[Math.floor(chance * shimmer.length)] ?? '');
    },

    /** The colour of a character in a cell of this colour. */
    characterColour(colour: number, col: number): number {
      return ramp
        ? colour
        : guards[levelOf(col)]!(roundColour(tileGlyphColour(colour), CHARACTER_BITS));
    },
  };
}

/** On a light page the dark colours are those that stand out. */
function brightnessOf(colour: number, isDay: boolean): number {
  const luma = colourLuma(colour);
  return (isDay ? 1 - luma : luma) * (0.35 + (0.65 * alphaOf(colour)) / 255);
}

function rampCharacter(ramp: readonly string[], brightness: number, chance: number): string {
  const last = ramp.length - 1;
  const level = Math.min(1, brightness ** 0.55 * 1.2);
  const place = Math.round(level * last + (chance - 0.5) * 0.7);
  return ramp[Math.min(last, Math.max(1, place))]!;
}
