// What is known of a link, and many links as the table in which shaders read them. Those of a large
// universe go there at once: half a million small objects would hold up its start.

import { createTable, TABLE_ROOM } from '../light/shading.ts';
import type { Curve } from './curves.ts';

export interface LinkLook {
  /** Along the curve; 2 for a straight line. */
  points: number;
  ink: number;
  /** In pixels. */
  width: number;
  /** At both ends. */
  alpha: readonly [from: number, to: number];
  /** Share of the link's own ink at both ends; the rest is the ink of all threads. */
  tone: readonly [from: number, to: number];
  /** Lights up with others of the same number. */
  region?: number;
  /** Whose far side hides it. Defaults to the core. */
  body?: number;
}

export interface Link extends Curve, LinkLook {
  /** Rows of the table of notes. */
  from: number;
  to: number;
}

/** Numbers of each link: four rows of the table. */
const SIZE = 16;
const POINTS = 3;
/** More than any link has. */
const MOST_POINTS = 128;

/** Reads a link by its number: `ends` and width, the bends with region and body, its look. */
export const LINK_ROWS = `
  uniform highp sampler2D uLinks;
  struct Link { vec4 ends, bendFrom, bendTo, look; float points, ink; };
  Link linkAt(int n) {
    float at = float(n * 4);
    vec4 ends = row(uLinks, at);
    float ink = floor(ends.w / ${MOST_POINTS}.0);
    return Link(ends, row(uLinks, at + 1.0), row(uLinks, at + 2.0), row(uLinks, at + 3.0),
      ends.w - ink * ${MOST_POINTS}.0, ink);
  }`;

export class LinkTable {
  count = 0;
  /** Corners of all triangles between the points of the links. */
  corners = 0;
  /** The most points that one of them has. */
  mostPoints = 2;
  private numbers: Float32Array<ArrayBuffer>;

  /** `room`: how many links are to come; there may be more. */
  constructor(room = 1) {
    this.numbers = new Float32Array(Math.ceil((room * SIZE) / TABLE_ROOM) * TABLE_ROOM);
  }

  static of(links: readonly Link[]): LinkTable {
    const table = new LinkTable(links.length);
    for (const link of links) table.add(link.from, link.to, link, link);
    return table;
  }

  add(from: number, to: number, { bendFrom, bendTo }: Curve, look: LinkLook): void {
    const at = this.count * SIZE;
    if (at === this.numbers.length) {
      const before = this.numbers;
      this.numbers = new Float32Array(at * 2);
      this.numbers.set(before);
    }
    const { numbers } = this;
    numbers[at] = from;
    numbers[at + 1] = to;
    numbers[at + 2] = look.width;
    numbers[at + POINTS] = look.points + look.ink * MOST_POINTS;
    numbers[at + 4] = bendFrom[0];
    numbers[at + 5] = bendFrom[1];
    numbers[at + 6] = bendFrom[2];
    numbers[at + 7] = look.region ?? -9;
    numbers[at + 8] = bendTo[0];
    numbers[at + 9] = bendTo[1];
    numbers[at + 10] = bendTo[2];
    numbers[at + 11] = look.body ?? 0;
    numbers[at + 12] = look.tone[0];
    numbers[at + 13] = look.tone[1];
    numbers[at + 14] = look.alpha[0];
    numbers[at + 15] = look.alpha[1];
    this.count++;
    this.corners += (look.points - 1) * 6;
    this.mostPoints = Math.max(this.mostPoints, look.points);
  }

  pointsOf(link: number): number {
    return this.numbers[link * SIZE + POINTS]! % MOST_POINTS;
  }

  /** For the shaders. */
  texture() {
    return createTable((this.count * SIZE) / 4, this.numbers);
  }
}
