// A violet gem that turns and breathes, with sparks flying off it.

import { mixColour, withAlpha } from '../colour.ts';
import {
  FULL_TURN,
  listOf,
  modulo,
  type Paint,
  pick,
  type SceneDescriptor,
  type SceneSurface,
  seededRandom,
} from './kit.ts';
import { createPalettes } from './palette.ts';

/**
 * Both lists of `facets` hold six colours, one for each of the six sectors that `paintGem` cuts.
 */
const paletteOf = createPalettes({
  facets: [
    ['#f2a3e6', '#c86fd8', '#8f5cf0', '#6a46c8', '#e9c3ff', '#b45bc9'],
    ['#c04fb0', '#8a3fb8', '#5b36c9', '#3f2a8f', '#d07fe0', '#7a3aa0'],
  ],
  core: ['#fff1fb', '#fdf4ff'],
  rim: ['#4a2f8f', '#3a2470'],
  halo: ['#b98cff', '#8a5cf0'],
  spark: ['#ffd6f6', '#b04fc0'],
});

type State = ReturnType<typeof init>;

function init() {
  const random = seededRandom(11);
  // `frame` repeats the count of 36 when it works out how many sparks to show, so the two numbers
  // must change together.
  return {
    sparks: listOf(36, () => ({
      angle: random(0, FULL_TURN),
      speed: random(0.35, 0.95),
      phase: random(),
      life: random(2.5, 5),
    })),
    dust: listOf(60, () => ({ x: random(), y: random(), phase: random(0, 10) })),
  };
}

function drawDust(surface: SceneSurface, dust: State['dust'], time: number): void {
  const { halo } = paletteOf(surface);
  for (const { x, y, phase } of dust) {
    const glow = Math.sin(0.9 * time + phase);
    // Specks show only near the top of their sine, with an opacity between about 0.17 and 0.22, so
    // the dust stays faint.
    if (glow <= 0.55) continue;
    surface.cell(x * surface.cols, y * surface.rows, withAlpha(halo, 0.1 + 0.12 * glow), '·');
  }
}

/** `x` and `y` are shares of the gem's half width and height. */
function paintGem(x: number, y: number, time: number, turn: number, surface: SceneSurface): Paint {
  const { facets, core, rim } = paletteOf(surface);
  // Adding the two shares makes the outline a diamond. (0.5, 0.3) gives 0.8 and is a facet, (0.6,
  // 0.35) gives 0.95 and is rim, and (0.8, 0.3) gives 1.1 and lies outside.
  const depth = Math.abs(x) + Math.abs(y);
  if (depth > 1) return null;
  if (depth > 0.9) return rim;
  const angle = Math.atan2(y, x) + turn;
  // `atan2` can be negative and `turn` keeps growing, so this index may fall below 0 or above 5;
  // it relies on `pick` to bring it into the list.
  const facet = pick(facets, Math.floor((angle / FULL_TURN) * 6));
  if (depth < 0.18) return [mixColour(core, facet, 0.25), '+'];
  // The bright side travels round the gem. Its strength falls to nothing towards the edge through
  // 1 - depth, so the facets stay distinct near the rim.
  const light = 0.5 + 0.5 * Math.cos(angle - 0.7 * time);
  return mixColour(facet, core, light * 0.35 * (1 - depth));
}

export const ORB: SceneDescriptor<State> = {
  id: 'orb',
  style: 'ascii',
  ramp: ' ·░▒▓█',
  chars: '+*:·',
  shimmer: 0.5,
  background: {
    stops: [
      [0, '#120a26'],
      [0.6, '#1b1038'],
      [1, '#0c0818'],
    ],
    glows: [
      { x: 0.5, y: 0.42, r: 0.42, colour: '#8f5cf0', a: 0.3 },
      { x: 0.5, y: 0.42, r: 0.16, colour: '#f2a3e6', a: 0.22 },
    ],
    dots: '#c8b4ff10',
  },
  dayBackground: {
    stops: [
      [0, '#f6f1fb'],
      [0.6, '#efe7f8'],
      [1, '#f4f0f9'],
    ],
    glows: [
      { x: 0.5, y: 0.42, r: 0.42, colour: '#d9c4ff', a: 0.5 },
      { x: 0.5, y: 0.42, r: 0.16, colour: '#ffffff', a: 0.6 },
    ],
    dots: '#5b36c90c',
  },
  init,

  frame(surface, { sparks, dust }, { time, energy, stir }) {
    const { cols, rows, aspect } = surface;
    const { halo, spark } = paletteOf(surface);
    const x = 0.5 * cols;
    const y = 0.42 * rows;
    const pulse = 1 + (0.03 + 0.06 * energy) * Math.sin(1.4 * time + 2 * stir);
    // Rows times aspect gives the height in column widths, so the gem is sized by the shorter
    // side. On 60 by 40 cells with an aspect of 20/17 that is 0.2 × 47, or about 9.4 columns.
    const radius = 0.2 * Math.min(cols, rows * aspect) * pulse;
    drawDust(surface, dust, time);

    const ring = radius * (1.45 + 0.08 * Math.sin(0.8 * time));
    const ringColour = withAlpha(halo, 0.16 + 0.12 * energy);
    // The ring reaches 0.6 to either side of its radius, so the extra 1 in the extent leaves room
    // for its outer half.
    surface.shape(x, y, ring + 1, 0, (dx, dy) =>
      Math.abs(Math.hypot(dx, dy) - ring) <= 0.6 ? ringColour : null,
    );

    // Energy 0 leaves about a third of the sparks and energy 1 shows all 36. Taking them from the
    // front of the list keeps the same sparks in view while the number changes.
    for (const { angle, speed, phase, life } of sparks.slice(
      0,
      Math.round(36 * (0.35 + 0.65 * energy)),
    )) {
      // One flight takes life / speed seconds: 8 for a life of 4 and a speed of 0.5. On the way
      // the spark goes from 1.1 to 3.5 radii and fades from full to a quarter.
      const way = modulo((time * speed) / life + phase, 1);
      const distance = radius * (1.1 + 2.4 * way);
      const direction = angle + 0.05 * time;
      surface.cell(
        x + distance * Math.cos(direction),
        y + (distance * Math.sin(direction)) / aspect,
        withAlpha(spark, 0.25 + 0.75 * (1 - way)),
        way < 0.4 ? '*' : '·',
      );
    }

    const turn = 0.25 * time + 0.6 * stir;
    // The gem is drawn last so that it lies over the dust and the sparks close to it.
    surface.shape(x, y, radius + 1, 0, (dx, dy) =>
      paintGem(dx / radius, dy / (1.25 * radius), time, turn, surface),
    );
  },
};
