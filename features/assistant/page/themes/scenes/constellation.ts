// Ideas as stars: they drift, light runs along their links, and the newest link is still growing.

import { mixColour, withAlpha } from '../colour.ts';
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
  stars: [
    ['#b9a2ff', '#7fe0d6', '#ff9ad5', '#ffd98a', '#9ec5ff'],
    ['#5b3fd4', '#1f8f86', '#c2377a', '#b8790f', '#2f6fd0'],
  ],
  link: ['#8c9cff', '#4f5aa0'],
  pulse: ['#f4f0ff', '#2b2f6b'],
});

type State = ReturnType<typeof init>;
type Star = State['stars'][number];
type Link = State['links'][number];

/**
 * The seed is fixed, so the sky is the same each time. The numbers come from one sequence: one
 * more draw per star would change every later star and the links as well.
 */
function init() {
  const random = seededRandom(7);
  const stars = listOf(26, () => ({
    x: random(0.06, 0.94),
    y: random(0.08, 0.92),
    colour: Math.floor(random(0, 5)),
    driftX: random(0.5, 2),
    driftY: random(0.3, 1.1),
    phase: random(0, 10),
  }));
  const links = nearestPairs(stars).map(([from, to]) => ({ from, to, phase: random() }));
  return { stars, links };
}

/** Each star with its two nearest ones, every pair once. */
function nearestPairs<Place extends { x: number; y: number }>(stars: readonly Place[]) {
  const pairs: [Place, Place][] = [];
  for (const star of stars) {
    // Sideways distance weighs 1.6 times as much, as places are shares of a surface that is taken
    // to be wider than high.
    const distance = ({ x, y }: Place) => Math.hypot(1.6 * (x - star.x), y - star.y);
    const others = stars.filter((other) => other !== star);
    // Sorting is harmless to the caller's list, because `filter` made a new one. A lone star
    // simply gets no pair.
    for (const other of others.sort((a, b) => distance(a) - distance(b)).slice(0, 2)) {
      // Two stars are often among each other's nearest, so the pair is looked for in both
      // directions. The 26 stars thus give between 26 and 52 links.
      const isKnown = pairs.some((pair) => pair.includes(star) && pair.includes(other));
      if (!isKnown) pairs.push([star, other]);
    }
  }
  return pairs;
}

/**
 * The drift is in cells, not shares: at most 2 columns and 1.1 rows, however large the surface is.
 * Links and stars both ask here, so the ends of a link move along with its stars.
 */
function placeOf({ x, y, driftX, driftY, phase }: Star, surface: SceneSurface, time: number) {
  return {
    x: x * surface.cols + driftX * Math.sin(0.21 * time + phase),
    y: y * surface.rows + driftY * Math.cos(0.17 * time + phase),
  };
}

function drawLink(
  surface: SceneSurface,
  { from, to, phase }: Link,
  time: number,
  isGrowing: boolean,
  opacity: number,
): void {
  const { link, pulse } = paletteOf(surface);
  const start = placeOf(from, surface, time);
  const end = placeOf(to, surface, time);
  const width = end.x - start.x;
  const height = end.y - start.y;
  // About one step per cell along the longer side: 12.3 columns by 5 rows makes 13 steps. The
  // minimum of 2 keeps the divisions below sound when two stars drift onto the same spot.
  const steps = Math.max(2, Math.ceil(Math.max(Math.abs(width), Math.abs(height))));
  const light = modulo(time * (0.25 + 0.35 * phase) + phase, 1);
  // A growing link takes four seconds of scene time to reach full length, then starts again from
  // nothing.
  const share = isGrowing ? modulo(0.25 * time + phase, 1) : 1;
  // Leaves out both ends, where the stars themselves stand.
  for (let step = 1; step < steps * share; step++) {
    const way = step / steps;
    // Points lie 1 / steps apart and the light reaches 0.6 / steps to each side, so it does not
    // vanish between two of them. With 10 steps, a light at 0.33 shows on point 3 alone, one at
    // 0.35 on points 3 and 4.
    const isLit = Math.abs(way - light) < 0.6 / steps;
    const colour = isLit ? withAlpha(pulse, 0.6) : withAlpha(link, opacity);
    surface.cell(start.x + width * way, start.y + height * way, colour, isLit ? '+' : '·');
  }
}

function drawStar(surface: SceneSurface, star: Star, time: number): void {
  const { stars, pulse } = paletteOf(surface);
  const { x, y } = placeOf(star, surface, time);
  const colour = pick(stars, star.colour);
  // Swings between 0 and 1, each star at its own phase, which takes the opacity of the four cells
  // around it from 0.2 to 0.45.
  const glow = 0.5 + 0.5 * Math.sin(1.3 * time + star.phase);
  const shine = withAlpha(colour, 0.2 + 0.25 * glow);
  surface.cell(x - 1, y, shine, ' ');
  surface.cell(x + 1, y, shine, ' ');
  surface.cell(x, y - 1, shine, ' ');
  surface.cell(x, y + 1, shine, ' ');
  surface.cell(x, y, mixColour(colour, pulse, 0.3 * glow), '*');
}

export const CONSTELLATION: SceneDescriptor<State> = {
  id: 'constellation',
  style: 'ascii',
  ramp: ' ·+x*#',
  chars: '*+·',
  shimmer: 0.25,
  background: {
    stops: [
      [0, '#060a1c'],
      [0.6, '#0b1430'],
      [1, '#070a18'],
    ],
    glows: [
      { x: 0.3, y: 0.3, r: 0.4, colour: '#6a46c8', a: 0.18 },
      { x: 0.75, y: 0.7, r: 0.35, colour: '#1f8f8a', a: 0.14 },
    ],
    dots: '#a8b8ff0c',
  },
  dayBackground: {
    stops: [
      [0, '#f5f3ec'],
      [0.6, '#f1efe6'],
      [1, '#f4f2ea'],
    ],
    glows: [
      { x: 0.3, y: 0.3, r: 0.4, colour: '#e3dcff', a: 0.5 },
      { x: 0.75, y: 0.7, r: 0.35, colour: '#d3efe9', a: 0.45 },
    ],
    dots: '#2b2f6b0c',
  },
  init,

  frame(surface, { stars, links }, { time, energy }) {
    // Of 40 links, 18 show at rest and all 40 at full energy. The last one shown is the growing
    // one, so another link takes that part whenever the count changes.
    const count = Math.round(links.length * (0.45 + 0.55 * energy));
    links.slice(0, count).forEach((link, place) => {
      drawLink(surface, link, time, place === count - 1, 0.14 + 0.08 * energy);
    });
    // Comes after the links, so that a star covers any link that crosses it.
    for (const star of stars) drawStar(surface, star, time);
  },
};
