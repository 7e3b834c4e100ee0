// What every preset scene is made with: a surface to draw on, chance that repeats itself, and the way
// from a scene to a source of the background.

import { clearCellField, createCellField } from '../cells.ts';
import { alphaOf, blueOf, colourLuma, greenOf, redOf, TRANSPARENT } from '../colour.ts';
import type {
  Backdrop,
  BackgroundDrive,
  BackgroundSource,
  BrightnessField,
  CellField,
  PresetBackgroundId,
} from '../types.ts';

export interface SceneDescriptor<State = unknown> {
  id: PresetBackgroundId;
  /** Left out for tiles. */
  style?: 'ascii';
  /** Of an ascii scene: its characters from dark to bright, the first one a space. */
  ramp?: string;
  /** Characters of the cells that the scene leaves open. */
  chars: string;
  /** How often a second they change. */
  shimmer: number;
  background: Backdrop;
  dayBackground: Backdrop;
  /** Called anew for each grid; a scene begins with the same layout every time. */
  init(surface: SceneSurface): State;
  frame(surface: SceneSurface, state: State, moment: SceneMoment): void;
}

export interface SceneMoment {
  /** Seconds of the scene. */
  time: number;
  energy: number;
  /**
   * Time, counted as fast as there was energy. What moves faster with more energy follows it: the
   * time multiplied by the energy would leap whenever that changes.
   */
  stir: number;
}

export const FULL_TURN = 2 * Math.PI;

/** A colour, maybe with a character; null leaves the cell as it is. */
export type Paint = number | readonly [colour: number, glyph: string] | null;

export type SceneSurface = ReturnType<typeof createSceneSurface>;

/** Places are cells, rounded here; what lies outside the grid is left out. */
export function createSceneSurface(field: CellField) {
  const { cols, rows, aspect, fill, glyph, glyphs } = field;

  function glyphNumber(text: string): number {
    const known = glyphs.indexOf(text);
    return known < 0 ? glyphs.push(text) : known + 1;
  }

  function cell(x: number, y: number, colour: number, text?: string): void {
    const col = Math.round(x);
    const row = Math.round(y);
    const isInside = col >= 0 && col < cols && row >= 0 && row < rows;
    if (!isInside || colour === TRANSPARENT) return;
    fill[row * cols + col] = colour;
    glyph[row * cols + col] = text ? glyphNumber(text) : 0;
  }

  function paint(x: number, y: number, painted: Paint): void {
    if (typeof painted === 'number') cell(x, y, painted);
    else if (painted) cell(x, y, painted[0], painted[1]);
  }

  /**
   * Asks `paintAt` about every cell around the centre. Distances are cell widths along the shape's own
   * axes, turned by `angle`, so that shapes stay round on the screen.
   */
  function shape(
    x: number,
    y: number,
    radius: number,
    angle: number,
    paintAt: (x: number, y: number) => Paint,
  ): void {
    const reach = radius / aspect + 1;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const lastRow = Math.min(rows - 1, Math.ceil(y + reach));
    const lastCol = Math.min(cols - 1, Math.ceil(x + radius + 1));
    for (let row = Math.max(0, Math.floor(y - reach)); row <= lastRow; row++) {
      const dy = (row - y) * aspect;
      for (let col = Math.max(0, Math.floor(x - radius - 1)); col <= lastCol; col++) {
        const dx = col - x;
        paint(col, row, paintAt(dx * cos + dy * sin, dy * cos - dx * sin));
      }
    }
  }

  return {
    cols,
    rows,
    aspect,
    cell,
    paint,
    shape,
    get day() {
      return field.day;
    },

    disc(x: number, y: number, radius: number, colour: number, text?: string): void {
      const painted = text ? ([colour, text] as const) : colour;
      shape(x, y, radius, 0, (dx, dy) => (dx * dx + dy * dy <= radius * radius ? painted : null));
    },

    rect(x: number, y: number, width: number, height: number, colour: number, text?: string): void {
      for (let row = 0; row < Math.round(height); row++) {
        for (let col = 0; col < Math.round(width); col++) {
          cell(Math.round(x) + col, Math.round(y) + row, colour, text);
        }
      }
    },

    /** Each letter that has a colour is a cell; mirrored, it looks the other way. */
    sprite(
      lines: readonly string[],
      colours: Readonly<Record<string, number>>,
      x: number,
      y: number,
      isMirrored = false,
    ): void {
      const width = Math.max(...lines.map((line) => line.length));
      const left = Math.round(x - width / 2);
      const top = Math.round(y - lines.length / 2);
      lines.forEach((line, row) => {
        for (let col = 0; col < width; col++) {
          const colour = colours[line[isMirrored ? width - 1 - col : col] ?? ' '];
          if (colour !== undefined) cell(left + col, top + row, colour);
        }
      });
    },
  };
}

export function createSceneSource<State>(scene: SceneDescriptor<State>): BackgroundSource {
  let drawn: { field: CellField; surface: SceneSurface; state: State } | null = null;
  let own: CellField | null = null;
  let lastTime = 0;
  let stir = 0;

  function sampleTiles(time: number, field: CellField, { energy }: BackgroundDrive): void {
    stir += (time - lastTime) * energy;
    lastTime = time;
    if (drawn?.field !== field) {
      const surface = createSceneSurface(field);
      drawn = { field, surface, state: scene.init(surface) };
    }
    scene.frame(drawn.surface, drawn.state, { time, energy, stir });
  }

  return {
    hasColour: true,
    ready: true,
    background: scene.background,
    dayBackground: scene.dayBackground,
    shimmer: scene.shimmer,
    sampleTiles,
    sample(time, field, drive) {
      const { cols, rows, aspect } = field;
      if (own?.cols !== cols || own.rows !== rows) own = createCellField(cols, rows, aspect);
      clearCellField(own);
      sampleTiles(time, own, drive);
      readBrightness(own, field);
    },
    setPlaying() {},
    dispose() {
      drawn = null;
      own = null;
    },
  };
}

function readBrightness({ fill }: CellField, { luma, rgb }: BrightnessField): void {
  for (let cell = 0; cell < fill.length; cell++) {
    const colour = fill[cell]!;
    luma[cell] = colourLuma(colour) * (0.4 + (0.6 * alphaOf(colour)) / 255);
    rgb?.set([redOf(colour), greenOf(colour), blueOf(colour)], cell * 3);
  }
}

export function listOf<Item>(count: number, make: (place: number) => Item): Item[] {
  return Array.from({ length: count }, (_, place) => make(place));
}

/** Numbers that look random and are the same for the same seed. */
export function seededRandom(seed: number): (from?: number, to?: number) => number {
  let state = seed >>> 0 || 1;
  return (from = 0, to = 1) => {
    state = (state + 0x6d2b79f5) >>> 0;
    let mixed = Math.imul(state ^ (state >>> 15), state | 1);
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61);
    return from + (((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32) * (to - from);
  };
}

/** Where something is that leaves on one side and comes back on the other, `margin` beyond them. */
export function wrapRange(x: number, width: number, margin: number): number {
  return modulo(x + margin, width + 2 * margin) - margin;
}

/** Begins again at the end of the list. */
export function pick<Item>(list: readonly Item[], place: number): Item {
  return list[modulo(place, list.length)]!;
}

/** Never negative, unlike `%`. */
export function modulo(value: number, divisor: number): number {
  return ((value % divisor) + divisor) % divisor;
}
