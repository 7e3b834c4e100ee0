/*
 * Draws small grids on a real canvas and reads single pixels back, so it needs an environment with
 * a working 2D context. `setUp` resizes and restyles the renderer in the order it requires and
 * returns helpers to draw a frame and look at a cell. Sources are stubs that fill chosen cells,
 * either directly as a scene does or as brightness like a film. Colours are mostly compared with
 * margins, not exact values.
 */
import { expect, test } from 'vitest';
import { bandFactors } from './legibility.ts';
import { createTileRenderer } from './tile-renderer.ts';
import type {
  BackgroundPalette,
  BackgroundSource,
  BackgroundTheme,
  BrightnessField,
  CellField,
} from './types.ts';

const DRIVE = { speed: 1, energy: 0.5, intensity: 1, scan: 0 };
const DARK: BackgroundPalette = { mono: '#999999', accent: '#6c6fd4', text: '#ececf0' };
const THEME: BackgroundTheme = {
  version: 1,
  name: 'Test',
  source: { kind: 'preset', id: 'lake' },
  charset: ' █',
  density: 0.45,
  contrast: 1,
  colour: 'source',
  speed: 1,
  invert: false,
  style: 'tiles',
};

function sourceOf(parts: Partial<BackgroundSource>): BackgroundSource {
  // Without `sampleTiles` the renderer takes the film path and calls `sample`. A shimmer of 0
  // keeps the character step at 0 whatever the time, so passing time alone changes no cell.
  const idle = { sample: () => {}, setPlaying: () => {}, dispose: () => {} };
  return { hasColour: true, ready: true, shimmer: 0, ...idle, ...parts };
}

/** A canvas of ten by ten cells. */
function setUp(source: BackgroundSource, theme = THEME, palette = DARK) {
  const canvas = document.createElement('canvas');
  canvas.width = 190;
  canvas.height = 220;
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  const renderer = createTileRenderer(context, () => document.createElement('canvas'));
  // A density of 0.45 gives a width of 24 - 5.4, rounded to 19, and a height of 19 * 20 / 17,
  // rounded to 22. So 190 by 220 pixels hold ten by ten cells, and `pixel` below relies on these
  // sizes.
  renderer.resize(190, 220, 1, theme);
  renderer.restyle(theme, source, palette, 'monospace');
  return {
    renderer,
    draw: (time = 0, band: Float32Array | null = null, drive = DRIVE) =>
      renderer.frame(time, drive, theme, source, band),
    /** Red, green, blue and alpha at the edge of a cell or in its middle. */
    pixel: (col: number, row: number, place: 'edge' | 'middle' = 'edge') => {
      // Cells this wide have an inset of one pixel, so the edge is probed at 2, just inside it.
      const [x, y] = place === 'edge' ? [2, 2] : [9, 11];
      return [...context.getImageData(col * 19 + x, row * 22 + y, 1, 1).data];
    },
  };
}

test('only what changed is drawn again, and the ground comes back where a cell left', () => {
  // The time serves as the column: time 3 fills the cell in column 3 of row 4.
  const sampleTiles = (time: number, { fill, cols, glyph, glyphs }: CellField) => {
    glyphs[0] = ' ';
    fill[cols * 4 + time] = 0xf80000ff;
    glyph[cols * 4 + time] = 1;
  };
  const background = { stops: [[0, '#000080']] as const, glows: [] };
  const { draw, pixel } = setUp(sourceOf({ sampleTiles, background }));
  expect(draw(3)).toBe(100);
  expect(draw(3)).toBe(0);
  expect(pixel(3, 4)[0]).toBeGreaterThan(230);
  // One cell was left and one newly filled; the other 98 stay as they are.
  expect(draw(5)).toBe(2);
  expect(pixel(3, 4)).toEqual([0, 0, 128, 255]);
  expect(pixel(5, 4)[0]).toBeGreaterThan(230);
});

test('open cells show a character of the theme, but none behind the conversation', () => {
  const sampleTiles = (_time: number, { fill }: CellField) => fill.fill(0x303060ff);
  const { draw, pixel } = setUp(sourceOf({ sampleTiles }));
  draw();
  expect(pixel(4, 4, 'middle')).not.toEqual(pixel(4, 4));
  // The span is in pixels of the canvas. Column 4 runs from 76 to 95 and so lies well inside it.
  draw(0, bandFactors(10, 19, { x0: 10, x1: 180 }));
  expect(pixel(4, 4, 'middle')).toEqual(pixel(4, 4));
});

test('a film becomes cells, and its darkest parts stay open', () => {
  const sample = (_time: number, { luma, rgb }: BrightnessField) => {
    // Just below the 0.04 under which a film's cell stays empty. Cell 44 is row 4, column 4.
    luma.fill(0.03);
    luma[44] = 1;
    rgb!.set([0, 200, 0], 44 * 3);
  };
  const theme = { ...THEME, style: 'ascii' } as const;
  const { draw, pixel } = setUp(sourceOf({ sample }), theme);
  draw();
  expect(pixel(4, 4, 'middle')[1]).toBeGreaterThan(150);
  expect(pixel(5, 4, 'middle')).toEqual([0, 0, 0, 0]);
});

test('a light sweeps over the cells while Kivo reads the web', () => {
  const sampleTiles = (_time: number, { fill }: CellField) => fill.fill(0x303060ff);
  const { draw, pixel } = setUp(sourceOf({ sampleTiles }));
  // At this time the centre of the light is at 0.5 * (10 + 12) - 6 = 5, so column 5 gets the full
  // 0.5 and column 0 next to nothing.
  const middle = 0.5 / 0.35; // seconds until it has crossed half the picture
  draw(middle, null, { ...DRIVE, scan: 1 });
  expect(pixel(5, 5)[0]).toBeGreaterThan(pixel(0, 5)[0]! + 50);
});

test('a canvas of any size is covered, and one without size draws nothing', () => {
  const { renderer, draw } = setUp(sourceOf({ sampleTiles: () => {} }));
  for (const [width, ratio, gridCols] of [
    [963, 1.07],
    [210, 1, 40],
    [30, 2, 40],
  ] as const) {
    renderer.resize(width, 100, ratio, THEME, gridCols);
    // Repeats the renderer's own rounding. In the last case 30 / 40 is raised to 2, doubled to 4
    // by the ratio, and 15 columns cover the 60 pixels.
    const cell = Math.round((gridCols ? Math.max(2, width / gridCols) : 19) * ratio);
    expect(renderer.cols * cell).toBeGreaterThanOrEqual(Math.round(width * ratio));
  }
  renderer.resize(0, 0, 1, THEME);
  expect(draw()).toBe(0);
});
