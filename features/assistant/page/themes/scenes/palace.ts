// A hall of golden arches, one of them lit from within, and dust that rises in its light.

import { mixColour, withAlpha } from '../colour.ts';
import { listOf, modulo, type SceneDescriptor, type SceneSurface, seededRandom } from './kit.ts';
import { createPalettes } from './palette.ts';

const paletteOf = createPalettes({
  gold: ['#e0ad4a', '#b07a1e'],
  goldLight: ['#ffd88a', '#d9a441'],
  goldDark: ['#7a5520', '#6e4a14'],
  tileA: ['#3a2a14', '#dccbaa'],
  tileB: ['#251a0c', '#c7b28c'],
  room: ['#ffcf7a', '#bfe0fb'],
  dust: ['#fff0c4', '#c9962e'],
});

const ARCH_COUNT = 6;
/** Seconds in which an arch is lit. */
const LIGHT_TIME = 2.5;

type State = ReturnType<typeof init>;

/**
 * The seed is fixed, so the dust is the same each time. `frame` repeats the count of 70 for its
 * share by energy.
 */
function init() {
  const random = seededRandom(31);
  return listOf(70, () => ({
    x: random(),
    y: random(),
    speed: random(0.2, 0.7),
    phase: random(0, 10),
  }));
}

/**
 * Floor and arches both take the horizon from here, so they share one perspective. The middle stop
 * of the backgrounds also lies at 0.45.
 */
function horizonOf({ rows }: SceneSurface): number {
  return Math.round(0.45 * rows);
}

function drawFloor(surface: SceneSurface, time: number): void {
  const { cols, rows } = surface;
  const { tileA, tileB } = paletteOf(surface);
  const horizon = horizonOf(surface);
  for (let row = horizon + 1; row < rows; row++) {
    // Distance shrinks as rows come nearer. With 40 rows the horizon is 18: row 19 is at 24, row
    // 39 at about 1.14. Starting one row below the horizon keeps the divisor above zero.
    const distance = (0.6 * rows) / (row - horizon);
    // Subtracting time makes the tile edges drift away towards the horizon, one tile in about 2.9
    // seconds.
    const along = Math.floor(1.4 * distance - 0.35 * time);
    const opacity = 0.35 + 0.65 * Math.min(1, (row - horizon) / (0.35 * rows));
    for (let col = 0; col < cols; col++) {
      // Columns are counted from the middle and scaled by distance, so far rows hold more and
      // narrower tiles.
      const across = Math.floor(((col - cols / 2) / cols) * distance * 6);
      // The sum is often negative on the left half, where a plain `%` would give -1 for odd tiles
      // and miss them.
      const isOdd = modulo(across + along, 2) === 1;
      surface.cell(col, row, withAlpha(isOdd ? tileA : tileB, opacity), ' ');
    }
  }
}

/** The first arch is the nearest. */
function drawArch(surface: SceneSurface, arch: number, isLit: boolean, energy: number): void {
  const { gold, goldLight, goldDark, room } = paletteOf(surface);
  // The scale falls from 2/3 for arch 0 to about 0.15 for arch 5. Width, height, foot and
  // thickness all follow from it, so an arch shrinks towards the horizon as a whole.
  const scale = 1 / (arch + 1.5);
  const halfWidth = 0.42 * surface.cols * scale;
  const height = 0.75 * surface.rows * scale;
  const floor = horizonOf(surface) + 0.42 * surface.rows * scale;
  const spring = floor - 0.75 * height; // where the pillars end and the curve begins
  const thickness = Math.max(1, Math.round(5.2 * scale));
  const middle = surface.cols / 2;
  // The nearest arch reaches a share of 1 and is fully `goldDark`; farther ones come closer to
  // plain `gold`.
  const colour = mixColour(gold, goldDark, Math.min(1, 1.5 * scale));

  // The light goes in before the pillars and fills only the opening between them, up to where the
  // curve starts.
  if (isLit) {
    const left = middle - halfWidth + thickness;
    const light = withAlpha(room, 0.12 + 0.18 * energy);
    surface.rect(left, spring, 2 * (halfWidth - thickness), 0.75 * height, light, ' ');
  }
  for (const x of [middle - halfWidth, middle + halfWidth - thickness]) {
    surface.rect(x, spring, thickness, 0.75 * height, colour, ' ');
    surface.rect(x - 0.5, floor - 1, thickness + 1, 1, mixColour(colour, goldLight, 0.3), ' ');
  }
  surface.shape(middle, spring, halfWidth + 1, 0, (dx, dy) => {
    const distance = Math.hypot(dx, 1.4 * dy);
    // Below the spring line the pillars take over, hence the test on `dy`. The factor 1.4 flattens
    // the curve, so its top is about 0.71 of the half width above the spring.
    if (dy > 0 || distance > halfWidth || distance <= halfWidth - thickness) return null;
    const isOuter = distance > halfWidth - thickness / 2;
    return [isOuter ? mixColour(colour, goldLight, 0.35) : colour, ' '];
  });
}

function drawDust(surface: SceneSurface, dust: State, time: number): void {
  const { cols, rows } = surface;
  for (const { x, y, speed, phase } of dust) {
    // The row falls with time, so motes rise, and `modulo` brings them back at the bottom.
    const row = modulo(y * rows - 1.5 * speed * time, rows);
    // Adding 0.35 of the row slants the whole band: motes move left as they rise, and reach the
    // top between 0.18 and 0.4 of the columns.
    const col = cols * (0.18 + 0.22 * x) + 0.35 * row + Math.sin(0.7 * time + phase);
    const light = 0.5 + 0.5 * Math.sin(1.7 * time + phase);
    const colour = withAlpha(paletteOf(surface).dust, 0.18 + 0.35 * light);
    surface.cell(col, row, colour, light > 0.8 ? '*' : '·');
  }
}

export const PALACE: SceneDescriptor<State> = {
  id: 'palace',
  chars: '#=:',
  shimmer: 0.2,
  background: {
    stops: [
      [0, '#0f0904'],
      [0.45, '#1c1208'],
      [1, '#0b0703'],
    ],
    glows: [
      { x: 0.5, y: 0.42, r: 0.3, colour: '#ffb44a', a: 0.22 },
      { x: 0.25, y: 0.1, r: 0.35, colour: '#ffd88a', a: 0.08 },
    ],
    dots: '#ffe2a00a',
  },
  dayBackground: {
    stops: [
      [0, '#f6ecd8'],
      [0.45, '#efe0c2'],
      [1, '#e6d3ad'],
    ],
    glows: [
      { x: 0.5, y: 0.42, r: 0.3, colour: '#ffffff', a: 0.6 },
      { x: 0.25, y: 0.1, r: 0.35, colour: '#fff4d6', a: 0.4 },
    ],
    dots: '#8a5a1a10',
  },
  init,

  frame(surface, dust, { time, energy }) {
    drawFloor(surface, time);
    // The light walks from the nearest arch to the farthest and starts again after 15 seconds. At
    // time 8 it is floor(3.2), arch 3.
    const lit = Math.floor(time / LIGHT_TIME) % ARCH_COUNT;
    // Counting down draws the farthest arch first, so that nearer ones cover it.
    for (let arch = ARCH_COUNT - 1; arch >= 0; arch--) {
      drawArch(surface, arch, arch === lit, energy);
    }
    drawDust(surface, dust.slice(0, Math.round(70 * (0.35 + 0.65 * energy))), time);
  },
};
