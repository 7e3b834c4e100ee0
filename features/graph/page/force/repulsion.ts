// All notes push each other away, and a far crowd does it as one. The cubes in which notes lie are
// written one after the other, each before what it holds: a note walks along and skips far cubes.

interface Body {
  x: number;
  y: number;
  z: number;
  vx: number;
  vy: number;
  vz: number;
}

/** Times that a cube is cut into eight. */
const LEVELS = 10;
/** A cube narrower than this share of its distance pushes as one. */
const NARROW = 0.9;
/** Of eight cubes together this much is felt, or the crowded middle would burst. */
const CROWD_SHARE = Math.SQRT1_2;
/** More bodies than there can be. */
const MOST = 2 ** 20;
/** The pushes hold until the bodies have moved this far on average. */
const SAME_PLACE = 4;

/** A force of the simulation: each body pushes with `strength`, as far as `reach`. */
export function createRepulsion(strength: number, reach: number) {
  let bodies: readonly Body[] = [];
  /** The cube of each body with its number, sorted: neighbours lie together. */
  let sorted = new Float64Array(0);
  let cubes = new Uint32Array(0);
  /** Cubes and single bodies: middle, push, square of the distance at which they are one. */
  let cells = new Float64Array(0);
  /** Where the walk goes on behind each of them. */
  let next = new Uint32Array(0);
  let count = 0;
  /** What pushes each body, and where they all were when that was found out. */
  let pushes = new Float64Array(0);
  let places = new Float64Array(0);

  const force = (alpha: number): void => {
    if (haveMoved()) findPushes();
    for (let i = 0, at = 0; i < bodies.length; i++, at += 3) {
      const body = bodies[i]!;
      body.vx += pushes[at]! * alpha;
      body.vy += pushes[at + 1]! * alpha;
      body.vz += pushes[at + 2]! * alpha;
    }
  };
  return Object.assign(force, {
    initialize(given: readonly Body[]): void {
      bodies = given;
      sorted = new Float64Array(bodies.length);
      cubes = new Uint32Array(bodies.length);
      cells = new Float64Array(bodies.length * 2 * 5);
      next = new Uint32Array(bodies.length * 2);
      pushes = new Float64Array(bodies.length * 3);
      places = new Float64Array(bodies.length * 3).fill(Number.POSITIVE_INFINITY);
    },
  });

  function haveMoved(): boolean {
    let way = 0;
    for (let i = 0, at = 0; i < bodies.length; i++, at += 3) {
      const { x, y, z } = bodies[i]!;
      way += Math.hypot(x - places[at]!, y - places[at + 1]!, z - places[at + 2]!);
    }
    return way > SAME_PLACE * bodies.length;
  }

  function findPushes(): void {
    const width = sort();
    count = 0;
    enclose(0, bodies.length, LEVELS - 1, width);
    for (let i = 0; i < bodies.length; i++) findPush(i);
  }

  /** Answers the width of the cube around all bodies. */
  function sort(): number {
    let least = Number.POSITIVE_INFINITY;
    let most = Number.NEGATIVE_INFINITY;
    for (const { x, y, z } of bodies) {
      least = Math.min(least, x, y, z);
      most = Math.max(most, x, y, z);
    }
    const width = (most - least) * 1.001 || 1;
    const unit = 2 ** LEVELS / width;
    for (let i = 0; i < bodies.length; i++) {
      const { x, y, z } = bodies[i]!;
      const [across, up, ahead] = [(x - least) * unit, (y - least) * unit, (z - least) * unit];
      sorted[i] = (apart(across) * 4 + apart(up) * 2 + apart(ahead)) * MOST + i;
    }
    sorted.sort();
    for (let i = 0; i < sorted.length; i++) cubes[i] = sorted[i]! / MOST;
    return width;
  }

  /** Writes the cell of the sorted bodies from `from` to before `to`. */
  function enclose(from: number, to: number, level: number, width: number): void {
    const cell = count++;
    if (to - from === 1) {
      const { x, y, z } = bodies[sorted[from]! % MOST]!;
      write(cell, x, y, z, strength, 0);
      return;
    }
    while (level >= 0 && cubeOf(from, level) === cubeOf(to - 1, level)) {
      level--;
      width /= 2;
    }
    let [x, y, z, total] = [0, 0, 0, 0];
    for (let start = from; start < to; ) {
      let end = start + 1;
      while (end < to && level >= 0 && cubeOf(end, level) === cubeOf(start, level)) end++;
      const inner = count * 5;
      enclose(start, end, level - 1, width / 2);
      const weight = cells[inner + 3]!;
      x += cells[inner]! * weight;
      y += cells[inner + 1]! * weight;
      z += cells[inner + 2]! * weight;
      total += weight;
      start = end;
    }
    write(cell, x / total, y / total, z / total, total * CROWD_SHARE, (width / NARROW) ** 2);
  }

  function cubeOf(place: number, level: number): number {
    return cubes[place]! >>> (3 * level);
  }

  function write(cell: number, x: number, y: number, z: number, push: number, near: number): void {
    const at = cell * 5;
    cells[at] = x;
    cells[at + 1] = y;
    cells[at + 2] = z;
    cells[at + 3] = push;
    cells[at + 4] = near;
    next[cell] = count;
  }

  function findPush(i: number): void {
    const { x, y, z } = bodies[i]!;
    let [px, py, pz] = [0, 0, 0];
    for (let cell = 0; cell < count; ) {
      const at = cell * 5;
      const dx = cells[at]! - x;
      const dy = cells[at + 1]! - y;
      const dz = cells[at + 2]! - z;
      const away = dx * dx + dy * dy + dz * dz;
      if (away <= cells[at + 4]!) {
        cell++; // too near, or the body itself
        continue;
      }
      cell = next[cell]!;
      if (away >= reach * reach) continue;
      const share = cells[at + 3]! / Math.max(away, 1);
      px += dx * share;
      py += dy * share;
      pz += dz * share;
    }
    const at = i * 3;
    places[at] = x;
    places[at + 1] = y;
    places[at + 2] = z;
    pushes[at] = px;
    pushes[at + 1] = py;
    pushes[at + 2] = pz;
  }
}

/** The ten bits of a whole number, each with two empty ones before it. */
function apart(value: number): number {
  let bits = value & 1023;
  bits = (bits | (bits << 16)) & 0x30000ff;
  bits = (bits | (bits << 8)) & 0x300f00f;
  bits = (bits | (bits << 4)) & 0x30c30c3;
  return (bits | (bits << 2)) & 0x9249249;
}
