// The window as a board for names: where a point of the scene is on it, what stands where, and how
// many notes a name would cover. Nothing is allocated while the camera turns.

import { Matrix4, type PerspectiveCamera } from 'three';

const MOST_BOXES = 120;
/** Notes are counted in squares of this many pixels. */
export const SQUARE = 20;
const COLUMNS = 256;
const ROWS = 160;
const EDGE = 8;
/** The controls of the window stand above this. */
export const TOP_EDGE = 38;

export type Board = ReturnType<typeof createBoard>;

export function createBoard() {
  const clip = new Matrix4();
  const boxes = new Float32Array(MOST_BOXES * 4);
  const crowd = new Uint8Array(COLUMNS * ROWS);
  let count = 0;
  let taken = [0, 0] as readonly [left: number, right: number];
  let width = 1;
  let height = 1;
  /** The last point looked up, in pixels; `depth` is its distance ahead of the camera. */
  const spot = { x: 0, y: 0, depth: 0 };

  const board = {
    spot,
    get width(): number {
      return width;
    },
    get height(): number {
      return height;
    },
    /** Panels cover this much of the window at both sides. */
    setFree(left: number, right: number): void {
      taken = [left, right];
    },
    /** Begins a frame: nothing stands anywhere. */
    clear(camera: PerspectiveCamera): void {
      clip.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
      count = 0;
      crowd.fill(0);
      width = innerWidth;
      height = innerHeight;
    },
    /** Finds a point of the scene; false when it is behind the camera or outside the window. */
    find(x: number, y: number, z: number): boolean {
      const e = clip.elements;
      const depth = e[3]! * x + e[7]! * y + e[11]! * z + e[15]!;
      spot.depth = depth;
      spot.x = (0.5 + (0.5 * (e[0]! * x + e[4]! * y + e[8]! * z + e[12]!)) / depth) * width;
      spot.y = (0.5 - (0.5 * (e[1]! * x + e[5]! * y + e[9]! * z + e[13]!)) / depth) * height;
      return depth > 1 && spot.x > 0 && spot.x < width && spot.y > 0 && spot.y < height;
    },
    /** Takes a place; names of lesser things keep off it. */
    claim(left: number, top: number, right: number, bottom: number): void {
      if (count === MOST_BOXES) return;
      const i = count++ * 4;
      boxes[i] = left;
      boxes[i + 1] = top;
      boxes[i + 2] = right;
      boxes[i + 3] = bottom;
    },
    /** Whether a box is inside the window and at least `gap` pixels from all others. */
    isFree(left: number, top: number, right: number, bottom: number, gap: number): boolean {
      const isBeside = left < taken[0] + EDGE || right > width - taken[1] - EDGE;
      if (isBeside || top < TOP_EDGE || bottom > height - EDGE) {
        return false;
      }
      for (let i = 0; i < count * 4; i += 4) {
        if (
          left - gap < boxes[i + 2]! &&
          right + gap > boxes[i]! &&
          top - gap / 3 < boxes[i + 3]! &&
          bottom + gap / 3 > boxes[i + 1]!
        ) {
          return false;
        }
      }
      return true;
    },
    /** Counts the note at the spot found last. */
    countNote(): void {
      crowd[rowAt(spot.y) * COLUMNS + columnAt(spot.x)]!++;
    },
    /** How many notes a text would cover: one line, or all down to `bottom`. */
    notesUnder(left: number, top: number, right: number, bottom = top): number {
      let notes = 0;
      for (let row = rowAt(top); row <= rowAt(bottom); row++) {
        for (let column = columnAt(left); column <= columnAt(right); column++) {
          notes += crowd[row * COLUMNS + column]!;
        }
      }
      return notes;
    },
  };
  return board;
}

function columnAt(x: number): number {
  return Math.min(COLUMNS - 1, Math.max(0, Math.floor(x / SQUARE)));
}

function rowAt(y: number): number {
  return Math.min(ROWS - 1, Math.max(0, Math.floor(y / SQUARE)));
}
