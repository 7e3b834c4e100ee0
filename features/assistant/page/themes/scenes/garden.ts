// Ideas as plants: they grow, bloom, lose their petals and begin again in another colour.

import { mixColour, parseHexColour, WHITE, withAlpha } from '../colour.ts';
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
  soil: ['#2a1d14', '#9a7352'],
  soilDark: ['#1c130d', '#7a5a3e'],
  stem: ['#3f8a4a', '#3a7f2c'],
  leaf: ['#5fb35a', '#4f9a35'],
  leafDark: ['#2f6b38', '#2c6a20'],
  petals: [
    ['#ff9ad5', '#ffd166', '#b9a2ff', '#f4f1ff', '#7fe0d6'],
    ['#d6336c', '#f08c00', '#7048e8', '#e64980', '#1c7ed6'],
  ],
  heart: ['#ffcf5a', '#f2a516'],
  glow: ['#fff08a', '#e8641e'],
});
const SUN = parseHexColour('#f2a516');
const BUTTERFLY = parseHexColour('#3a2a1c');

const PLANT_COUNT = 9;
const FLY_COUNT = 22;

type State = ReturnType<typeof init>;
type Plant = State['plants'][number];

/**
 * All values come from one seeded sequence, so the garden looks the same on each start. Adding,
 * removing or reordering a random call shifts the values drawn after it and changes the whole
 * layout.
 */
function init() {
  const random = seededRandom(61);
  // Positions and heights are shares of the grid, not cells. Each plant keeps to the middle 60% of
  // its own ninth of the width: plant 0 lands between 0.2 / 9 and 0.8 / 9, so neighbours never
  // share a root position.
  return {
    plants: listOf(PLANT_COUNT, (place) => ({
      x: (place + 0.5 + (random() - 0.5) * 0.6) / PLANT_COUNT,
      height: random(0.35, 0.7),
      period: random(14, 24),
      phase: random(),
      petals: Math.floor(random(0, 5)),
    })),
    flies: listOf(FLY_COUNT, () => ({
      x: random(),
      y: random(0.1, 0.7),
      reach: random(2, 7),
      phase: random(0, 20),
    })),
  };
}

/**
 * The first row of soil. At least two rows stay soil on a small grid; with 50 rows, 4 are soil and
 * the result is 46.
 */
function groundRow({ rows }: SceneSurface): number {
  return rows - Math.max(2, Math.round(0.08 * rows));
}

function drawPlant(surface: SceneSurface, plant: Plant, time: number): void {
  const { stem, petals } = paletteOf(surface);
  const ground = groundRow(surface);
  // The whole part counts the lives of this plant and the fraction is its age within the present
  // one. The phase keeps the plants from growing in step.
  const cycles = time / plant.period + plant.phase;
  const age = modulo(cycles, 1);
  const growth = Math.min(1, age / 0.6);
  const fullHeight = plant.height * (ground - 2);
  // Growth is quick at first and slows towards the top: halfway through it the stem has 0.75 of
  // its height. The minimum of 1 also keeps columnAt from dividing by zero.
  const length = Math.max(1, Math.round(fullHeight * (1 - (1 - growth) ** 2)));
  const column = Math.round(plant.x * surface.cols);
  const wind = Math.sin(0.9 * time + 9 * plant.phase);
  // The root stands still and the sway increases with height, up to 1.2 cells at the tip, which
  // rounds to one column.
  const columnAt = (segment: number) => column + Math.round(wind * (segment / length) * 1.2);

  for (let segment = 0; segment < length; segment++) {
    surface.cell(columnAt(segment), ground - 1 - segment, stem, ' ');
    // Leaves start at segment 3 and come every third segment, but not on the topmost one. As 3, 6
    // and 9 alternate between odd and even, so do their sides.
    const hasLeaf = segment > 1 && segment % 3 === 0 && segment < length - 1;
    if (hasLeaf) drawLeaf(surface, columnAt(segment), ground - 1 - segment, segment % 2 ? 1 : -1);
  }

  // The life count rises at the moment the age falls back to 0, so the colour changes while there
  // is no flower to be seen.
  const petal = pick(petals, plant.petals + Math.floor(cycles));
  const bloom = { x: columnAt(length), y: ground - length };
  // The flower opens at 0.55, slightly before the stem is full-grown at 0.6, and is drawn after
  // the stem to cover its tip. With a period of 20 seconds it stands from second 11 to 18.4, and
  // the petals fall in the remaining 1.6.
  if (age > 0.55 && age < 0.92) drawFlower(surface, bloom, petal, age, time);
  if (age >= 0.92) drawFallingPetals(surface, bloom, petal, (age - 0.92) / 0.08, time);
}

function drawLeaf(surface: SceneSurface, x: number, y: number, side: 1 | -1): void {
  const { leaf, leafDark } = paletteOf(surface);
  surface.cell(x + side, y, leaf, ' ');
  surface.cell(x + 2 * side, y - 1, leafDark, ' ');
}

interface Place {
  x: number;
  y: number;
}

function drawFlower(
  surface: SceneSurface,
  { x, y }: Place,
  petal: number,
  age: number,
  time: number,
): void {
  const { heart } = paletteOf(surface);
  // Opens from 0.8 to 3.2 cells while the age goes from 0.55 to 0.7, then keeps that size.
  const radius = 0.8 + 2.4 * Math.min(1, (age - 0.55) / 0.15);
  surface.shape(x, y, radius + 1, 0.2 * time, (dx, dy) => {
    const distance = Math.hypot(dx, dy);
    if (distance > radius) return null;
    if (distance <= 0.7) return [heart, '*'];
    // Five petals, each about 43 of every 72 degrees wide; a lower threshold makes them wider and
    // the gaps narrower. The heart is decided before this, so the gaps don't cut into it.
    const isPetal = Math.cos(5 * Math.atan2(dy, dx)) > -0.3;
    return isPetal ? mixColour(petal, WHITE, 0.15 * (1 - distance / radius)) : null;
  });
}

function drawFallingPetals(
  surface: SceneSurface,
  { x, y }: Place,
  petal: number,
  fall: number,
  time: number,
): void {
  const colour = withAlpha(petal, 0.8 * (1 - fall));
  // Rows from the bloom down to the soil, so petals of tall and short plants fall for the same
  // time but at different speeds.
  const depth = groundRow(surface) - y;
  for (let place = 0; place < 4; place++) {
    // The four petals start at -2.25, -0.75, 0.75 and 2.25 columns from the bloom. The sway is
    // scaled by the fall, so it sets in gradually instead of jumping at the start.
    const drift = (place - 1.5) * 1.5 + Math.sin(2 * time + place) * fall;
    surface.cell(x + drift, y + fall * depth * (0.5 + 0.15 * place), colour);
  }
}

function drawSoil(surface: SceneSurface): void {
  const { soil, soilDark } = paletteOf(surface);
  for (let row = groundRow(surface); row < surface.rows; row++) {
    for (let col = 0; col < surface.cols; col++) {
      // One cell in eleven of a row is dark, and each row shifts the pattern two columns to the
      // left, so no vertical stripes appear.
      surface.cell(col, row, (7 * col + 3 * row) % 11 === 0 ? soilDark : soil, ' ');
    }
  }
}

function drawButterflies(surface: SceneSurface, flies: State['flies'], time: number): void {
  const { petals } = paletteOf(surface);
  flies.forEach(({ x, y, reach, phase }, place) => {
    const col = x * surface.cols + Math.sin(0.25 * time + phase) * 1.5 * reach;
    // Dividing by the aspect turns a reach in cell widths into rows; without it the path would be
    // stretched vertically.
    const row = 0.9 * y * surface.rows + (Math.cos(0.2 * time + phase) * reach) / surface.aspect;
    const wingRow = Math.sin(9 * time + phase) > 0 ? row - 1 : row;
    surface.cell(col, row, BUTTERFLY, ' ');
    // Wing colour follows the place in the list. The frame takes flies from the front of that
    // list, so a butterfly keeps its colour when their number changes.
    surface.cell(col - 1, wingRow, pick(petals, place), ' ');
    surface.cell(col + 1, wingRow, pick(petals, place), ' ');
  });
}

function drawFireflies(
  surface: SceneSurface,
  flies: State['flies'],
  time: number,
  energy: number,
): void {
  const { glow } = paletteOf(surface);
  for (const { x, y, reach, phase } of flies) {
    // The cube makes the flashes short with long dark pauses: a sine of 0.5 leaves just 0.125,
    // before energy scales it.
    const light = Math.max(0, Math.sin(0.9 * time + phase)) ** 3 * (0.6 + 0.4 * energy);
    if (light < 0.08) continue;
    surface.cell(
      x * surface.cols + Math.sin(0.3 * time + phase) * reach,
      y * surface.rows + (Math.cos(0.25 * time + phase) * reach) / surface.aspect,
      withAlpha(glow, 0.25 + 0.75 * light),
      light > 0.5 ? '*' : '·',
    );
  }
}

export const GARDEN: SceneDescriptor<State> = {
  id: 'garden',
  style: 'ascii',
  ramp: ' .,;!|I',
  chars: '|;:',
  shimmer: 0.2,
  background: {
    stops: [
      [0, '#060c0c'],
      [0.7, '#0a1813'],
      [1, '#0d1f16'],
    ],
    glows: [
      { x: 0.8, y: 0.12, r: 0.28, colour: '#cfe0ff', a: 0.12 },
      { x: 0.5, y: 1.05, r: 0.55, colour: '#2f6b38', a: 0.3 },
    ],
    dots: '#d2ffe00a',
  },
  dayBackground: {
    stops: [
      [0, '#cfe6fb'],
      [0.7, '#eaf4f0'],
      [1, '#f1ecdc'],
    ],
    glows: [
      { x: 0.8, y: 0.12, r: 0.3, colour: '#fff1b8', a: 0.75 },
      { x: 0.5, y: 1.05, r: 0.55, colour: '#b9dc8f', a: 0.35 },
    ],
  },
  init,

  frame(surface, { plants, flies }, { time, energy }) {
    for (const plant of plants) drawPlant(surface, plant, time);
    // Later cells replace earlier ones, so the soil has to follow the plants to cover whatever
    // dips below the ground line.
    drawSoil(surface);
    if (surface.day) {
      surface.disc(0.8 * surface.cols, 0.12 * surface.rows, 2.8, SUN, ' ');
      // From 6 butterflies at energy 0 to 17 at energy 1. The fireflies below go from 8 to all 22.
      const count = Math.round(FLY_COUNT * (0.25 + 0.5 * energy));
      drawButterflies(surface, flies.slice(0, count), time);
    } else {
      const count = Math.round(FLY_COUNT * (0.35 + 0.65 * energy));
      drawFireflies(surface, flies.slice(0, count), time, energy);
    }
  },
};
