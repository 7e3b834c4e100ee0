/*
 * Pins down the arithmetic of packed colours, their grading for a page, the guard that keeps text
 * readable over them, and the hash that gives cells their chances. The tables hold inputs next to
 * results worked out beforehand, and many of those inputs are already computed while the table is
 * built, so an exception there stops the file from loading instead of failing one case. Results
 * rounded to bytes are compared with a tolerance, the others exactly.
 */
import { expect, test } from 'vitest';
import { cellHash } from './cells.ts';
import {
  colourLuma,
  cssRgba,
  mixColour,
  parseHexColour,
  relativeLuminance,
  TRANSPARENT,
  WHITE,
  withAlpha,
} from './colour.ts';
import {
  contrastColour,
  createColourMap,
  dayInkColour,
  lightPageColour,
  nightInkColour,
  shiftToLuma,
  tileGlyphColour,
  tintColour,
} from './grading.ts';
import {
  bandFactors,
  bandLevels,
  enforceGuard,
  guardAtLevel,
  legibilityGuard,
} from './legibility.ts';

const hex = parseHexColour;

test.each([
  ['#f0a', 0xff00aaff],
  ['#12ab34', 0x12ab34ff],
  ['12ab3480', 0x12ab3480],
  ['#12345', TRANSPARENT],
  ['red', TRANSPARENT],
])('%s is read as a colour', (text, colour) => {
  expect(hex(text)).toBe(colour);
});

// Compared as CSS text, so that a failure shows its channels. Half way from 0 to 0xff8040ff gives
// 127.5, 64, 32 and 127.5, which round to 80, 40, 20 and 80 in hex.
test.each<[string, number, number]>([
  ['a mix lies in between, its opacity too', mixColour(0x00000000, 0xff8040ff, 0.5), 0x80402080],
  ['a mix beyond its end is the end', mixColour(hex('#123456'), hex('#abcdef'), 2), hex('#abcdef')],
  ['opacity is replaced', withAlpha(hex('#123456'), 0.5), 0x12345680],
  ['a black cell takes the dark tint', tintColour(hex('#000'), hex('#6c6fd4')), 0x202140ff],
  ['a white cell takes the bright tint', tintColour(0xffffff80, hex('#6c6fd4')), 0xbdbeec80],
  ['neutral contrast changes nothing', contrastColour(hex('#808080'), hex('#000'), 1), 0x808080ff],
  [
    'half the contrast goes 40 % back',
    contrastColour(hex('#646464'), hex('#000'), 0.5),
    0x3c3c3cff,
  ],
  ['more contrast goes further away', contrastColour(0x64646440, hex('#323232'), 2), 0x82828240],
  ['ink on a bright tile is darker', tileGlyphColour(WHITE), 0xa8a8a8ff],
  ['ink on a dark tile is lighter', tileGlyphColour(hex('#000')), 0x4d4d4dff],
  ['ink on a glassy tile is glassy', tileGlyphColour(0x00000080), 0xffffff2e],
])('%s', (_case, colour, expected) => {
  expect(cssRgba(colour)).toBe(cssRgba(expected));
});

// Two digits allow an error below 0.005, which leaves room for channels rounded to whole bytes.
test.each([
  ['bright ink is darkened for a light page', dayInkColour(hex('#fff')), 0.52],
  ['dark ink is lit on a dark page', nightInkColour(hex('#000')), 0.38],
  ['white tiles turn dark on a light page', lightPageColour(WHITE, 'tile', WHITE), 0.16],
  ['black tiles turn pale on a light page', lightPageColour(hex('#000'), 'tile', WHITE), 0.9],
  [
    'a ground is no brighter than its page',
    lightPageColour(hex('#000'), 'backdrop', hex('#ccc')),
    0.8,
  ],
  ['black can be lit', shiftToLuma(hex('#000'), 0.5), 0.5],
])('%s', (_case, colour, luma) => {
  expect(colourLuma(colour)).toBeCloseTo(luma, 2);
});

// Zero reads as black without opacity, so without a check of its own withAlpha(0, 1) would turn an
// empty cell into opaque black.
test('an empty cell stays empty, whatever is done to it', () => {
  const theme = { colour: 'accent', contrast: 2 } as const;
  const palette = { mono: '#999', accent: '#66f', light: true };
  const map = createColourMap({ stops: [], glows: [] }, theme, palette, false);
  const guard = legibilityGuard(0, 7);
  const changed = [map(0, 'ink'), map(0, 'tile'), withAlpha(0, 1), enforceGuard(0, guard)];
  expect(changed).toEqual([0, 0, 0, 0]);
});

// The limits follow from the contrast formula with a ratio of 7. Text of #ececf0 has a luminance
// of 0.841, and (0.841 + 0.05) / 7 - 0.05 is 0.0773; for dark text the ratio multiplies instead.
test.each([
  ['#ececf0', 'cap', 0.0773, '#ffffff'],
  ['#1c1c1e', 'floor', 0.382, '#000000'],
] as const)('behind text of %s no cell comes near it', (text, mode, limit, worst) => {
  const guard = legibilityGuard(relativeLuminance(hex(text)), 7);
  expect(guard.mode).toBe(mode);
  expect(guard.limit).toBeCloseTo(limit, 4);
  const safe = enforceGuard(hex(worst), guard);
  const luminance = relativeLuminance(safe);
  // The side of the limit is checked strictly, the distance to it only loosely.
  expect(mode === 'cap' ? luminance <= guard.limit : luminance >= guard.limit).toBe(true);
  expect(luminance).toBeCloseTo(guard.limit, 1);
  // A colour that is already within the limit comes back unchanged, and at level 0 even the worst
  // one does.
  expect(enforceGuard(safe, guard)).toBe(safe);
  expect(enforceGuard(hex(worst), guardAtLevel(guard, 0))).toBe(hex(worst));
});

test('cells fade behind the column of the conversation', () => {
  // Columns are 10 wide, so the middle of column 5 lies at 55, right on the edge, and gets 0.71,
  // half way between 1 and 0.42.
  const factors = bandFactors(20, 10, { x0: 55, x1: 145 })!;
  expect([3, 5, 7, 10, 14, 16].map((col) => factors[col]!.toFixed(2))).toEqual(
    ['1.00', '0.71', '0.42', '0.42', '0.71', '1.00'], // from outside through the edge and out again
  );
  expect([...bandLevels(factors)].slice(3, 8)).toEqual([0, 1, 2, 3, 4]);
  // A Float32Array holds 0.6 rounded to 32 bits, hence fround.
  expect(new Set(bandFactors(20, 10, { x0: 15, x1: 185 }))).toEqual(new Set([Math.fround(0.6)]));
  expect(bandFactors(20, 10, null)).toBeNull();
});

test('the chance of a cell is the same on every machine, and spread evenly', () => {
  expect(cellHash(0, 0, 0)).toBe(0.22772923135198653);
  expect(cellHash(3, 5, 7)).toBe(0.6136029732879251);
  // Math.imul drops fractions, so 2.9 counts as 2.
  expect(cellHash(-4, 2.9, 1)).toBe(0.6054438785649836);
  let sum = 0;
  for (let i = 0; i < 10_000; i++) sum += cellHash(i % 100, Math.floor(i / 100), 3);
  expect(sum / 10_000).toBeCloseTo(0.5, 1);
});
