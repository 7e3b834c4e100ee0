// Planets on tilted orbits round a sun; a comet passes when much goes on.

import { mixColour, withAlpha } from '../colour.ts';
import {
  FULL_TURN,
  listOf,
  modulo,
  pick,
  type SceneDescriptor,
  type SceneSurface,
  seededRandom,
} from './kit.ts';
import { createPalettes } from './palette.ts';

const paletteOf = createPalettes({
  planets: [
    ['#5ed1c4', '#ff8a6b', '#9b7bff', '#6fa8ff'],
    ['#1f9a8a', '#e0563a', '#6b4fd8', '#2f6fd0'],
  ],
  sun: ['#ffcf5a', '#f2a516'],
  sunCore: ['#fff4d1', '#fff1c2'],
  orbit: ['#9aa6ff', '#3f4890'],
  rock: ['#b8a98f', '#5e4e36'],
  comet: ['#dff6ff', '#2f6fd0'],
});

/** Orbits are shares of the whole system's width, speeds radians a second. */
const PLANETS = [
  { orbit: 0.17, size: 1.2, speed: 0.42, hasRing: false },
  { orbit: 0.27, size: 1.8, speed: 0.27, hasRing: false },
  { orbit: 0.39, size: 2.4, speed: 0.16, hasRing: true },
  { orbit: 0.6, size: 1.6, speed: 0.09, hasRing: false },
];

type State = ReturnType<typeof init>;

/**
 * The seed is fixed, so the belt looks the same each time. Its orbits, 0.47 to 0.53, lie in the
 * gap between the third planet at 0.39 and the fourth at 0.6. The count of 110 appears again in
 * `frame` and has to change with it.
 */
function init() {
  const random = seededRandom(17);
  return listOf(110, () => ({
    angle: random(0, FULL_TURN),
    orbit: random(0.47, 0.53),
    speed: random(0.05, 0.09),
  }));
}

/**
 * The system's width in columns, limited by the tighter side. With 100 columns, 40 rows and an
 * aspect of 2 it is the smaller of 62 and 100, so the outermost orbit reaches 37.2 columns to each
 * side and, flattened, 9.3 rows up and down.
 */
function scaleOf({ cols, rows, aspect }: SceneSurface): number {
  return Math.min(0.62 * cols, 1.25 * rows * aspect);
}

/** Orbits are seen from the side: half as high as they are wide. */
function placeOn(surface: SceneSurface, orbit: number, angle: number): [x: number, y: number] {
  const { cols, rows, aspect } = surface;
  const radius = orbit * scaleOf(surface);
  return [
    cols / 2 + Math.cos(angle) * radius,
    rows / 2 + (Math.sin(angle) * radius * 0.5) / aspect,
  ];
}

function drawOrbits(surface: SceneSurface): void {
  const colour = withAlpha(paletteOf(surface).orbit, 0.22);
  for (const { orbit } of PLANETS) {
    // More points on wider orbits, of which every second one is drawn: at a scale of 62, the orbit
    // of 0.6 has 82 points and shows 41 dots.
    const points = Math.round(orbit * scaleOf(surface) * 2.2);
    for (let point = 0; point < points; point += 2) {
      surface.cell(...placeOn(surface, orbit, (point / points) * FULL_TURN), colour, '·');
    }
  }
}

function drawPlanet(surface: SceneSurface, place: number, angle: number): void {
  const { planets, sunCore } = paletteOf(surface);
  const { orbit, size, hasRing } = pick(PLANETS, place);
  const colour = pick(planets, place);
  // Runs from 0 at the right end of the orbit to 1 at the left end, so the share of the sun's
  // colour goes from 0.15 to 0.35.
  const light = 0.5 + 0.5 * Math.cos(angle + Math.PI);
  const [x, y] = placeOn(surface, orbit, angle);
  surface.disc(x, y, 1.5 * size, mixColour(colour, sunCore, 0.15 + 0.2 * light));
  if (!hasRing) return;
  const ring = withAlpha(mixColour(colour, sunCore, 0.4), 0.7);
  surface.shape(x, y, 3 * size + 1, 0.25, (dx, dy) => {
    // Distance from the centre of a flat ellipse, 1 being its line. For size 2.4 it is 7.2 wide
    // and 1.98 high to each side, while the planet's radius is 3.6. Points within that radius stay
    // empty, so the ring shows only beside the planet and never covers it.
    const edge = Math.hypot(dx / (3 * size), dy / (0.825 * size));
    return edge > 0.85 && edge < 1.1 && Math.hypot(dx, dy) > 1.5 * size ? ring : null;
  });
}

function drawSun(surface: SceneSurface): void {
  const { sun, sunCore } = paletteOf(surface);
  const radius = 0.09 * scaleOf(surface);
  const [x, y] = placeOn(surface, 0, 0);
  // The faint halo goes first, so that the solid disc lies on top of it.
  surface.disc(x, y, 1.6 * radius, withAlpha(sun, 0.18));
  surface.shape(x, y, radius + 1, 0, (dx, dy) => {
    const distance = Math.hypot(dx, dy) / radius;
    if (distance > 1) return null;
    return distance < 0.35 ? [sunCore, '*'] : mixColour(sunCore, sun, distance);
  });
}

function drawComet(surface: SceneSurface, time: number, energy: number): void {
  // One pass takes 1 / 0.12, about 8.3 seconds of scene time. The head starts a tenth of the width
  // beyond the right edge and ends a fifth beyond the left, so its jump back is not seen.
  const way = modulo(0.12 * time, 1);
  const x = surface.cols * (1.1 - 1.3 * way);
  const y = surface.rows * (0.1 + 0.35 * way);
  for (let part = 0; part < 9; part++) {
    // Needs an energy above 0.4, or the opacity is no longer positive; `frame` calls it only above
    // 0.55. At full energy it falls from 0.54 at the head to about 0.11 at the last part.
    const colour = withAlpha(paletteOf(surface).comet, (0.9 - 0.09 * part) * (energy - 0.4));
    surface.cell(x + 1.5 * part, y - 0.45 * part, colour, part === 0 ? '*' : '-');
  }
}

export const ARMILLARY: SceneDescriptor<State> = {
  id: 'armillary',
  style: 'ascii',
  ramp: ' .·oO@',
  chars: '·:+',
  shimmer: 0.2,
  background: {
    stops: [
      [0, '#07060e'],
      [0.5, '#100c22'],
      [1, '#06050c'],
    ],
    glows: [
      { x: 0.5, y: 0.5, r: 0.3, colour: '#ffb347', a: 0.16 },
      { x: 0.2, y: 0.15, r: 0.3, colour: '#5b4bd6', a: 0.12 },
    ],
    dots: '#d6c8ff0b',
  },
  dayBackground: {
    stops: [
      [0, '#eef3fb'],
      [0.5, '#f4f2fa'],
      [1, '#eef0f8'],
    ],
    glows: [
      { x: 0.5, y: 0.5, r: 0.3, colour: '#ffe7a8', a: 0.55 },
      { x: 0.2, y: 0.15, r: 0.3, colour: '#d8d2ff', a: 0.4 },
    ],
    dots: '#3f2a8f0a',
  },
  init,

  frame(surface, rocks, { time, energy }) {
    drawOrbits(surface);
    const rockColour = withAlpha(paletteOf(surface).rock, 0.35);
    // Between 44 rocks at rest and all 110 at full energy. They are taken from the front of the
    // list, so the same rocks stay when the number changes.
    for (const { angle, orbit, speed } of rocks.slice(0, Math.round(110 * (0.4 + 0.6 * energy)))) {
      surface.cell(...placeOn(surface, orbit, angle + speed * time), rockColour, '·');
    }

    const angles = PLANETS.map(({ speed }, place) => time * speed + 1.9 * place);
    const drawPlanets = (isBehind: boolean) =>
      angles.forEach((angle, place) => {
        // A negative sine places a planet in the upper half of its orbit, which counts as behind
        // the sun. Those are drawn before the sun and the rest after it; a sine of exactly 0
        // belongs to the front.
        if (Math.sin(angle) < 0 === isBehind) drawPlanet(surface, place, angle);
      });
    drawPlanets(true);
    drawSun(surface);
    drawPlanets(false);
    if (energy > 0.55) drawComet(surface, time, energy);
  },
};
