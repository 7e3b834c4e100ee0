// Drops of ink fall on paper and spread, each time at another place and in the next colour.

import { cellHash } from '../cells.ts';
import { mixColour, parseHexColour, withAlpha } from '../colour.ts';
import {
  listOf,
  modulo,
  pick,
  type SceneDescriptor,
  type SceneSurface,
  seededRandom,
} from './kit.ts';
import { createPalettes } from './palette.ts';

const paletteOf = createPalettes({
  inks: [
    ['#3f5bd9', '#2aa198', '#8a5cf0', '#d94a6a', '#1e7bd0'],
    ['#2a3fb0', '#1a7f78', '#6a3fd0', '#b8304e', '#1a5fa8'],
  ],
});
const DEPTH = parseHexColour('#0b0b10');

/** Seconds from one fall of a drop to its next. */
const CYCLE = 9;
/** The share of a cycle in which the drop is in the air. */
const FALL = 0.08;

type State = ReturnType<typeof init>;

/**
 * Twelve drops, as many as the frame shows at energy 1; places are shares of the grid and radii
 * are cell widths.
 */
function init() {
  const random = seededRandom(53);
  return listOf(12, () => ({
    x: random(0.12, 0.88),
    y: random(0.15, 0.85),
    radius: random(5, 12),
    phase: random(),
  }));
}

function drawDrop(
  surface: SceneSurface,
  { x, y, radius, phase }: State[number],
  drop: number,
  time: number,
): void {
  // Place and colour depend on this whole number, so they hold still during a cycle and change
  // together when the next drop begins to fall.
  const cycle = Math.floor(time / CYCLE + phase);
  const age = modulo(time / CYCLE + phase, 1);
  const ink = pick(paletteOf(surface).inks, drop + cycle);
  // The shift wraps round the grid: 0.85 moved by 0.3 comes back in at 0.15.
  const col = surface.cols * modulo(x + 0.3 * cellHash(cycle, drop, 1), 1);
  const row = surface.rows * modulo(y + 0.3 * cellHash(drop, cycle, 2), 1);
  if (age < FALL) {
    // The drop starts 0.3 of the grid's height above its landing place and arrives exactly when
    // the age reaches FALL, after 0.72 seconds.
    surface.cell(col, row - (1 - age / FALL) * 0.3 * surface.rows, ink, '·');
    return;
  }

  // Starts at 0 on landing and slows down: at age 0.3 the stain already has about 86% of its
  // radius.
  const spread = radius * (1 - Math.exp(-9 * (age - FALL)));
  const strength = age > 0.7 ? 1 - (age - 0.7) / 0.3 : 1;
  surface.shape(col, row, spread + 2, 0, (dx, dy) => {
    const angle = Math.atan2(dy, dx);
    // Whole multiples of the angle make the outline close where atan2 jumps from pi to -pi. The
    // edge varies between 0.54 and 1.1 of the spread, which the margin of 2 cells has room for.
    const wobble = 0.18 * Math.sin(5 * angle + drop) + 0.1 * Math.sin(11 * angle + cycle);
    const edge = spread * (0.82 + wobble);
    const distance = Math.hypot(dx, dy);
    if (distance > edge) return null;
    // 0 at the centre and 1 at the edge. The minimum avoids dividing 0 by 0 in the moment of
    // landing, when the spread is still 0.
    const way = distance / Math.max(0.01, edge);
    const colour = mixColour(ink, DEPTH, 0.25 * (1 - way));
    // The rim is denser than the ink just inside it, 0.75 against about 0.61, like a stain that
    // dries from its edge.
    return way > 0.85
      ? [withAlpha(colour, 0.75 * strength), '~']
      : withAlpha(colour, (0.55 + 0.4 * (1 - way)) * strength);
  });
}

export const INK: SceneDescriptor<State> = {
  id: 'ink',
  style: 'ascii',
  ramp: ' .,:;ox%#@',
  chars: '~-=',
  shimmer: 0.2,
  background: {
    stops: [
      [0, '#121216'],
      [1, '#191920'],
    ],
    glows: [{ x: 0.5, y: 0.45, r: 0.55, colour: '#2b2f45', a: 0.35 }],
    dots: '#e6e8ff0a',
  },
  dayBackground: {
    stops: [
      [0, '#f7f2e6'],
      [1, '#f1eadb'],
    ],
    glows: [{ x: 0.5, y: 0.45, r: 0.55, colour: '#ffffff', a: 0.5 }],
    dots: '#2a2a400c',
  },
  init,

  frame(surface, drops, { time, energy }) {
    drops.slice(0, Math.round(5 + 7 * energy)).forEach((drop, place) => {
      drawDrop(surface, drop, place, time);
    });
  },
};
