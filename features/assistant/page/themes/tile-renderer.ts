// The background as tiles or as characters: a scene draws the cells itself, a film or picture is
// turned into them, and a light sweeps over both while Kivo reads the web.

import type { CellLayout } from './backdrop.ts';
import { clearCellField, createCellField } from './cells.ts';
import { packRgba, parseHexColour, relativeLuminance, TRANSPARENT } from './colour.ts';
import { applyContrast, glyphIndex } from './glyphs.ts';
import { createColourMap } from './grading.ts';
import { legibilityGuard } from './legibility.ts';
import { type CreateCanvas, createCellPainter } from './painter.ts';
import type {
  Backdrop,
  BackgroundDrive,
  BackgroundPalette,
  BackgroundSource,
  BackgroundTheme,
  BrightnessField,
  CellField,
} from './types.ts';

const TILE_CELL_ASPECT = 20 / 17;

/** Stands for a source without a backdrop. It is never painted: the page shows through. */
const DEFAULT_BACKDROP: Backdrop = {
  stops: [
    [0, '#0d0d14'],
    [1, '#08080d'],
  ],
  glows: [],
};

/** Below this a film's cell stays empty. */
const DARKEST_SHOWN = 0.04;
const TEXT_CONTRAST = 7;

/** After `resize` comes `restyle`, then frames. */
export function createTileRenderer(context: CanvasRenderingContext2D, createCanvas: CreateCanvas) {
  const painter = createCellPainter(context, createCanvas);
  let field = createCellField(0, 0, TILE_CELL_ASPECT);
  let sweep = new Float32Array(0);
  let film: BrightnessField | null = null;

  return {
    get cols() {
      return field.cols;
    },
    get rows() {
      return field.rows;
    },

    /** Sizes are those of the page. With `gridCols`, the cells are as wide as that many need. */
    resize(
      width: number,
      height: number,
      ratio: number,
      { density }: Pick<BackgroundTheme, 'density'>,
      gridCols?: number,
    ): void {
      const cell = gridCols ? fittedCellSize(width, gridCols) : tileCellSize(density);
      const layout = layoutCells(width, height, ratio, cell);
      const { day } = field;
      field = createCellField(layout.cols, layout.rows, cell.height / cell.width);
      field.day = day;
      sweep = new Float32Array(layout.cols);
      film = null;
      painter.resize(layout);
    },

    restyle(
      theme: BackgroundTheme,
      source: BackgroundSource,
      palette: BackgroundPalette,
      fontFamily: string,
    ): void {
      const charset = [...theme.charset];
      field.day = palette.light === true && source.dayBackground !== undefined;
      if (!source.sampleTiles) field.glyphs = charset.slice(1);
      const backdrop = field.day ? source.dayBackground : source.background;
      const text = parseHexColour(palette.text ?? '');
      painter.restyle({
        backdrop: backdrop ?? null,
        colourMap: createColourMap(backdrop ?? DEFAULT_BACKDROP, theme, palette, field.day),
        fontFamily,
        shimmer: charset.filter((character) => character !== ' '),
        ramp: theme.style === 'ascii' ? charset : null,
        guard:
          text === TRANSPARENT ? null : legibilityGuard(relativeLuminance(text), TEXT_CONTRAST),
      });
    },

    /** Gives the number of cells drawn. */
    frame(
      time: number,
      drive: BackgroundDrive,
      theme: BackgroundTheme,
      source: BackgroundSource,
      band: Float32Array | null,
    ): number {
      if (field.fill.length === 0) return 0;
      clearCellField(field);
      if (source.sampleTiles) source.sampleTiles(time, field, drive);
      else {
        film ??= createBrightnessField(field, source.hasColour);
        source.sample(time, film, drive);
        fillFromFilm(field, film, theme);
      }
      const isSwept = drive.scan > 0.01;
      if (isSwept) placeSweep(sweep, time, drive.scan);
      const step = Math.floor(time * (source.shimmer ?? 0.4));
      return painter.draw({ field, step, band, sweep: isSwept ? sweep : null });
    },

    /** The next frame draws everything. */
    invalidate: painter.invalidate,
  };
}

interface CellSize {
  width: number;
  height: number;
}

function tileCellSize(density: number): CellSize {
  const width = Math.round(24 - 12 * density);
  return { width, height: Math.round(width * TILE_CELL_ASPECT) };
}

function fittedCellSize(width: number, cols: number): CellSize {
  const cell = Math.max(2, width / cols);
  return { width: cell, height: Math.max(2, cell * TILE_CELL_ASPECT) };
}

/** Cells are whole pixels, as many as cover the canvas. */
function layoutCells(width: number, height: number, ratio: number, cell: CellSize): CellLayout {
  const cellWidth = Math.max(1, Math.round(cell.width * ratio));
  const cellHeight = Math.max(1, Math.round(cell.height * ratio));
  return {
    cols: Math.ceil(Math.round(width * ratio) / cellWidth),
    rows: Math.ceil(Math.round(height * ratio) / cellHeight),
    cellWidth,
    cellHeight,
    inset: cell.width >= 9 ? Math.max(1, Math.round(ratio)) : 0,
  };
}

function createBrightnessField({ cols, rows, aspect }: CellField, hasColour: boolean) {
  const count = cols * rows;
  const field: BrightnessField = { cols, rows, aspect, luma: new Float32Array(count) };
  if (hasColour) field.rgb = new Uint8Array(count * 3);
  return field;
}

function fillFromFilm(field: CellField, film: BrightnessField, theme: BackgroundTheme): void {
  const { luma, rgb } = film;
  const count = field.glyphs.length + 1;
  for (let cell = 0; cell < luma.length; cell++) {
    const value = applyContrast(luma[cell]!, theme.contrast, theme.invert);
    if (value < DARKEST_SHOWN) continue;
    const grey = value * 255;
    const channel = (place: number) => rgb?.[cell * 3 + place] ?? grey;
    field.fill[cell] = packRgba(channel(0), channel(1), channel(2), (0.35 + value) * 255);
    field.glyph[cell] = glyphIndex(value, count);
  }
}

/** A soft column of light that comes in at the left and leaves at the right. */
function placeSweep(sweep: Float32Array, time: number, strength: number): void {
  const centre = ((time * 0.35) % 1) * (sweep.length + 12) - 6;
  for (let col = 0; col < sweep.length; col++) {
    sweep[col] = strength * 0.5 * Math.exp(-(((col - centre) / 2.2) ** 2));
  }
}
