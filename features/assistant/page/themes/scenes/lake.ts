// A koi pond seen from above, in moonlight or by day.

import { mixColour, parseHexColour, withAlpha } from '../colour.ts';
import {
  FULL_TURN,
  listOf,
  modulo,
  type Paint,
  pick,
  type SceneDescriptor,
  type SceneMoment,
  type SceneSurface,
  seededRandom,
} from './kit.ts';
import { createPalettes } from './palette.ts';

/**
 * The lists koi and koiMarks belong together: one fish kind from 0 to 3 picks from both, so their
 * entries must keep the same order and number.
 */
const paletteOf = createPalettes({
  ripple: ['#1b4a5c', '#6fb8bf'],
  glint: ['#f6e7b8', '#ffffff'],
  pad: ['#2e6b3c', '#3f9a4f'],
  padDark: ['#1f4d2c', '#2b7a3c'],
  bloom: ['#ff9ec4', '#e8508f'],
  bank: ['#18301f', '#7cb85a'],
  bankDark: ['#0f2116', '#5c9a42'],
  stone: ['#3a4450', '#8d939b'],
  koi: [
    ['#ff8a3d', '#f5efe6', '#ffc04a', '#2b2f3a'],
    ['#e8641e', '#fff4e0', '#f2a516', '#2b2b33'],
  ],
  koiMarks: [
    ['#f5efe6', '#e0452c', '#ff8a3d', '#ff8a3d'],
    ['#fff4e0', '#d23a22', '#e8641e', '#e8641e'],
  ],
  wing: ['#9fd0ff', '#3d7fc4'],
  body: ['#4fd1c5', '#1f8f86'],
});
const MOON = parseHexColour('#f6e7b8');
const FIREFLY = parseHexColour('#fff08a');

type State = ReturnType<typeof init>;
type Fish = State['fish'][number];
type Pad = State['pads'][number];

function init() {
  const random = seededRandom(97);
  // Fish circle on ellipses around their own centre, and the sign of the speed makes neighbours in
  // the list swim opposite ways round. All positions are shares of the grid, so the pond fits any
  // size.
  return {
    fish: listOf(7, (place) => ({
      x: random(0.25, 0.75),
      y: random(0.3, 0.7),
      radiusX: random(0.15, 0.35),
      radiusY: random(0.12, 0.3),
      speed: random(0.05, 0.1) * (place % 2 === 0 ? -1 : 1),
      phase: random(0, FULL_TURN),
      kind: place % 4,
    })),
    pads: listOf(9, () => ({
      x: random(),
      y: random(),
      radius: random(1.6, 3.4),
      isBlooming: random() < 0.35,
      angle: random(0, FULL_TURN),
    })),
    rings: listOf(5, () => ({ x: random(0.1, 0.9), y: random(0.15, 0.85), phase: random() })),
    flies: listOf(14, () => ({ x: random(), y: random(), phase: random(0, 20) })),
  };
}

function drawWater(surface: SceneSurface, time: number): void {
  const { cols, rows, aspect } = surface;
  const { ripple, glint } = paletteOf(surface);
  const moonX = 0.7 * cols;
  const moonY = 0.3 * rows;
  // The moon comes first so that wave crests are drawn across it. Its position is also used by
  // day, for the glints below.
  if (!surface.day) surface.disc(moonX, moonY, 3.4, withAlpha(MOON, 0.8), ' ');
  for (let row = 0; row < rows; row++) {
    for (let col = 0; col < cols; col++) {
      const wave =
        Math.sin(0.35 * col + 0.9 * row + 0.8 * time) +
        Math.sin(0.12 * col - 0.5 * row - 0.5 * time);
      // The two waves add up to at most 2, so this keeps just the places where both are near their
      // crest: 0.8 + 0.8 is drawn, 0.8 + 0.7 is not. The other cells stay open.
      if (wave <= 1.55) continue;
      const isLit = Math.hypot(col - moonX, (row - moonY) * aspect) < 9;
      surface.cell(col, row, isLit ? withAlpha(glint, 0.75) : withAlpha(ripple, 0.55), '~');
    }
  }
}

function drawRings(
  surface: SceneSurface,
  rings: State['rings'],
  { time, energy, stir }: SceneMoment,
): void {
  const { glint } = paletteOf(surface);
  // At least one ring remains without energy; at energy 1 all five are shown.
  for (const { x, y, phase } of rings.slice(0, Math.max(1, Math.round(5 * energy)))) {
    // A ring lasts about 6.7 seconds at energy 0 and about 2.9 at a steady energy of 1. It grows
    // from 1 to 7 cell widths and has faded out when it starts again.
    const age = modulo(0.15 * time + 0.2 * stir + phase, 1);
    const radius = 1 + 6 * age;
    const colour = withAlpha(glint, 0.7 * (1 - age));
    surface.shape(x * surface.cols, y * surface.rows, radius + 1, 0, (dx, dy) =>
      Math.abs(Math.hypot(dx, dy) - radius) < 0.55 ? colour : null,
    );
  }
}

function drawFish(surface: SceneSurface, fish: Fish, { time, stir }: SceneMoment): void {
  const { cols, rows, aspect } = surface;
  const { koi, koiMarks } = paletteOf(surface);
  const base = pick(koi, fish.kind);
  const marks = pick(koiMarks, fish.kind);
  // At a steady energy of 1 a fish swims 2.8 times as fast as at energy 0.
  const angle = fish.phase + fish.speed * (time + 1.8 * stir);
  const direction = Math.sign(fish.speed);
  // The direction of travel along the ellipse, from the derivative of the position. Rows are
  // scaled by the aspect to get the angle seen on the screen, and the sign of the speed turns the
  // fish round, or half of them would swim tail first.
  const heading = Math.atan2(
    fish.radiusY * rows * aspect * Math.cos(angle) * direction,
    -fish.radiusX * cols * Math.sin(angle) * direction,
  );
  const swing = 0.6 * Math.sin(4 * time + 6 * stir + fish.phase);
  const x = (fish.x + fish.radiusX * Math.cos(angle)) * cols;
  const y = (fish.y + fish.radiusY * Math.sin(angle)) * rows;
  // Turning by the heading makes the first coordinate run from tail to nose, so body, marks and
  // tail are described once for all directions. The radius of 8 has to hold the tail, which ends 7
  // behind the centre and spreads sideways.
  surface.shape(x, y, 8, heading, (ahead, aside): Paint => {
    if ((ahead / 4.3) ** 2 + (aside / 1.8) ** 2 < 1) {
      if (ahead > 3.3 && Math.abs(aside) < 0.7) return [marks, '·']; // the eyes
      // The pattern is computed in the fish's own coordinates and so travels with it; the kind
      // shifts it, which gives different fish different patches.
      return Math.sin(1.2 * ahead + 0.8 * aside + fish.kind) > 0.45 ? marks : base;
    }
    // The tail starts at 3.8, inside the body's half-length of 4.3, so no gap opens between them.
    const behind = -ahead - 3.8;
    // The tail widens and bends more the further back it is. With a swing of 0.6, at 2 behind its
    // start, its middle lies 0.6 to the side and it is 1.6 wide each way.
    const isTail =
      behind > 0 && behind < 3.2 && Math.abs(aside - swing * behind * 0.5) < 0.5 + 0.55 * behind;
    return isTail ? withAlpha(base, 0.85) : null;
  });
}

function drawPad(surface: SceneSurface, pad: Pad, time: number): void {
  const { pad: green, padDark, bloom, glint } = paletteOf(surface);
  const { radius, angle } = pad;
  const x = pad.x * surface.cols;
  const y = pad.y * surface.rows;
  // The pad rocks by up to 0.1 radians around its own angle, and the notch rocks with it.
  surface.shape(x, y, radius + 0.5, angle + 0.1 * Math.sin(0.2 * time + angle), (dx, dy) => {
    const distance = Math.hypot(dx, dy);
    // A wedge of about 19 degrees on either side of the pad's axis is left open, so water or a
    // fish shows through.
    const isNotch = dx > 0 && Math.abs(dy) < 0.35 * dx;
    if (distance > radius || isNotch) return null;
    return distance > radius - 0.8 ? padDark : green;
  });
  if (!pad.isBlooming) return;
  surface.cell(x, y, bloom, '*');
  surface.cell(x - 1, y, mixColour(bloom, glint, 0.3), ' ');
}

/** Grass in two corners, with stones in it. */
function drawBanks(surface: SceneSurface): void {
  const { cols, rows } = surface;
  const { bank, bankDark, stone } = paletteOf(surface);
  for (let row = 0; row < rows; row++) {
    for (let col = 0; col < cols; col++) {
      const isBank =
        (col / cols) ** 2 + ((rows - row) / rows) ** 2 < 0.06 ||
        ((cols - col) / cols) ** 2 + (row / rows) ** 2 < 0.04;
      // The tests above are quarter ellipses: about 0.24 of the width and height at the bottom
      // left, and 0.2 at the top right.
      if (!isBank) continue;
      const grass = (col + row) % 3 === 0 ? bankDark : bank;
      // One cell in seven of a row is a stone, whatever shade the grass would have there.
      surface.cell(col, row, (5 * col + 3 * row) % 7 === 0 ? stone : grass, ' ');
    }
  }
}

function drawDragonfly(surface: SceneSurface, time: number): void {
  const { body, wing } = paletteOf(surface);
  // The two sines run at different speeds, so the dragonfly wanders instead of repeating one loop.
  // It stays between 0.15 and 0.85 of the width.
  const x = (0.5 + 0.35 * Math.sin(0.21 * time)) * surface.cols;
  const y = (0.45 + 0.3 * Math.sin(0.33 * time + 1)) * surface.rows;
  // Twelve times a second the upper and lower wings swap a reach of 1 and 2 cells, which reads as
  // a flutter.
  const [upper, lower] = Math.floor(12 * time) % 2 ? [1, 2] : [2, 1];
  surface.rect(x - 1, y, 3, 1, body, ' ');
  for (const side of [-1, 1]) {
    surface.cell(x + side * upper, y - 1, withAlpha(wing, 0.8), ' ');
    surface.cell(x + side * lower, y + 1, withAlpha(wing, 0.8), ' ');
  }
}

function drawFireflies(surface: SceneSurface, flies: State['flies'], time: number): void {
  for (const { x, y, phase } of flies) {
    // The cube keeps the flashes brief: a sine of 0.8 gives about 0.51, and below 0.1 nothing is
    // drawn.
    const light = Math.max(0, Math.sin(0.8 * time + phase)) ** 3;
    if (light < 0.1) continue;
    surface.cell(
      x * surface.cols + 3 * Math.sin(0.3 * time + phase),
      y * surface.rows + 2 * Math.cos(0.2 * time + phase),
      withAlpha(FIREFLY, 0.3 + 0.7 * light),
      '·',
    );
  }
}

export const LAKE: SceneDescriptor<State> = {
  id: 'lake',
  chars: '~-',
  shimmer: 0.25,
  background: {
    stops: [
      [0, '#061019'],
      [0.6, '#0a2230'],
      [1, '#071721'],
    ],
    glows: [
      { x: 0.7, y: 0.3, r: 0.3, colour: '#f6e7b8', a: 0.12 },
      { x: 0.3, y: 0.7, r: 0.45, colour: '#1b6b7a', a: 0.18 },
    ],
    dots: '#bfe8ff08',
  },
  dayBackground: {
    stops: [
      [0, '#d8f1ee'],
      [0.6, '#bfe6e3'],
      [1, '#cdeeea'],
    ],
    glows: [
      { x: 0.7, y: 0.25, r: 0.35, colour: '#ffffff', a: 0.55 },
      { x: 0.3, y: 0.75, r: 0.45, colour: '#8fd0cf', a: 0.25 },
    ],
    dots: '#2f7f8a12',
  },
  init,

  frame(surface, { fish, pads, rings, flies }, moment) {
    const { time } = moment;
    // The order is the depth of the pond, as later cells replace earlier ones: fish pass over the
    // rings and under the pads, the banks cover pads that lie in the corners, and the dragonfly
    // flies above them all.
    drawWater(surface, time);
    drawRings(surface, rings, moment);
    for (const one of fish) drawFish(surface, one, moment);
    for (const pad of pads) drawPad(surface, pad, time);
    drawBanks(surface);
    drawDragonfly(surface, time);
    if (!surface.day) drawFireflies(surface, flies, time);
  },
};
