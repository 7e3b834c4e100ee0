/*
 * Runs the preset scenes on small cell fields without a screen and checks what lands in the cells.
 * `picture` plays a list of moments on one source and leaves the last in the field, and `textOf`
 * turns that into a string for comparing. The later tests take the kit itself: the growth of
 * `stir`, sampling by brightness, the rounding and clipping of a surface, and the seeded numbers.
 */
import { expect, test } from 'vitest';
import { clearCellField, createCellField } from '../cells.ts';
import type { BackgroundDrive, CellField } from '../types.ts';
import { createSceneSource, createSceneSurface, seededRandom, wrapRange } from './kit.ts';
import { PRESET_SCENES, presetSource } from './presets.ts';

const IDS = Object.keys(PRESET_SCENES) as (keyof typeof PRESET_SCENES)[];
const ASPECT = 20 / 17;

const driveOf = (energy: number): BackgroundDrive => ({ speed: 1, energy, intensity: 1, scan: 0 });

/** What a new scene draws, one moment after another. */
function picture(id: (typeof IDS)[number], size: [number, number], times: number[], day = false) {
  const source = presetSource(id);
  const field = createCellField(...size, ASPECT);
  field.day = day;
  for (const time of times) {
    // Without clearing, cells from earlier moments would remain and the comparison with a single
    // moment would fail.
    clearCellField(field);
    source.sampleTiles!(time, field, driveOf(0.6));
  }
  return field;
}

function textOf({ fill, glyph, glyphs }: CellField): string {
  // Glyph numbers start at 1, and 0 stands for none: index -1 finds nothing, and the empty string
  // takes its place.
  return Array.from(fill, (colour, cell) => `${colour}${glyphs[glyph[cell]! - 1] ?? ''}`).join();
}

test.each(IDS)('%s has a picture at every size and hour, always the same', (id) => {
  for (const day of [false, true]) {
    const full = picture(id, [60, 40], [30], day);
    expect(full.fill.filter((colour) => colour !== 0).length).toBeGreaterThan(40);
    // A scene that passed through 0 and 12 must match one first shown at 30, so a frame may not
    // depend on which frames came before it at steady energy.
    expect(textOf(picture(id, [60, 40], [0, 12, 30], day))).toBe(textOf(full));
    for (const size of [
      [1, 1],
      [5, 3],
      [200, 4],
      [3, 90],
    ] as [number, number][]) {
      // These calls have no expectation; they pass if no scene throws on a very small or very
      // narrow field.
      for (const time of [0, 0.4, 7.7, 5000]) picture(id, size, [time], day);
    }
  }
});

test('what moves faster with more energy does not leap when Kivo begins to think', () => {
  const stirs: number[] = [];
  const source = createSceneSource({
    ...PRESET_SCENES.orb,
    frame: (_surface, _state, { stir }) => void stirs.push(stir),
  });
  const field = createCellField(4, 4, ASPECT);
  source.sampleTiles!(1000, field, driveOf(0.35));
  source.sampleTiles!(1001, field, driveOf(0.9));
  // One second at energy 0.9 may add only 0.9. Time multiplied by energy would instead leap from
  // 350 to about 901.
  expect(stirs[1]! - stirs[0]!).toBeCloseTo(0.9);
});

test('a scene can be shown by brightness alone', () => {
  const luma = new Float32Array(600);
  const rgb = new Uint8Array(1800);
  const field = { cols: 30, rows: 20, aspect: ASPECT, luma, rgb };
  presetSource('orb').sample(3, field, driveOf(0.5));
  expect(Math.max(...luma)).toBeGreaterThan(0.5);
  expect(luma[0]).toBe(0);
  expect(Math.max(...rgb)).toBeGreaterThan(200);
});

test('a surface rounds places, leaves out what lies outside, and turns sprites round', () => {
  const field = createCellField(4, 2, ASPECT);
  const { cell, sprite } = createSceneSurface(field);
  const drawn = () => [...field.fill].join('');
  // 0.6 and 0.2 round to column 1, row 0. The next two calls fall outside the grid after cell 6 is
  // set, and colour 0 leaves cell 1 as it was.
  cell(0.6, 0.2, 1, '*');
  cell(2, 1, 2, '*');
  cell(-1, 0, 3);
  cell(0, 2, 3);
  cell(1, 0, 0);
  expect(drawn()).toBe('01000020');
  expect(field.glyphs).toEqual(['*']);
  clearCellField(field);
  // Turned round, 'abb ' fills columns 0 to 3 as blank, 2, 2, 1. The short second row is mirrored
  // within the full width of 4, so its 'a' lands in column 3.
  sprite(['abb ', 'a'], { a: 1, b: 2 }, 2, 1, true);
  expect(drawn()).toBe('02210001');
});

test('chance repeats itself, and who leaves comes back on the other side', () => {
  const random = seededRandom(1);
  expect(random()).toBe(0.6270739405881613);
  expect(random(10, 20)).toBeCloseTo(10.027);
  // The range runs from -3 up to but not including 13, a span of 16, so 12 stays and 13 becomes
  // -3.
  expect([-3, 0, 12, 13].map((x) => wrapRange(x, 10, 3))).toEqual([-3, 0, 12, -3]);
});
