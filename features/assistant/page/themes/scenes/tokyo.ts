// Working late at a desk: a window on a city in the rain, code on a screen, and a crow on a neon sign.

import { cellHash } from '../cells.ts';
import { mixColour, parseHexColour, withAlpha } from '../colour.ts';
import {
  listOf,
  modulo,
  pick,
  type SceneDescriptor,
  type SceneMoment,
  type SceneSurface,
  seededRandom,
} from './kit.ts';
import { createPalettes } from './palette.ts';

const paletteOf = createPalettes({
  frame: ['#070b15', '#4d5664'],
  towers: [
    ['#18233b', '#1d2a46', '#141d33'],
    ['#8fa3bd', '#a3b4ca', '#7b90ab'],
  ],
  lit: [
    ['#ffd48a', '#ffb36b', '#9fd0ff', '#ff8fb4'],
    ['#e4eef9', '#5d7290', '#d6e4f3'],
  ],
  rain: ['#cfe3ff', '#4f6c8c'],
  desk: ['#2e211b', '#b08c6a'],
  deskEdge: ['#4a362b', '#8a6648'],
  screen: ['#16223a', '#eef2f7'],
  code: [
    ['#7fb4ff', '#c7a6ff', '#8fe3c4', '#ffcf8a'],
    ['#3b6fd4', '#7b4fd4', '#1f9a6f', '#c27a12'],
  ],
  cup: ['#d9d2c5', '#fbfaf7'],
  tea: ['#7a4a2b', '#a0612e'],
  steam: ['#e8eefc', '#8a9bb0'],
  neon: ['#ff4fa3', '#c98aa8'],
  neonDim: ['#8a2f66', '#9a6a82'],
});
const SUN = parseHexColour('#fff1c2');

/**
 * The crow has one set of colours for day and night, so these do not go through `paletteOf`.
 */
const CROW_COLOURS = {
  b: parseHexColour('#10131c'), // body
  h: parseHexColour('#3b4a78'), // wing
  e: parseHexColour('#ffe08a'), // eye
  k: parseHexColour('#8a8f9c'), // beak
  t: parseHexColour('#0b0d14'), // tail
  l: parseHexColour('#5a5d68'), // legs
};
const CROW_BODY = ['  bbbbbb    ', '  bhhbbbbb  ', '   bbhbbbbbt', '    bbbbbtt ', '     l  l   '];
/**
 * Both poses share the body and have 12-character rows, so only the head changes when the crow
 * looks back.
 */
const CROW = ['  bbb       ', ' bebbb      ', 'kkbbbb      ', ...CROW_BODY];
const CROW_LOOKING_BACK = ['   bbb      ', '  bbebb     ', '  bbbbkk    ', ...CROW_BODY];

type State = ReturnType<typeof init>;

function init() {
  const random = seededRandom(21);
  return {
    towers: buildCity(random),
    drops: listOf(160, () => ({
      x: random(),
      y: random(),
      speed: random(1.5, 5.5),
      length: 1 + Math.floor(random(0, 3)),
    })),
  };
}

function buildCity(random: ReturnType<typeof seededRandom>) {
  const towers = [];
  // Towers are laid from left to right in shares of the window until they pass its right edge. The
  // smallest width of 0.04 makes sure the loop ends. The last tower may stick out beyond 1, and
  // `drawCity` cuts it off.
  for (let x = 0; x < 1; ) {
    const width = random(0.04, 0.11);
    // The colour is an index from 0 to 2, for the three tower colours of either hour.
    towers.push({ x, width, height: random(0.12, 0.36), colour: Math.floor(random(0, 3)) });
    x += width + random(0, 0.012);
  }
  return towers;
}

/** The glass of the window; `right` and `bottom` are the first cells beyond it. */
function windowOf({ cols, rows }: SceneSurface) {
  const left = Math.round(0.06 * cols);
  const right = Math.round(0.94 * cols);
  const top = Math.round(0.06 * rows);
  const bottom = Math.round(0.64 * rows);
  // On 60 columns the glass runs from column 4 up to but not including 56, so its width is 52.
  return { left, right, top, bottom, width: right - left, height: bottom - top };
}

function drawCity(surface: SceneSurface, towers: State['towers'], time: number): void {
  const { towers: colours } = paletteOf(surface);
  const { left, right, top, bottom, width, height } = windowOf(surface);
  for (const tower of towers) {
    const start = left + Math.round(tower.x * width);
    // A tower is at least two cells wide, so it does not vanish in a small window, and it ends at
    // the glass.
    const end = Math.min(right, start + Math.max(2, Math.round(tower.width * width)));
    const roof = Math.max(top, bottom - Math.round(tower.height * height * 1.6));
    for (let row = roof; row < bottom; row++) {
      for (let col = start; col < end; col++) {
        const light = windowLight(surface, col, row, time);
        if (light === null) surface.cell(col, row, pick(colours, tower.colour), ' ');
        else surface.cell(col, row, light);
      }
    }
  }
}

/** People switch their lights every seven seconds, not all at once. */
function windowLight(surface: SceneSurface, col: number, row: number, time: number): number | null {
  // Only every second cell, as on a chessboard, can be a lit window, so there is always wall
  // between neighbours in a row.
  if ((col + row) % 2 !== 0) return null;
  const { lit } = paletteOf(surface);
  // The column's hash shifts the moment of change, so a column switches as one while others switch
  // at other times. With a hash of 0.2 the turn goes from 2 to 3 at time 14.
  const turn = Math.floor(time / 7 + 5 * cellHash(col, 3, 1));
  const isLit = cellHash(col, row, turn) < (surface.day ? 0.22 : 0.18);
  // This hash leaves out the turn, so a window has the same colour whenever its light comes back
  // on.
  return isLit ? pick(lit, Math.floor(cellHash(row, col, 2) * lit.length)) : null;
}

function drawRain(surface: SceneSurface, drops: State['drops'], time: number): void {
  const { rain } = paletteOf(surface);
  const { left, top, width, height } = windowOf(surface);
  const opacity = surface.day ? 0.3 : 0.17;
  for (const { x, y, speed, length } of drops) {
    // The fall is counted in rows from the top of the glass and wraps at its height, so a drop
    // that reaches the bottom starts again above.
    const fallen = modulo(y * height + time * speed, height);
    const col = left + x * width + 0.4 * Math.sin(0.6 * time + 9 * y);
    // The tail is drawn upwards from the head. Stopping at `fallen` keeps it from reaching over
    // the top of the glass. With at most three parts, the opacity stays above zero even at night:
    // 0.17, 0.12, 0.07.
    for (let part = 0; part < length && part <= fallen; part++) {
      const colour = withAlpha(rain, opacity - 0.05 * part);
      surface.cell(col, top + fallen - part, colour, part === 0 ? ':' : '|');
    }
  }
}

function drawWindowFrame(surface: SceneSurface): void {
  const { frame } = paletteOf(surface);
  const { left, right, top, bottom, width, height } = windowOf(surface);
  surface.rect(left - 1, top - 1, width + 2, 1, frame, ' ');
  surface.rect(left - 1, bottom, width + 2, 1, frame, ' ');
  // The two sides lie just outside the glass, while the third bar divides it at 0.62 of its width.
  for (const col of [left - 1, right, left + Math.round(0.62 * width)]) {
    surface.rect(col, top - 1, 1, height + 2, frame, ' ');
  }
}

/**
 * Desk, screen and cup all measure from this row, so they move together.
 */
function deskRow({ rows }: SceneSurface): number {
  return Math.round(0.76 * rows);
}

function drawDesk(surface: SceneSurface): void {
  const { desk, deskEdge } = paletteOf(surface);
  surface.rect(0, deskRow(surface), surface.cols, 1, deskEdge, ' ');
  surface.rect(0, deskRow(surface) + 1, surface.cols, 2, desk, ' ');
}

function drawScreen(surface: SceneSurface, { time, stir }: SceneMoment): void {
  const { frame, screen, code } = paletteOf(surface);
  // The least width of 8 matters to the code lines below, whose length is drawn from width - 5.
  const width = Math.max(8, Math.round(0.22 * surface.cols));
  const height = Math.max(5, Math.round(0.38 * width));
  const left = Math.round(0.56 * surface.cols);
  const top = deskRow(surface) - height - 1;
  surface.rect(left - 1, top - 1, width + 2, height + 2, frame, ' ');
  surface.rect(left, top, width, height, screen, ' ');
  surface.rect(left + Math.round(width / 2) - 1, top + height, 2, 1, frame, ' ');

  // Whole lines only, so the text moves by full rows. `stir` adds four lines for each unit, which
  // speeds up the typing as energy rises.
  const scrolled = Math.floor(0.6 * time + 4 * stir);
  for (let row = 1; row < height; row++) {
    // Indent, length and colour hang on the line number and not on the row, so a line keeps its
    // look as it moves up.
    const line = scrolled + row - 1;
    const indent = Math.floor(3 * cellHash(line, 1, 3));
    // The longest line is width - 4. With the greatest indent of 2 and the margin of 1 it still
    // ends one cell before the edge of the screen.
    const length = 2 + Math.floor(cellHash(line, 2, 3) * (width - 5));
    const colour = mixColour(screen, pick(code, line), 0.7);
    surface.rect(left + 1 + indent, top + row, length, 1, colour, ' ');
  }
  // The cursor is on for half a second and off for the next.
  const isCursorOn = Math.floor(2 * time) % 2 === 0;
  if (isCursorOn) surface.cell(left + 2, top + height - 1, pick(code, 0), '▌');
}

function drawCup(surface: SceneSurface, time: number): void {
  const { cup, tea, steam } = paletteOf(surface);
  const col = Math.round(0.3 * surface.cols);
  const row = deskRow(surface);
  surface.rect(col - 2, row - 3, 4, 3, cup, ' ');
  surface.rect(col - 1, row - 3, 2, 1, tea, ' ');
  surface.cell(col + 2, row - 2, cup, ' ');
  for (let wisp = 0; wisp < 5; wisp++) {
    // Five wisps, a fifth of a cycle apart, each rise 6 rows in two seconds. The sway grows with
    // `rise`, so the steam leaves the cup at one point and spreads as it fades.
    const rise = modulo(0.5 * time + wisp / 5, 1);
    const x = col + 1.2 * rise * Math.sin(1.3 * time + 1.7 * wisp);
    const colour = withAlpha(steam, (surface.day ? 0.45 : 0.28) * (1 - rise));
    surface.cell(x, row - 4 - 6 * rise, colour, '~');
  }
}

function drawSign(surface: SceneSurface, time: number): void {
  const { neon, neonDim } = paletteOf(surface);
  const { top, bottom } = windowOf(surface);
  const col = Math.round(0.8 * surface.cols);
  // The hash is asked anew three times a second, so a flicker lasts at least a third of a second.
  // By day the sign is steady.
  const isFlickering = !surface.day && cellHash(Math.floor(3 * time), 5, 6) < 0.04;
  const middle = isFlickering ? neonDim : neon;
  const side = isFlickering ? neonDim : mixColour(neon, neonDim, 0.45);
  for (let row = top + 3; row <= bottom - 2; row++) {
    surface.cell(col - 1, row, side, ' ');
    surface.cell(col, row, middle, row % 3 === 0 ? '≡' : ' ');
    surface.cell(col + 1, row, side, ' ');
  }
  // The pose is held for 3.5 seconds at a time, and the crow looks back in those whose hash is
  // under 0.3.
  const isLookingBack = cellHash(Math.floor(time / 3.5), 9, 4) < 0.3;
  surface.sprite(isLookingBack ? CROW_LOOKING_BACK : CROW, CROW_COLOURS, col, bottom - 4);
}

export const TOKYO: SceneDescriptor<State> = {
  id: 'tokyo',
  chars: ':|.',
  shimmer: 0.3,
  background: {
    stops: [
      [0, '#0a1224'],
      [0.55, '#131f3a'],
      [1, '#0b0f1a'],
    ],
    glows: [
      { x: 0.5, y: 0.6, r: 0.45, colour: '#ff7a59', a: 0.14 },
      { x: 0.62, y: 0.78, r: 0.22, colour: '#5d8bff', a: 0.22 },
    ],
    dots: '#b4c8ff0d',
  },
  dayBackground: {
    stops: [
      [0, '#c9def3'],
      [0.5, '#e4edf6'],
      [0.62, '#efe6d8'],
      [1, '#e6d9c6'],
    ],
    glows: [
      { x: 0.25, y: 0.12, r: 0.35, colour: '#fff6d8', a: 0.6 },
      { x: 0.62, y: 0.78, r: 0.25, colour: '#ffffff', a: 0.4 },
    ],
    dots: '#4d566410',
  },
  init,

  frame(surface, { towers, drops }, moment) {
    const { time, energy } = moment;
    const { left, top, width } = windowOf(surface);
    if (surface.day) surface.disc(left + 0.22 * width, top + 4, 2.6, SUN, ' ');
    drawCity(surface, towers, time);
    // Rain is thinner by day: 19 to 83 of the 160 drops as energy goes from 0 to 1, against 56 to
    // 160 at night.
    const rain = surface.day ? 0.12 + 0.4 * energy : 0.35 + 0.65 * energy;
    drawRain(surface, drops.slice(0, Math.round(160 * rain)), time);
    // The frame follows the city and rain so that it lies over their edges; the things in the room
    // come after it because they stand in front of the window.
    drawWindowFrame(surface);
    drawDesk(surface);
    drawScreen(surface, moment);
    drawCup(surface, time);
    drawSign(surface, time);
  },
};
