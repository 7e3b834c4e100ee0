// The grid of cells that a scene or a film fills and the painter shows.

import type { CellField } from './types.ts';

export function createCellField(cols: number, rows: number, aspect: number): CellField {
  const count = cols * rows;
  return {
    cols,
    rows,
    aspect,
    day: false,
    fill: new Uint32Array(count),
    glyph: new Uint16Array(count),
    glyphs: [],
  };
}

export function clearCellField(field: CellField): void {
  field.fill.fill(0);
  field.glyph.fill(0);
}

/** Looks random from 0 to 1, and is always the same for the same three whole numbers. */
export function cellHash(x: number, y: number, z: number): number {
  const mixed =
    Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul((z | 0) + 1, 1274126177);
  const hash = Math.imul(mixed ^ (mixed >>> 13), 1274126177);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
}
