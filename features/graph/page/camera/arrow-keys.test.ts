import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createArrowKeys } from './arrow-keys.ts';

type Controls = Parameters<typeof createArrowKeys>[0]['controls'];

test('the arrow keys move the universe at the chosen speed, but not while somebody writes', async () => {
  document.body.innerHTML = '<input>';
  const camera = new PerspectiveCamera();
  camera.position.set(0, 0, 100);
  const controls = { target: new Vector3(), enabled: true, keyPanSpeed: 7 } as Controls;
  const keys = createArrowKeys({ camera, controls });
  const way = async (key: string) => {
    const before = controls.target.clone();
    await userEvent.keyboard(`{${key}>}`);
    keys.step(0.1);
    await userEvent.keyboard(`{/${key}}`);
    keys.step(0.1); // nothing is held any more
    return controls.target.clone().sub(before);
  };
  const { x } = await way('ArrowRight');
  expect(x).toBeGreaterThan(1);
  controls.keyPanSpeed = 14;
  expect((await way('ArrowUp')).y).toBeCloseTo(2 * x);
  expect(camera.position.clone().sub(controls.target).toArray()).toEqual([0, 0, 100]);
  document.querySelector('input')!.focus();
  expect((await way('ArrowLeft')).length()).toBe(0);
});
