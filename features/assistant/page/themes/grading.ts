// One set of colours for every page: scenes name the colours of a dark one, and here they follow the
// theme's tint and contrast and a light page.

import {
  alphaOf,
  BLACK,
  blueOf,
  colourLuma,
  greenOf,
  mixColour,
  mixShade,
  packRgba,
  parseHexColour,
  redOf,
  TRANSPARENT,
  WHITE,
  withAlpha,
  withAlphaByte,
} from './colour.ts';
import type { Backdrop, BackgroundPalette, BackgroundTheme } from './types.ts';

/** What a colour is for: the painted ground, a filled cell or a character. */
export type ColourKind = 'backdrop' | 'tile' | 'ink';
export type ColourMap = (colour: number, kind: ColourKind) => number;

/** `isDay` when the scene has colours of its own for a light page. */
export function createColourMap(
  backdrop: Backdrop,
  { colour: mode, contrast }: Pick<BackgroundTheme, 'colour' | 'contrast'>,
  palette: BackgroundPalette,
  isDay: boolean,
): ColourMap {
  const base = parseHexColour(backdrop.stops[0]?.[1] ?? '#000000');
  const page = parseHexColour(palette.page ?? '') || parseHexColour('#f2f2f0');
  const tint = {
    source: TRANSPARENT,
    accent: parseHexColour(palette.accent) || parseHexColour('#6c6fd4'),
    mono: parseHexColour(palette.mono) || parseHexColour('#9c9ca9'),
  }[mode];

  return (colour, kind) => {
    if (colour === TRANSPARENT) return colour;
    let graded = tint === TRANSPARENT ? colour : tintColour(colour, tint);
    if (kind !== 'backdrop') graded = contrastColour(graded, base, contrast);
    if (isDay) return kind === 'ink' ? dayInkColour(graded) : graded;
    if (palette.light) return lightPageColour(graded, kind, page);
    return kind === 'ink' ? nightInkColour(graded) : graded;
  };
}

/** The tint, as dark or bright as the colour was. */
export function tintColour(colour: number, tint: number): number {
  if (colour === TRANSPARENT) return colour;
  const dark = mixShade(tint, BLACK, 0.7);
  const bright = mixShade(tint, WHITE, 0.55);
  return withAlphaByte(mixColour(dark, bright, colourLuma(colour)), alphaOf(colour));
}

/** Below 1 the colour comes nearer to the base, above 1 it moves away from it. */
export function contrastColour(colour: number, base: number, contrast: number): number {
  if (colour === TRANSPARENT || contrast === 1) return colour;
  if (contrast < 1) return mixShade(colour, base, (1 - contrast) * 0.8);
  const moved = (own: number, from: number) => own + (own - from) * (contrast - 1) * 0.6;
  return packRgba(
    moved(redOf(colour), redOf(base)),
    moved(greenOf(colour), greenOf(base)),
    moved(blueOf(colour), blueOf(base)),
    alphaOf(colour),
  );
}

export function shiftToLuma(colour: number, target: number): number {
  if (colour === TRANSPARENT) return colour;
  const luma = colourLuma(colour);
  if (target < luma) return mixShade(colour, BLACK, (luma - target) / luma);
  return luma < 1 ? mixShade(colour, WHITE, (target - luma) / (1 - luma)) : colour;
}

const LIGHT_PAGE_LUMA = {
  backdrop: { base: 0.95, slope: -0.3 },
  tile: { base: 0.9, slope: -0.74 },
  ink: { base: 0.64, slope: -0.64 },
};

/** Turns a dark page's colour over: what shone becomes dark, and what was dark becomes pale. */
export function lightPageColour(colour: number, kind: ColourKind, page: number): number {
  const { base, slope } = LIGHT_PAGE_LUMA[kind];
  const luma = colourLuma(colour);
  if (kind === 'backdrop') {
    const ground = Math.min(base, colourLuma(page));
    const turned = shiftToLuma(colour, Math.max(0.13, ground + slope * luma));
    return alphaOf(turned) < 255 ? withAlpha(turned, (alphaOf(turned) / 255) * 1.6) : turned;
  }
  const target = Math.max(0.13, base + slope * luma);
  // Turned over whole, a vivid colour would lose what makes it vivid.
  const kept = (Math.min(luma, target + 0.1) - target) * chromaOf(colour) * 0.6;
  return shiftToLuma(colour, target + kept);
}

function chromaOf(colour: number): number {
  const channels = [redOf(colour), greenOf(colour), blueOf(colour)];
  return (Math.max(...channels) - Math.min(...channels)) / 255;
}

/** Characters are thin: on a light page they must be dark, on a dark one bright. */
export function dayInkColour(colour: number): number {
  return colourLuma(colour) > 0.52 ? shiftToLuma(colour, 0.52) : colour;
}

export function nightInkColour(colour: number): number {
  return shiftToLuma(colour, 0.38 + 0.62 * colourLuma(colour));
}

/** A character on a filled cell: there to be noticed, not to be read. */
export function tileGlyphColour(tile: number): number {
  if (tile === TRANSPARENT) return tile;
  const alpha = alphaOf(tile);
  if (alpha < 250) return withAlpha(WHITE, (0.2 * alpha) / 255 + 0.08);
  return colourLuma(tile) > 0.55 ? mixShade(tile, BLACK, 0.34) : mixShade(tile, WHITE, 0.3);
}
