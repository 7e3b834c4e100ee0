import { expect, test } from 'vitest';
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
