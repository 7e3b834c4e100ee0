import type { FogExp2 } from 'three';
import { expect, test } from 'vitest';
import { setFogMultiplier, setFogScale } from './light/fog.ts';
import { createScene } from './setup.ts';

document.body.innerHTML = '<div id="stage"></div>';
const { scene, draw } = createScene();
const fog = scene.fog as FogExp2;
const ground = () => (scene.background as typeof fog.color).getHex();

test('the sky and its fog follow the theme of the page, the chosen density stays', async () => {
  setFogMultiplier(scene, 1.5);
  document.body.dataset.theme = 'light';
  await expect.poll(ground).toBe(0xe5e5f0);
  expect(fog.color.getHex()).toBe(0xe5e5f0);
  document.body.dataset.theme = 'dark';
  await expect.poll(ground).toBe(0x070410);
  expect(fog.color.getHex()).toBe(0x0e0a18);
  expect(fog.density).toBeCloseTo(0.000975, 9);
  draw();
});

test.each([
  ['more than twice as dense', 3, 1, 0.0013],
  ['none at all', 0, 1, 0],
  ['no number', Number.NaN, 1, 0.00065],
  ['thinned for a large universe', 2, 0.5, 0.00065],
  ['a scale below zero', 1, -2, 0.00065],
])('fog: %s', (_case, multiplier, scale, density) => {
  setFogMultiplier(scene, multiplier);
  setFogScale(scene, scale);
  expect(fog.density).toBeCloseTo(density, 9);
});
