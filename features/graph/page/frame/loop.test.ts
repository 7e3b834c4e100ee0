import { expect, onTestFinished, test, vi } from 'vitest';
import { createFrameLoop, pauseFrames } from './loop.ts';

test('the universe rests while the hub covers it, in every mode', async () => {
  const { classList } = document.body;
  let drawn = 0;
  const canvas = document.createElement('canvas');
  const loop = createFrameLoop({ canvas, drawFrame: () => drawn++, suspendOnBlur: false });
  loop.start();
  await expect.poll(() => drawn, { timeout: 20_000 }).toBeGreaterThan(0);
  classList.add('tx-view-hub');
  const before = drawn;
  for (let frame = 0; frame < 6; frame++) await new Promise(requestAnimationFrame);
  expect(drawn).toBe(before);
  classList.remove('tx-view-hub');
  await expect.poll(() => drawn, { timeout: 20_000 }).toBeGreaterThan(before);
  loop.destroy();
});

test('a window that rests is drawn once when its size changes', async () => {
  let drawn = 0;
  const canvas = document.createElement('canvas');
  const loop = createFrameLoop({ canvas, drawFrame: () => drawn++ });
  loop.start();
  window.dispatchEvent(new Event('blur'));
  const before = drawn;
  window.dispatchEvent(new Event('resize'));
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame);
  expect(drawn).toBe(before + 1);
  loop.destroy();
});

test('a frozen universe is drawn a few times a second, until somebody moves in it', () => {
  let draw: FrameRequestCallback = () => {};
  vi.stubGlobal('requestAnimationFrame', (next: FrameRequestCallback) => {
    draw = next;
    return 1;
  });
  let now = 1000;
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now);
  onTestFinished(() => {
    clock.mockRestore();
    vi.unstubAllGlobals();
  });
  const { classList } = document.body;
  const canvas = document.createElement('canvas');
  let drawn = 0;
  const loop = createFrameLoop({ canvas, drawFrame: () => drawn++, suspendOnBlur: false });
  loop.start();
  const framesInSecond = () => {
    drawn = 0;
    for (let ms = 0; ms < 1000; ms += 16) draw((now += 16));
    return drawn;
  };
  classList.add('tx-frozen');
  for (const move of [
    () => canvas.dispatchEvent(new PointerEvent('pointermove')),
    () => window.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowLeft' })),
  ]) {
    now += 60_000;
    expect(framesInSecond()).toBeLessThan(7);
    move();
    expect(framesInSecond()).toBeGreaterThan(40);
  }
  classList.remove('tx-frozen');
  now += 60_000;
  expect(framesInSecond()).toBeGreaterThan(25);
  pauseFrames(); // whoever forgets to go on holds it up for a second at most
  expect(framesInSecond()).toBeLessThan(2);
  expect(framesInSecond()).toBeGreaterThan(25);
  loop.destroy();
});
