// Colours as one number each: red, green, blue and alpha from the top byte down. A scene handles
// thousands of them a frame.

import { createMemo } from './memo.ts';

/** An empty cell: never drawn, and no operation makes a colour of it. */
export const TRANSPARENT = 0;
export const WHITE = 0xffffffff;
export const BLACK = 0x000000ff;

const parsedTexts = new Map<string, number>();
const cssTexts = createMemo<number, string>();

/** Three, six or eight hex digits; `TRANSPARENT` for anything else. */
export function parseHexColour(text: string): number {
  let colour = parsedTexts.get(text);
  if (colour === undefined) {
    colour = readHex(text);
    parsedTexts.set(text, colour);
  }
  return colour;
}

function readHex(text: string): number {
  const digits = /^#?([\da-f]{3}|[\da-f]{6}|[\da-f]{8})$/i.exec(text)?.[1];
  if (digits === undefined) return TRANSPARENT;
  const full = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  return Number.parseInt(full.padEnd(8, 'f'), 16);
}

export function packRgba(red: number, green: number, blue: number, alpha = 255): number {
  return ((byte(red) << 24) | (byte(green) << 16) | (byte(blue) << 8) | byte(alpha)) >>> 0;
}

function byte(value: number): number {
  return Math.min(255, Math.max(0, Math.round(value)));
}

export const redOf = (colour: number) => colour >>> 24;
export const greenOf = (colour: number) => (colour >>> 16) & 255;
export const blueOf = (colour: number) => (colour >>> 8) & 255;
export const alphaOf = (colour: number) => colour & 255;

export function withAlpha(colour: number, alpha: number): number {
  return colour === TRANSPARENT ? colour : withAlphaByte(colour, byte(alpha * 255));
}

export function withAlphaByte(colour: number, alpha: number): number {
  return ((colour & 0xffffff00) | alpha) >>> 0;
}

export function mixColour(from: number, to: number, share: number): number {
  if (share <= 0) return from;
  if (share >= 1) return to;
  const mixed = (a: number, b: number) => a + (b - a) * share;
  return packRgba(
    mixed(redOf(from), redOf(to)),
    mixed(greenOf(from), greenOf(to)),
    mixed(blueOf(from), blueOf(to)),
    mixed(alphaOf(from), alphaOf(to)),
  );
}

/** Mixes towards black or white; the colour stays as translucent as it was. */
export function mixShade(colour: number, shade: number, share: number): number {
  return mixColour(colour, withAlphaByte(shade, alphaOf(colour)), share);
}

/** How bright it looks at a glance, from 0 to 1. */
export function colourLuma(colour: number): number {
  return (0.2126 * redOf(colour) + 0.7152 * greenOf(colour) + 0.0722 * blueOf(colour)) / 255;
}

const LINEAR = Float64Array.from({ length: 256 }, (_, value) => {
  const x = value / 255;
  return x <= 0.04045 ? x / 12.92 : ((x + 0.055) / 1.055) ** 2.4;
});

/** The light it gives off, from 0 to 1: contrast ratios are made of it. */
export function relativeLuminance(colour: number): number {
  return (
    0.2126 * LINEAR[redOf(colour)]! +
    0.7152 * LINEAR[greenOf(colour)]! +
    0.0722 * LINEAR[blueOf(colour)]!
  );
}

export function cssRgba(colour: number): string {
  return cssTexts.get(colour, writeCss);
}

function writeCss(colour: number): string {
  const alpha = (alphaOf(colour) / 255).toFixed(3);
  return `rgba(${redOf(colour)},${greenOf(colour)},${blueOf(colour)},${alpha})`;
}
