// What the thread of drawings does. Only it loads the library.

import { fileURLToPath } from 'node:url';
import { Resvg } from '@resvg/resvg-js';

// Free fonts that come with the reader of PDF files: texts look the same on every computer.
const FONTS = new URL('standard_fonts/', import.meta.resolve('pdfjs-dist/package.json'));
const fontFiles = ['Regular', 'Bold'].map((style) =>
  fileURLToPath(new URL(`LiberationSans-${style}.ttf`, FONTS)),
);
const family = 'Liberation Sans';
const LONGEST_SIDE = 3000;
/** Letters that these fonts lack. Reading all fonts of the computer takes a while. */
const OTHER_LETTERS = /[^\0-\u052f\u1e00-\u22ff]/;

export function drawSvg(svg: string, scale: number): Uint8Array {
  return open(svg, scale).render().asPng();
}

/** With its width in the note, where it is drawn finer than that; null for what has no fair size. */
export function drawPicture(
  svg: string,
  finest: number,
): { bytes: Uint8Array; width: number } | null {
  const { width, height } = open(svg, 1);
  const side = Math.max(width, height);
  if (!(side > 0)) return null;
  const scale = Math.min(finest, LONGEST_SIDE / side);
  return { bytes: drawSvg(svg, scale), width: Math.round(width) };
}

function open(svg: string, scale: number): Resvg {
  const loadSystemFonts = OTHER_LETTERS.test(svg);
  return new Resvg(svg, {
    fitTo: { mode: 'zoom', value: scale },
    font: { fontFiles, loadSystemFonts, defaultFontFamily: family, sansSerifFamily: family },
  });
}
