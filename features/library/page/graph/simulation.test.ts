import { expect, test } from 'vitest';
import { clampLibraryForces } from '../../common/forces.ts';
import { createSimulation } from './simulation.ts';

const AREA = { width: 800, height: 600 };

test('covers come to rest within the area, and stay where they are when others come', () => {
  const simulation = createSimulation();
  const bodies = Array.from({ length: 12 }, (_, at) => ({ id: `${at}`, radius: 26 }));
  simulation.setGraph(bodies, [[0, 1] as const], AREA);
  simulation.hold(2, 400, 300);
  for (let step = 0; step < 400; step++) simulation.step(clampLibraryForces(null), AREA);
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
