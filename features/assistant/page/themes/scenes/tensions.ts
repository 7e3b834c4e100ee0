// A warm and a cool current meet, and foam sprays from the seam between them.

import { mixColour, withAlpha } from '../colour.ts';
import {
  listOf,
  modulo,
  type Paint,
  type SceneDescriptor,
  type SceneSurface,
  seededRandom,
} from './kit.ts';
import { createPalettes } from './palette.ts';

const paletteOf = createPalettes({
  warmDeep: ['#5a1f1a', '#e2a493'],
  warm: ['#ff7a59', '#d9502f'],
  coolDeep: ['#0f3a4a', '#93cbd0'],
  cool: ['#4fd1e0', '#1a8f95'],
  foam: ['#fff6e8', '#1f2430'],
});

/** Cells on either side of the seam. */
const REACH = 14;

type State = ReturnType<typeof init>;

/**
 * Places are shares of the rows, and `side` sends a spark left or right of the seam. `frame`
 * repeats the count of 40.
 */
function init() {
  const random = seededRandom(71);
  return listOf(40, () => ({
    y: random(),
    speed: random(0.5, 1.5),
    phase: random(),
    side: random() < 0.5 ? -1 : 1,
  }));
}

function paintWater(surface: SceneSurface, offset: number, time: number): Paint {
  const { warmDeep, warm, coolDeep, cool, foam } = paletteOf(surface);
  // `offset` is in columns and negative on the warm left side. Taking its size lets both currents
  // share one wave.
  const distance = Math.abs(offset);
  if (distance < 1.1) return [foam, distance < 0.5 ? '*' : '~'];
  // The wave depends on distance minus time, so crests run away from the seam on both sides at
  // about 3 columns a second.
  const wave = 0.5 + 0.5 * Math.sin(0.7 * distance - 2.2 * time);
  // Water fades with distance. At offset -7 the nearness is 0.5, which gives a warm colour with an
  // opacity of 0.6.
  const nearness = 1 - distance / REACH;
  const [deep, light] = offset < 0 ? [warmDeep, warm] : [coolDeep, cool];
  const colour = mixColour(deep, light, wave * nearness * 0.9);
  return [withAlpha(colour, 0.25 + 0.7 * nearness), wave > 0.8 ? '~' : ' '];
}

export const TENSIONS: SceneDescriptor<State> = {
  id: 'tensions',
  style: 'ascii',
  ramp: ' -~≈≋',
  chars: '~≈-',
  shimmer: 0.35,
  background: {
    stops: [
      [0, '#170b0a'],
      [0.5, '#0d0d12'],
      [1, '#06121a'],
    ],
    glows: [
      { x: 0.2, y: 0.5, r: 0.4, colour: '#ff7a59', a: 0.1 },
      { x: 0.8, y: 0.5, r: 0.4, colour: '#4fd1e0', a: 0.1 },
    ],
    dots: '#ffffff08',
    diagonal: true,
  },
  dayBackground: {
    stops: [
      [0, '#fbefe9'],
      [0.5, '#f5f3ef'],
      [1, '#e9f4f4'],
    ],
    glows: [
      { x: 0.2, y: 0.5, r: 0.4, colour: '#ffd2c2', a: 0.4 },
      { x: 0.8, y: 0.5, r: 0.4, colour: '#c2ecef', a: 0.4 },
    ],
    dots: '#2b2f3a0a',
  },
  init,

  frame(surface, sparks, { time, energy }) {
    const { cols, rows } = surface;
    const swing = 2 + 4 * energy;
    // Two sines moving in opposite directions along the rows keep the seam from looking regular.
    // Together they stay within 1.6 swings of the middle: 3.2 columns at energy 0 and 9.6 at
    // energy 1.
    const seamAt = (row: number) =>
      0.5 * cols +
      swing * Math.sin(0.22 * row + 0.7 * time) +
      0.6 * swing * Math.sin(0.09 * row - 0.45 * time);

    for (let row = 0; row < rows; row++) {
      const seam = seamAt(row);
      // Only the band around the seam is painted, cut to the grid, and the background shows
      // elsewhere.
      const end = Math.min(cols, Math.ceil(seam + REACH));
      for (let col = Math.max(0, Math.floor(seam - REACH)); col < end; col++) {
        surface.paint(col, row, paintWater(surface, col - seam, time));
      }
    }

    const { foam } = paletteOf(surface);
    for (const { y, speed, phase, side } of sparks.slice(0, Math.round(40 * energy))) {
      // A flight lasts 2 / speed seconds, from about 1.3 to 4. At energy 0 the slice is empty and
      // no foam flies.
      const flight = modulo(0.5 * speed * time + phase, 1);
      const row = y * rows;
      const colour = withAlpha(foam, 0.9 * (1 - flight));
      // The seam is read at the spark's starting row, so the spark leaves from the seam and then
      // moves up to 8 columns aside and 3 rows up.
      surface.cell(seamAt(row) + side * 8 * flight, row - 3 * flight, colour, '*');
    }
  },
};
