// A hill in the wind, with a cat on it, two rabbits, and what the sky has at this hour.

import { cellHash } from '../cells.ts';
import { mixColour, parseHexColour, withAlpha } from '../colour.ts';
import {
  FULL_TURN,
  listOf,
  modulo,
  pick,
  type SceneDescriptor,
  type SceneMoment,
  type SceneSurface,
  seededRandom,
  wrapRange,
} from './kit.ts';
import { createPalettes } from './palette.ts';

/**
 * In each pair the first value is for night and the second for day. `flowers` has a list on both
 * sides, so it comes back as an array that `pick` can choose from.
 */
const paletteOf = createPalettes({
  cloud: ['#5d6a8c', '#ffffff'],
  cloudShade: ['#3b4566', '#e3ecf5'],
  grass: ['#4f9a5a', '#5cae3e'],
  grassDark: ['#2c6338', '#3f8a2e'],
  hill: ['#1d3d26', '#8cc867'],
  flowers: [
    ['#c7b8ff', '#ffd6e8', '#fff1a8'],
    ['#d6336c', '#f08c00', '#7048e8'],
  ],
  cat: ['#c9a27a', '#f0a35e'],
  catDark: ['#8a6a4a', '#c46f2a'],
  catEye: ['#3a2a1c', '#4a2a12'],
  rabbit: ['#e8e4dc', '#fbf7f0'],
  rabbitDark: ['#a8a29a', '#b8a99a'],
});
const MOON = parseHexColour('#f6efcf');
const STAR = parseHexColour('#e8eeff');
const SUN = parseHexColour('#f2a516');
const FIREFLY = parseHexColour('#fff08a');

/**
 * Letters are keys into the colour table in `drawCat`, so a new letter here needs a colour there.
 */
const CAT = [
  '  e   e       ',
  ' CCCCCC       ',
  'CCxCCxCcccccc ',
  'CCCCCCCCCCCCcc',
  ' CCCCCCCCCCCCc',
  '  ttttttttttc ',
];
/**
 * Only the ear row differs: the left ear moves one cell inwards. The row keeps its 14 characters,
 * so the cat does not shift when the two drawings are swapped.
 */
const CAT_LISTENING = ['   e  e       ', ...CAT.slice(1)];
/**
 * Both rabbit drawings are 7 cells wide and 6 rows high, so that changing from one to the other in
 * mid-hop does not move the animal sideways.
 */
const RABBIT_SITTING = [' ee    ', ' RR    ', ' RRR   ', 'RRRRRr ', 'RRRRRRr', ' RR RR '];
const RABBIT_HOPPING = ['   ee  ', '   RR  ', '  RRRR ', 'RRRRRRr', ' RRRRR ', 'R    R '];

type State = ReturnType<typeof init>;

/**
 * The seed is fixed, so the meadow is laid out the same way every time. All values come from one
 * sequence, and an extra draw for the clouds would also move the stars and fireflies. Places are
 * shares of the grid, not cells, which lets one state serve any size.
 */
function init() {
  const random = seededRandom(113);
  return {
    clouds: listOf(5, () => ({
      x: random(),
      y: random(0.1, 0.4),
      width: random(5, 11),
      speed: random(0.4, 1),
    })),
    stars: listOf(40, () => ({ x: random(), y: random(0, 0.5), phase: random(0, 10) })),
    flies: listOf(16, () => ({ x: random(), y: random(0.55, 0.85), phase: random(0, 20) })),
  };
}

function drawSun(surface: SceneSurface, x: number, y: number, time: number): void {
  surface.disc(x, y, 2.6, SUN, ' ');
  for (let ray = 0; ray < 8; ray++) {
    const angle = (ray / 8) * FULL_TURN + 0.05 * time;
    // Dividing by the aspect keeps the ring of rays round on cells that are taller than wide: with
    // an aspect of 20/17, 4.6 columns sideways match about 3.9 rows downwards.
    const rowsAway = (4.6 * Math.sin(angle)) / surface.aspect;
    surface.cell(x + 4.6 * Math.cos(angle), y + rowsAway, withAlpha(SUN, 0.8), '*');
  }
}

function drawNightSky(
  surface: SceneSurface,
  x: number,
  y: number,
  stars: State['stars'],
  time: number,
): void {
  // A crescent is one disc with another cut out of it, the second shifted right and up. At (-2, 0)
  // the distances are 2 and about 3.3, so the moon shows; at (1, 0) the second is about 0.6, so
  // the cell is null.
  surface.shape(x, y, 3, 0, (dx, dy) =>
    Math.hypot(dx, dy) < 2.6 && Math.hypot(dx - 1.3, dy + 0.5) > 2.1 ? MOON : null,
  );
  for (const star of stars) {
    // `light` runs from 0 to 1. Below the cut a star is left out, which is a little over a third
    // of its cycle; above it the opacity goes from about 0.48 to 0.9.
    const light = 0.5 + 0.5 * Math.sin(1.3 * time + star.phase);
    if (light <= 0.3) continue;
    const colour = withAlpha(STAR, 0.3 + 0.6 * light);
    surface.cell(star.x * surface.cols, star.y * surface.rows, colour, '·');
  }
}

/** `blown` is how far the wind has blown since the beginning. */
function drawClouds(surface: SceneSurface, clouds: State['clouds'], blown: number): void {
  const { cloud, cloudShade } = paletteOf(surface);
  for (const { x, y, width, speed } of clouds) {
    // The outer puffs reach 1.25 widths from the middle, 13.75 columns for the widest cloud of 11.
    // The margin of width + 4 is 15 there, so a cloud is wholly out of sight before it jumps to
    // the other side.
    const middle = wrapRange(x * surface.cols + speed * blown, surface.cols, width + 4);
    for (let puff = 0; puff < 4; puff++) {
      // The four radii come to 0.5, 0.65, 0.35 and 0.5 of the width. The uneven sizes, with the
      // second and fourth puffs raised, break up the outline.
      const radius = width * (0.35 + 0.15 * ((puff + 1) % 3));
      const isRaised = puff % 2 === 1;
      surface.disc(
        middle + (puff - 1.5) * 0.5 * width,
        y * surface.rows - (isRaised ? 0.8 : 0),
        radius,
        isRaised ? cloud : cloudShade,
      );
    }
  }
}

/**
 * Rows count downwards, so the crest is the smallest value: 0.56 of the rows at 0.45 of the
 * columns, where `drawCat` puts the cat. The lowest point is 0.76 of the rows. The result is not
 * rounded.
 */
function hillTop({ cols, rows }: SceneSurface, x: number): number {
  return rows * (0.66 - 0.1 * Math.cos(((2 * x) / cols - 0.9) * Math.PI));
}

function drawHill(surface: SceneSurface, blown: number): void {
  const { grass, grassDark, hill } = paletteOf(surface);
  for (let col = 0; col < surface.cols; col++) {
    const top = Math.round(hillTop(surface, col));
    surface.cell(col, top, grass);
    for (let row = top + 1; row < surface.rows; row++) {
      // The hash takes the cell and a constant but no time, so the dark tufts stay in place from
      // frame to frame.
      surface.cell(col, row, cellHash(col, row, 9) < 0.12 ? grassDark : hill);
    }
    // The wave depends on column minus wind, so gusts run to the right, as the clouds do, with
    // about 25 columns from one to the next.
    drawBlade(surface, col, top - 1, Math.sin(0.25 * col - 1.4 * blown));
  }
}

function drawBlade(surface: SceneSurface, col: number, row: number, bend: number): void {
  const { grass, grassDark, flowers } = paletteOf(surface);
  // A flower replaces the blade in its column and ignores the bend. The test uses the column
  // alone, so flowers keep their places.
  if (cellHash(col, 5, 2) < 0.12) {
    surface.cell(col, row, pick(flowers, col), '*');
    return;
  }
  const upright = bend < -0.35 ? '\\' : '|';
  surface.cell(
    col,
    row,
    cellHash(col, 3, 1) < 0.55 ? grass : grassDark,
    bend > 0.35 ? '/' : upright,
  );
}

function drawCat(surface: SceneSurface, time: number): void {
  const { cat, catDark, catEye } = paletteOf(surface);
  const colours = { C: cat, c: catDark, e: catDark, t: catDark, x: catEye };
  const col = Math.round(0.45 * surface.cols);
  // The sine passes 0.93 for about one second in every nine, and the ears move for that long.
  const lines = Math.sin(0.7 * time) > 0.93 ? CAT_LISTENING : CAT;
  surface.sprite(lines, colours, col, hillTop(surface, col) - 2);
}

function drawRabbits(surface: SceneSurface, { time, stir }: SceneMoment): void {
  const { rabbit, rabbitDark } = paletteOf(surface);
  const colours = { R: rabbit, r: rabbitDark, e: rabbitDark };
  [0.18, 0.72].forEach((home, place) => {
    // `step` is the share of a hop cycle that has passed. Without stir a cycle lasts two seconds,
    // and 0.37 keeps the two rabbits out of step.
    const step = modulo(0.5 * time + 0.9 * stir + 0.37 * place, 1);
    const isHopping = step < 0.35;
    // The arc is 0 at step 0 and again at 0.35, so take-off and landing join the sitting pose
    // without a jerk. Halfway, at 0.175, the jump is 2.2 rows.
    const jump = isHopping ? 2.2 * Math.sin((step / 0.35) * Math.PI) : 0;
    const x = (home + 0.06 * Math.sin(0.15 * time + 2 * place)) * surface.cols;
    // The height is taken from the hill at the rabbit's present column, so it follows the slope as
    // it wanders.
    const y = hillTop(surface, x) - 3.5 - jump;
    surface.sprite(isHopping ? RABBIT_HOPPING : RABBIT_SITTING, colours, x, y, place === 1);
  });
}

function drawFireflies(surface: SceneSurface, flies: State['flies'], time: number): void {
  const colour = mixColour(FIREFLY, STAR, 0.2);
  for (const { x, y, phase } of flies) {
    // Cutting off the negative half and cubing the rest makes short flashes: a fly shows for about
    // a third of its seven-second cycle.
    const light = Math.max(0, Math.sin(0.9 * time + phase)) ** 3;
    if (light < 0.1) continue;
    surface.cell(
      x * surface.cols + 3 * Math.sin(0.3 * time + phase),
      y * surface.rows + 1.5 * Math.cos(0.25 * time + phase),
      withAlpha(colour, 0.35 + 0.65 * light),
      '*',
    );
  }
}

/**
 * The first glow of both backgrounds sits at 0.16, 0.16, the same shares at which `frame` places
 * the sun and moon. Move them together.
 */
export const MEADOW: SceneDescriptor<State> = {
  id: 'meadow',
  chars: '.,',
  shimmer: 0.25,
  background: {
    stops: [
      [0, '#070a1a'],
      [0.6, '#0f1630'],
      [1, '#0c1a14'],
    ],
    glows: [
      { x: 0.16, y: 0.16, r: 0.25, colour: '#f6efcf', a: 0.14 },
      { x: 0.4, y: 1, r: 0.6, colour: '#2c6338', a: 0.25 },
    ],
    dots: '#e8eeff07',
  },
  dayBackground: {
    stops: [
      [0, '#bfe0fb'],
      [0.6, '#e1f1fc'],
      [1, '#eef6e4'],
    ],
    glows: [
      { x: 0.16, y: 0.16, r: 0.3, colour: '#fff4c2', a: 0.7 },
      { x: 0.4, y: 1, r: 0.6, colour: '#b9dc8f', a: 0.3 },
    ],
  },
  init,

  frame(surface, { clouds, stars, flies }, moment) {
    const { time, stir } = moment;
    // Clouds and grass share this one wind. It blows steadily with time and gains from `stir`,
    // which builds up and so does not leap when the energy changes.
    const blown = 0.6 * time + 1.6 * stir;
    const x = 0.16 * surface.cols;
    const y = 0.16 * surface.rows;
    if (surface.day) drawSun(surface, x, y, time);
    else drawNightSky(surface, x, y, stars, time);
    // The order is back to front: clouds pass over the sun or moon, the hill covers the low sky,
    // and the animals stand before the hill.
    drawClouds(surface, clouds, blown);
    drawHill(surface, blown);
    drawCat(surface, time);
    drawRabbits(surface, moment);
    if (!surface.day) drawFireflies(surface, flies, time);
  },
};
