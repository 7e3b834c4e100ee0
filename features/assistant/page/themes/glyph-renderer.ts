// The background as plain characters: the brighter a cell, the denser its character.

import { applyContrast, glyphIndex } from './glyphs.ts';
import { splitCharset } from './theme.ts';
import type {
  BackgroundDrive,
  BackgroundPalette,
  BackgroundSource,
  BackgroundTheme,
  BrightnessField,
} from './types.ts';

/**
 * Each character is drawn in this many strengths. A cell's code packs both as index * 4 +
 * strength, so `glyphCode`, the atlas rows and the lookup in `drawCells` must all use this same
 * number.
 */
const ALPHA_LEVELS = 4;
/** Colours of a film are too light for a light page. */
const LIGHT_PAGE_COLOUR = 0.55;

/** Has the members of a tile renderer. */
export function createGlyphRenderer(context: CanvasRenderingContext2D) {
  // Holds the characters of a coloured theme, which `colourCells` then copies to the visible
  // canvas. A theme of one colour draws on `context` directly and leaves this one alone.
  const ink = createContext();
  const colours = createContext();
  let cell = { width: 1, height: 1 };
  let field: BrightnessField = { cols: 0, rows: 0, aspect: 1, luma: new Float32Array() };
  // The code last drawn in each cell, where 0 means blank. It must match what is on the surface,
  // since `drawCells` skips every cell whose code is still the same.
  let drawn = new Uint16Array();
  let charset: string[] = [];
  let characterStyle = { colour: '#ffffff', fontFamily: 'monospace' };
  let isLight = false;
  /** Every character in every strength; null when all has to be drawn again. */
  let atlas: HTMLCanvasElement | null = null;

  function drawCells(surface: CanvasRenderingContext2D, theme: BackgroundTheme): number {
    // Without an atlas nothing on the surface can be kept. Clearing it together with `drawn` makes
    // every cell that is not empty differ from its record, so this pass draws it again, while
    // empty cells are blank already.
    if (!atlas) {
      atlas = drawAtlas(charset, cell, characterStyle);
      surface.clearRect(0, 0, surface.canvas.width, surface.canvas.height);
      drawn.fill(0);
    }
    const { width, height } = cell;
    let count = 0;
    for (let at = 0; at < drawn.length; at++) {
      const code = glyphCode(field.luma[at]!, charset.length, theme);
      if (code === drawn[at]) continue;
      drawn[at] = code;
      count += 1;
      const x = (at % field.cols) * width;
      const y = Math.floor(at / field.cols) * height;
      // Characters are partly see-through, so the old one has to go first or it would shine
      // through the new one. For code 0 this clearing is the whole job.
      surface.clearRect(x, y, width, height);
      if (code === 0) continue;
      // Unpacks the code into a place in the atlas: 26 is column 6 and row 2, so the sixth
      // character after the space in its third strength.
      const left = Math.floor(code / ALPHA_LEVELS) * width;
      const top = (code % ALPHA_LEVELS) * height;
      surface.drawImage(atlas, left, top, width, height, x, y, width, height);
    }
    return count;
  }

  /** Each character takes the colour of its cell and keeps its own strength. */
  function colourCells(rgb: Uint8Array): void {
    const { cols, rows } = field;
    // One pixel stands for one cell. Stretching this small image later colours the whole grid with
    // a single draw, instead of filling each cell.
    const pixels = new ImageData(cols, rows);
    const factor = isLight ? LIGHT_PAGE_COLOUR : 1;
    for (let at = 0; at < cols * rows; at++) {
      for (let channel = 0; channel < 3; channel++) {
        pixels.data[at * 4 + channel] = rgb[at * 3 + channel]! * factor;
      }
      pixels.data[at * 4 + 3] = 255;
    }
    colours.putImageData(pixels, 0, 0);
    // The visible canvas is built anew each time, even when no character changed, because the
    // colours may have changed without the characters.
    context.clearRect(0, 0, context.canvas.width, context.canvas.height);
    context.drawImage(ink.canvas, 0, 0);
    // Keeps each stretched pixel a block with hard edges, otherwise neighbouring cells would blend
    // their colours. Resizing a canvas resets this setting, so it is set on every call.
    context.imageSmoothingEnabled = false;
    // With `source-in` the colours land only where a character already is, multiplied by its
    // opacity. That is how a weak character stays weak in its new colour.
    context.globalCompositeOperation = 'source-in';
    context.drawImage(colours.canvas, 0, 0, cols * cell.width, rows * cell.height);
    // Must be put back: under `source-in` the next copy of the characters onto a cleared canvas
    // would leave nothing.
    context.globalCompositeOperation = 'source-over';
  }

  return {
    get cols() {
      return field.cols;
    },
    get rows() {
      return field.rows;
    },
    resize(
      width: number,
      height: number,
      ratio: number,
      { density }: Pick<BackgroundTheme, 'density'>,
    ): void {
      const size = glyphCellSize(density);
      // Cells are whole device pixels, so copies from the atlas stay sharp. Columns and rows are
      // rounded up to cover the edges: at density 0.5 and ratio 2 a cell is 18 by 30, and a width
      // of 1000 gives 2000 / 18, so 112 columns.
      cell = { width: Math.round(size.width * ratio), height: Math.round(size.height * ratio) };
      const cols = Math.ceil((width * ratio) / cell.width);
      const rows = Math.ceil((height * ratio) / cell.height);
      // The new field starts without `rgb`, so a coloured theme needs `restyle` after each
      // `resize` to get its colours back.
      field = { cols, rows, aspect: cell.height / cell.width, luma: new Float32Array(cols * rows) };
      drawn = new Uint16Array(cols * rows);
      atlas = null;
      Object.assign(ink.canvas, { width: cols * cell.width, height: rows * cell.height });
      Object.assign(colours.canvas, { width: cols, height: rows });
    },
    restyle(
      theme: BackgroundTheme,
      source: BackgroundSource,
      palette: BackgroundPalette,
      fontFamily: string,
    ): void {
      const isColoured = theme.colour === 'source' && source.hasColour;
      // Whether `rgb` exists is the switch for colour: `frame` picks its surface by it and runs
      // `colourCells` only when it is there. An existing array is kept, as its size still fits the
      // field.
      if (isColoured) field.rgb ??= new Uint8Array(field.luma.length * 3);
      else delete field.rgb;
      const plain = theme.colour === 'mono' ? palette.mono : palette.accent;
      // For a coloured theme only the opacity of the characters counts, because `colourCells`
      // replaces their colour.
      characterStyle = { colour: isColoured ? '#ffffff' : plain, fontFamily };
      charset = splitCharset(theme.charset);
      isLight = palette.light === true;
      atlas = null;
    },
    /** Gives the number of cells drawn. */
    frame(
      time: number,
      drive: BackgroundDrive,
      theme: BackgroundTheme,
      source: BackgroundSource,
    ): number {
      if (field.luma.length === 0) return 0;
      source.sample(time, field, drive);
      // The band adds to the brightness, so it has to come after the source has written its own
      // and before the characters are chosen.
      addScanBand(field, time, drive.scan);
      const count = drawCells(field.rgb ? ink : context, theme);
      if (field.rgb) colourCells(field.rgb);
      return count;
    },
    invalidate(): void {
      atlas = null;
    },
  };
}

export function glyphCellSize(density: number): { width: number; height: number } {
  // Density 0 gives cells of 13 by 22 and density 1 gives 5 by 8, before the pixel ratio is
  // applied.
  const height = Math.round(22 - 14 * density);
  return { width: Math.max(4, Math.round(0.6 * height)), height };
}

/** 0 for an empty cell, else a character of the charset and its strength. */
export function glyphCode(
  brightness: number,
  charsetLength: number,
  { contrast, invert }: Pick<BackgroundTheme, 'contrast' | 'invert'>,
): number {
  const value = applyContrast(brightness, contrast, invert);
  const index = glyphIndex(value, charsetLength);
  // A value of 0.65 with 10 characters gives index 6 and strength 2, so code 26. The cap is for a
  // value of exactly 1, which would otherwise give strength 4 and spill into the next character.
  const level = Math.min(ALPHA_LEVELS - 1, Math.floor(value * ALPHA_LEVELS));
  // Index 0 drops its strength, so a cell that changes its brightness within the space keeps code
  // 0 and is not drawn again.
  return index === 0 ? 0 : index * ALPHA_LEVELS + level;
}

/** The light that sweeps over the cells while Kivo reads the web. */
function addScanBand({ cols, luma }: BrightnessField, time: number, scan: number): void {
  if (scan < 0.01) return;
  // The centre runs from 6 columns before the first to 6 past the last, so the light has faded out
  // at the edge before it starts over. With 80 columns it goes from -6 to 86.
  const centre = ((time * 0.35) % 1) * (cols + 12) - 6;
  for (let col = 0; col < cols; col++) {
    // A bell curve: at full `scan` the centre gains 0.55, and a column 2.2 away gains about 0.2.
    const light = scan * 0.55 * Math.exp(-(((col - centre) / 2.2) ** 2));
    if (light < 0.01) continue;
    // Steps down one column of the row-by-row array. The sum may pass 1, which `applyContrast`
    // cuts off later.
    for (let at = col; at < luma.length; at += cols) luma[at]! += light;
  }
}

/** A column for each character, a row for each strength. */
function drawAtlas(
  charset: readonly string[],
  { width, height }: { width: number; height: number },
  { colour, fontFamily }: { colour: string; fontFamily: string },
): HTMLCanvasElement {
  const surface = createContext();
  Object.assign(surface.canvas, { width: charset.length * width, height: ALPHA_LEVELS * height });
  surface.font = `${Math.round(0.8 * height)}px ${fontFamily}`;
  surface.textAlign = 'center';
  surface.textBaseline = 'middle';
  surface.fillStyle = colour;
  for (let level = 0; level < ALPHA_LEVELS; level++) {
    // The four rows get opacities of 0.4375, 0.625, 0.8125 and 1, so even the weakest character
    // can be seen.
    surface.globalAlpha = 0.25 + (0.75 * (level + 1)) / ALPHA_LEVELS;
    charset.forEach((character, index) => {
      if (index > 0) surface.fillText(character, (index + 0.5) * width, (level + 0.5) * height);
    });
  }
  return surface.canvas;
}

function createContext(): CanvasRenderingContext2D {
  return document.createElement('canvas').getContext('2d')!;
}
