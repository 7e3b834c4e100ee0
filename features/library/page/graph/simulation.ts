// Where the covers of the graph lie: they push each other away, and what joins them pulls. All in typed
// arrays, since two hundred of them are forty thousand pairs in each frame.

import type { LibraryForces } from '../../common/forces.ts';

const DAMPING = 0.82;
const MAX_SPEED = 28;
/** Who is further away is left alone: else a few covers would flee to the edges. */
const REACH = 240;
/** Covers with more of them pull less by each: else all would lie in one heap. */
const FULL_LINKS = 3;
const MARGIN = 6;
/** Half of a name, which stands below. */
const NAME = 50;
const NAME_HEIGHT = 14;
/** How hard two move apart that lie on each other. */
const PARTING = 0.1;
/** What pulls them tires while they make room: a dense library would not let them apart. */
const TIRING = 0.985;
/** Whoever still lies on another by then stays there. */
const LEAST_HEAT = 1e-6;
/** Of it, the other way: else whoever stands between two would stay there. */
const ASIDE = 0.5;
/** Slow enough to make room for the names: sooner, covers would hold each other up on their way. */
const PARTING_SPEED = 0.5;

export interface Body {
  id: string;
  /** Half of what must stay in view. */
  radius: number;
}

export interface Area {
  width: number;
  height: number;
}

export function createSimulation() {
  let bodies: readonly Body[] = [];
  let from = new Int32Array();
  let to = new Int32Array();
  /** How much of its strength each edge has. */
  let shares = new Float64Array();
  let x = new Float64Array();
  let y = new Float64Array();
  let vx = new Float64Array();
  let vy = new Float64Array();
  /** Held by the pointer; -1 for none. */
  let pinned = -1;
  let makesRoom = false;
  /** How much of the forces is left. */
  let heat = 1;
  let lastForces: LibraryForces | undefined;

  function push(charge: number): void {
    const count = bodies.length;
    for (let i = 0; i < count; i++) {
      for (let j = i + 1; j < count; j++) {
        let dx = x[i]! - x[j]!;
        let dy = y[i]! - y[j]!;
        let square = dx * dx + dy * dy;
        if (square > REACH * REACH) continue;
        if (square < 0.01) {
          dx = Math.random() - 0.5;
          dy = Math.random() - 0.5;
          square = 0.01;
        }
        const force = charge / (square * Math.sqrt(square));
        vx[i]! += dx * force;
        vy[i]! += dy * force;
        vx[j]! -= dx * force;
        vy[j]! -= dy * force;
      }
    }
  }

  /** Whoever lies on another, or on its name, moves away the shorter way. Answers whether some do. */
  function part(): boolean {
    const count = bodies.length;
    let isCrowded = false;
    for (let i = 0; i < count; i++) {
      for (let j = i + 1; j < count; j++) {
        const dx = x[i]! - x[j]!;
        const overX = 2 * NAME - Math.abs(dx);
        if (overX <= 0) continue;
        const dy = y[i]! - y[j]!;
        const overY = bodies[i]!.radius + bodies[j]!.radius + NAME_HEIGHT - Math.abs(dy);
        if (overY <= 0) continue;
        const over = Math.min(overX, overY) * PARTING;
        const byX = Math.sign(dx) * over * (overX < overY ? 1 : ASIDE);
        const byY = Math.sign(dy) * over * (overX < overY ? ASIDE : 1);
        vx[i]! += byX;
        vx[j]! -= byX;
        vy[i]! += byY;
        vy[j]! -= byY;
        isCrowded ||= over > PARTING * (NAME_HEIGHT / 2);
      }
    }
    return isCrowded;
  }

  function pull(distance: number, strength: number): void {
    for (let edge = 0; edge < from.length; edge++) {
      const [a, b] = [from[edge]!, to[edge]!];
      const dx = x[b]! - x[a]!;
      const dy = y[b]! - y[a]!;
      const length = Math.hypot(dx, dy) || 0.01;
      const force = ((length - distance) * strength * shares[edge]!) / length;
      vx[a]! += dx * force;
      vy[a]! += dy * force;
      vx[b]! -= dx * force;
      vy[b]! -= dy * force;
    }
  }

  return {
    x: (at: number) => x[at]!,
    y: (at: number) => y[at]!,
    /** Those that stay keep their places. */
    setGraph(
      next: readonly Body[],
      edges: readonly (readonly [from: number, to: number])[],
      { width, height }: Area,
    ): void {
      const known = new Map(bodies.map(({ id }, at) => [id, [x[at]!, y[at]!] as const]));
      const middle = (size: number) => size * (0.2 + 0.6 * Math.random());
      const places = next.map(({ id }) => known.get(id) ?? [middle(width), middle(height)]);
      makesRoom &&= next.every(({ id }) => known.has(id));
      bodies = next;
      from = Int32Array.from(edges, ([from]) => from);
      to = Int32Array.from(edges, ([, to]) => to);
      x = Float64Array.from(places, ([x]) => x);
      y = Float64Array.from(places, ([, y]) => y);
      const links = new Int32Array(next.length);
      for (const at of [...from, ...to]) links[at]!++;
      shares = Float64Array.from(edges, ([a, b]) => {
        return FULL_LINKS / Math.max(FULL_LINKS, Math.min(links[a]!, links[b]!));
      });
      vx = new Float64Array(next.length);
      vy = new Float64Array(next.length);
      pinned = -1;
      heat = 1;
    },
    /** For an area of another size. */
    stretch(byX: number, byY: number): void {
      x = x.map((place) => place * byX);
      y = y.map((place) => place * byY);
    },
    hold(at: number, toX: number, toY: number): void {
      pinned = at;
      heat = 1;
      x[at] = toX;
      y[at] = toY;
    },
    letGo(): void {
      pinned = -1;
    },
    /** Answers how fast they still move on average. */
    step(forces: LibraryForces, area: Area): number {
      const count = bodies.length;
      if (forces !== lastForces) heat = 1;
      else if (makesRoom) heat *= TIRING;
      lastForces = forces;
      const center = forces.center * heat;
      push(forces.charge * heat);
      const isCrowded = makesRoom && part() && heat > LEAST_HEAT;
      for (let at = 0; at < count; at++) {
        vx[at] = (vx[at]! + (area.width / 2 - x[at]!) * center) * DAMPING;
        vy[at] = (vy[at]! + (area.height / 2 - y[at]!) * center) * DAMPING;
      }
      pull(forces.linkDistance, forces.linkStrength * heat);
      let speed = 0;
      for (let at = 0; at < count; at++) {
        if (at === pinned) {
          vx[at] = vy[at] = 0;
          continue;
        }
        const margin = bodies[at]!.radius + MARGIN;
        const side = Math.max(margin, NAME);
        move(x, vx, at, side, area.width - side);
        move(y, vy, at, margin, area.height - margin);
        speed += Math.abs(vx[at]!) + Math.abs(vy[at]!);
      }
      if (count === 0) return 0;
      if (isCrowded) return Math.max(PARTING_SPEED, speed / count);
      if (makesRoom || speed / count > PARTING_SPEED) return speed / count;
      makesRoom = true;
      return PARTING_SPEED;
    },
  };
}

function move(
  place: Float64Array,
  speed: Float64Array,
  at: number,
  least: number,
  most: number,
): void {
  speed[at] = Math.min(MAX_SPEED, Math.max(-MAX_SPEED, speed[at]!));
  place[at]! += speed[at]!;
  if (place[at]! >= least && place[at]! <= most) return;
  place[at] = Math.max(least, Math.min(most, place[at]!));
  speed[at] = 0;
}
