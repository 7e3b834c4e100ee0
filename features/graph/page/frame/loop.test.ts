import { expect, onTestFinished, test, vi } from 'vitest';
import { createFrameLoop } from './loop.ts';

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

test('a frozen universe is drawn a few times a second, until somebody moves in it', () => {
  let draw: FrameRequestCallback = () => {};
  vi.stubGlobal('requestAnimationFrame', (next: FrameRequestCallback) => {
    draw = next;
    return 1;
  });
  onTestFinished(() => void vi.unstubAllGlobals());
  const { classList } = document.body;
  const canvas = document.createElement('canvas');
  let drawn = 0;
  const loop = createFrameLoop({ canvas, drawFrame: () => drawn++, suspendOnBlur: false });
  loop.start();
  const framesInSecondFrom = (start: number) => {
    drawn = 0;
    for (let ms = 0; ms < 1000; ms += 16) draw(start + ms);
    return drawn;
  };
  classList.add('tx-frozen');
  canvas.dispatchEvent(new PointerEvent('pointermove'));
  expect(framesInSecondFrom(performance.now())).toBeGreaterThan(40);
  const later = performance.now() + 60_000;
  expect(framesInSecondFrom(later)).toBeLessThan(7);
  classList.remove('tx-frozen');
  expect(framesInSecondFrom(later + 1000)).toBeGreaterThan(25);
  loop.destroy();
});
