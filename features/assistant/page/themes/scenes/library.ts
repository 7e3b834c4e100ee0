// Four shelves whose books catch the light now and then, and an open book that turns its pages.

import { cellHash } from '../cells.ts';
import { mixColour, withAlpha } from '../colour.ts';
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
  spines: [
    ['#8c2f39', '#24406b', '#2f5d43', '#b9812f', '#5d3a6e', '#2a6b6f', '#a8553a', '#6b6f2a'],
    ['#a3343f', '#2f5a96', '#3a7a52', '#c98a22', '#7a4a96', '#2a8a8f', '#c4603a', '#7f8a2a'],
  ],
  shelf: ['#5a3d28', '#a87b52'],
  shelfEdge: ['#7a5638', '#7d5636'],
  page: ['#efe4cc', '#efe6d2'],
  pageShade: ['#d8c9a8', '#d9ccb0'],
  ink: ['#9a8a6a', '#4a3c28'],
  cover: ['#6b2a2a', '#8a3030'],
  glint: ['#ffe9b0', '#ffd27a'],
  dust: ['#ffe7b8', '#b8873a'],
});

/** Seconds from one page to the next. */
const PAGE_TIME = 3.2;

type State = ReturnType<typeof init>;
type Shelf = State['shelves'][number];

/**
 * The shelves share one random sequence and so get different books, yet the same ones on each
 * start. The dust is drawn after them, so a change to how shelves are filled moves the dust too.
 */
function init() {
  const random = seededRandom(41);
  return {
    shelves: listOf(4, () => fillShelf(random)),
    dust: listOf(50, () => ({ x: random(), y: random(), phase: random(0, 10) })),
  };
}

function fillShelf(random: ReturnType<typeof seededRandom>) {
  const books = [];
  // Books are added until the shelf is full, and x advances at the end of the body. The last one
  // may stick out past 1; the surface drops the cells outside the grid.
  for (let x = 0; x < 1; ) {
    const width = random(0.012, 0.032);
    const height = random(0.6, 0.98);
    // Gives 0 to 7, one for each of the eight spine colours.
    const spine = Math.floor(random(0, 8));
    books.push({ x, width, height, spine, isBanded: random() < 0.4 });
    // About one book in twelve is followed by a wide gap; the others stand almost touching.
    x += width + (random() < 0.08 ? 0.03 : 0.002);
  }
  return books;
}

function drawShelf(surface: SceneSurface, books: Shelf, shelf: number, moment: SceneMoment): void {
  const { cols, rows } = surface;
  const { spines, glint, shelf: wood, shelfEdge } = paletteOf(surface);
  const spacing = Math.max(4, Math.round(0.17 * rows));
  // The row the books stand on. With 40 rows the spacing is 7, so the four edges lie at rows 9,
  // 16, 23 and 30.
  const edge = Math.round(0.04 * rows) + (shelf + 1) * spacing;
  // A counter that picks which books are lit. It moves on every 2 seconds at energy 0 and twice a
  // second at a steady energy of 1.
  const turn = Math.floor(0.5 * moment.time + 1.5 * moment.stir);
  surface.rect(0, edge, cols, 1, shelfEdge, ' ');
  surface.rect(0, edge + 1, cols, 1, wood, ' ');
  for (const { x, width, height, spine, isBanded } of books) {
    const left = Math.round(x * cols);
    const wide = Math.max(1, Math.round(width * cols));
    // At most one row less than the spacing, so a book never reaches the edge of the shelf above.
    const high = Math.max(2, Math.round(height * (spacing - 1)));
    // The hash gives the same answer for a book during a whole turn, so its light holds instead of
    // flickering with each frame. The threshold rises from 0.02 to 0.07 at energy 1.
    const isLit = cellHash(left, shelf, turn) < 0.02 + 0.05 * moment.energy;
    const colour = mixColour(pick(spines, spine), glint, isLit ? 0.55 : 0);
    surface.rect(left, edge - high, wide, high, colour, ' ');
    if (!isBanded) continue;
    const band = mixColour(colour, glint, 0.45);
    // The bands sit one row in from the top and the bottom of the spine: a book 6 high has them 5
    // and 2 rows above the edge.
    surface.rect(left, edge - high + 1, wide, 1, band, '=');
    surface.rect(left, edge - 2, wide, 1, band, '=');
  }
}

function drawOpenBook(surface: SceneSurface, time: number): void {
  const { page, pageShade, cover, glint } = paletteOf(surface);
  const width = Math.max(8, Math.round(0.16 * surface.cols));
  const height = Math.max(4, Math.round(0.13 * surface.rows));
  const middle = Math.round(surface.cols / 2);
  // Leaves the last row of the grid for the cover, which lies directly under the pages.
  const top = surface.rows - height - 1;
  surface.rect(middle - width - 1, top + height, 2 * width + 2, 1, cover, ' ');
  drawPage(surface, middle - width, top, width, height, pageShade, 1);
  drawPage(surface, middle, top, width, height, page, 3);

  // Runs from 0 to 2 within a page time. The leaf moves during the first half, 1.6 seconds, and
  // the book lies still for the rest.
  const turning = 2 * modulo(time / PAGE_TIME, 1);
  if (turning >= 1) return;
  const lift = Math.round(2 * Math.sin(turning * Math.PI));
  // The leaf goes from the right rim to the left one. Halfway, at 0.5, it stands over the middle
  // and is lifted by 2 rows.
  const x = middle + width * (1 - 2 * turning);
  surface.rect(x, top - lift, 1, height, mixColour(page, glint, 0.3), '|');
}

function drawPage(
  surface: SceneSurface,
  left: number,
  top: number,
  width: number,
  height: number,
  colour: number,
  seed: number,
): void {
  surface.rect(left, top, width, height, colour, ' ');
  const ink = mixColour(colour, paletteOf(surface).ink, 0.45);
  // The first and last row of a page stay blank, so the smallest page, 4 high, has two lines.
  for (let line = 1; line <= height - 2; line++) {
    // The length depends on the line and the page's seed but not on time, so the text stays put.
    // The seeds 1 and 3 keep the two pages from looking alike.
    const length = Math.round(width * (0.5 + 0.4 * cellHash(line, seed, 5)));
    surface.rect(left + 1, top + line, length - 2, 1, ink, '-');
  }
}

function drawDust(surface: SceneSurface, dust: State['dust'], time: number): void {
  for (const { x, y, phase } of dust) {
    const light = Math.sin(0.8 * time + phase);
    // Dust is visible for less than half of its cycle and drawn faintly even at its brightest,
    // with an alpha of 0.32.
    if (light < 0.3) continue;
    surface.cell(
      0.6 * x * surface.cols + 2 * Math.sin(0.3 * time + phase),
      0.8 * y * surface.rows,
      withAlpha(paletteOf(surface).dust, 0.12 + 0.2 * light),
      '·',
    );
  }
}

export const LIBRARY: SceneDescriptor<State> = {
  id: 'library',
  chars: '=|:',
  shimmer: 0.15,
  background: {
    stops: [
      [0, '#140d08'],
      [0.6, '#1d140d'],
      [1, '#0d0906'],
    ],
    glows: [
      { x: 0.22, y: 0.12, r: 0.45, colour: '#ffb85c', a: 0.2 },
      { x: 0.5, y: 0.85, r: 0.3, colour: '#ffd99a', a: 0.12 },
    ],
    dots: '#ffe0b00a',
  },
  dayBackground: {
    stops: [
      [0, '#f3ead9'],
      [0.6, '#ece0c8'],
      [1, '#e2d3b6'],
    ],
    glows: [
      { x: 0.22, y: 0.12, r: 0.45, colour: '#ffffff', a: 0.6 },
      { x: 0.5, y: 0.85, r: 0.3, colour: '#fff3d6', a: 0.4 },
    ],
    dots: '#7d563610',
  },
  init,

  frame(surface, { shelves, dust }, moment) {
    shelves.forEach((books, shelf) => {
      drawShelf(surface, books, shelf, moment);
    });
    // The book comes after the shelves to stand in front of them, and the dust last to float
    // before both.
    drawOpenBook(surface, moment.time);
    drawDust(surface, dust, moment.time);
  },
};
