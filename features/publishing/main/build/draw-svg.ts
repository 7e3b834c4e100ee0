// What the thread of drawings does. Only it loads the library.

import { fileURLToPath } from 'node:url';
import { Resvg } from '@resvg/resvg-js';

// Free fonts that come with the reader of PDF files: texts look the same on every computer.
const FONTS = new URL('standard_fonts/', import.meta.resolve('pdfjs-dist/package.json'));
const fontFiles = ['Regular', 'Bold'].map((style) =>
  fileURLToPath(new URL(`LiberationSans-${style}.ttf`, FONTS)),
);
const family = 'Liberation Sans';
/** Letters that these fonts lack. Reading all fonts of the computer takes a while. */
const OTHER_LETTERS = /[^\0-\u052f\u1e00-\u22ff]/;

export function drawSvg(svg: string, scale: number): Uint8Array {
  const loadSystemFonts = OTHER_LETTERS.test(svg);
  const drawing = new Resvg(svg, {
    fitTo: { mode: 'zoom', value: scale },
    font: { fontFiles, loadSystemFonts, defaultFontFamily: family, sansSerifFamily: family },
  });
  return drawing.render().asPng();
}
