import { expect, test } from 'vitest';
import { clampLibraryForces } from '../../common/forces.ts';
import { createSimulation } from './simulation.ts';

const FORCES = clampLibraryForces(null);
const AREA = { width: 800, height: 600 };

test('covers come to rest within the area, and stay where they are when others come', () => {
  const simulation = createSimulation();
  const bodies = Array.from({ length: 12 }, (_, at) => ({ id: `${at}`, radius: 26 }));
  simulation.setGraph(bodies, [[0, 1] as const], AREA);
  simulation.hold(2, 400, 300);
  for (let step = 0; step < 400; step++) simulation.step(FORCES, AREA);
  expect([simulation.x(2), simulation.y(2)]).toEqual([400, 300]);
  for (const at of bodies.keys()) {
    expect(simulation.x(at)).toBeGreaterThanOrEqual(32);
    expect(simulation.x(at)).toBeLessThanOrEqual(768);
    expect(simulation.y(at)).toBeLessThanOrEqual(568);
  }
  const places = bodies.map((_, at) => simulation.x(at));
  simulation.setGraph([{ id: 'new', radius: 26 }, ...bodies], [], AREA);
  expect(bodies.map((_, at) => simulation.x(at + 1))).toEqual(places);
  simulation.stretch(2, 1);
  expect(simulation.x(3)).toBe(800);
});

test.each([
  ['a small library', 24, [1, 5, 7], AREA],
  ['a dense one', 120, [1, 5, 7, 11, 13, 17, 23, 31], { width: 1700, height: 1100 }],
])('covers that many links pull together do not lie on each other: %s', (_case, n, steps, area) => {
  const simulation = createSimulation();
  const bodies = Array.from({ length: n }, (_, at) => ({ id: `${at}`, radius: 34 }));
  const links = bodies.flatMap((_, at) => steps.map((by) => [at, (at + by) % n] as const));
  simulation.setGraph(bodies, links, area);
  let speed = 1;
  for (let step = 0; step < 4000 && speed > 0.05; step++) speed = simulation.step(FORCES, area);
  expect(speed).toBeLessThanOrEqual(0.05); // it comes to rest
  for (const a of bodies.keys()) {
    for (const b of bodies.keys()) {
      if (a >= b) continue;
      const [dx, dy] = [simulation.x(a) - simulation.x(b), simulation.y(a) - simulation.y(b)];
      expect(Math.abs(dx) > 41 || Math.abs(dy) > 57).toBe(true); // the size of a cover
    }
  }
});
