/*
 * Checks the media source with real pictures that the browser decodes. Each test opens a source,
 * waits until it is ready and samples it into a small grid, then compares the colours of the
 * cells. One test moves the scene's time by hand to see the animation follow it, the other looks
 * at how a wide picture is cut.
 */
import { expect, onTestFinished, test } from 'vitest';
import { createBlobMediaSource } from './media.ts';
import type { BrightnessField } from './types.ts';

/**
 * Energy 1 makes the gain in `sample` exactly 1, so brightness arrives undimmed.
 */
const DRIVE = { speed: 1, energy: 1, intensity: 1, scan: 0 };

/** One pixel: red for 50 ms, then blue. */
const RED_AND_BLUE = new Uint8Array([
  ...new TextEncoder().encode('GIF89a'),
  ...[1, 0, 1, 0, 0x80, 0, 0, 255, 0, 0, 0, 0, 255],
  ...[0x21, 0xf9, 4, 4, 5, 0, 0, 0, 0x2c, 0, 0, 0, 0, 1, 0, 1, 0, 0, 2, 2, 0x44, 1, 0],
  ...[0x21, 0xf9, 4, 4, 5, 0, 0, 0, 0x2c, 0, 0, 0, 0, 1, 0, 1, 0, 0, 2, 2, 0x4c, 1, 0],
  0x3b,
]);

function grid(cols: number, rows: number): BrightnessField & { rgb: Uint8Array } {
  const count = cols * rows;
  const luma = new Float32Array(count);
  return { cols, rows, aspect: 1, luma, rgb: new Uint8Array(count * 3) };
}

async function open(...media: Parameters<typeof createBlobMediaSource>) {
  const source = createBlobMediaSource(...media);
  // Registered before the wait, so the source is disposed of even when it never becomes ready.
  onTestFinished(source.dispose);
  await expect.poll(() => source.ready).toBe(true);
  return source;
}

test('an animated picture moves with the time of the scene', async () => {
  const source = await open(RED_AND_BLUE, 'image/gif');
  const field = grid(1, 1);
  const colourAt = (time: number) => {
    source.sample(time, field, DRIVE);
    return [...field.rgb];
  };
  expect(colourAt(0)).toEqual([255, 0, 0]);
  await expect.poll(() => colourAt(0.01)).toEqual([0, 0, 255]);
  // Real time goes on here while the scene moves by only 0.01, so a picture driven by the clock
  // would have changed.
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(colourAt(0.02)).toEqual([0, 0, 255]);
  await expect.poll(() => colourAt(0.1)).toEqual([255, 0, 0]);
});

test('a picture fills each new grid with its middle', async () => {
  const canvas = new OffscreenCanvas(40, 10);
  const context = canvas.getContext('2d')!;
  context.fillStyle = 'red';
  context.fillRect(0, 0, 40, 10);
  context.fillStyle = 'white';
  // A square grid cuts the middle 10 by 10 out of 40 by 10, from x = 15 to 25, which is exactly
  // this white stripe. Any red in the cut would lower green and blue.
  context.fillRect(15, 0, 10, 10);
  const blob = await canvas.convertToBlob();
  const source = await open(new Uint8Array(await blob.arrayBuffer()), 'image/png');
  // The second grid has the same size, so the source may answer from its stored cells, but the new
  // arrays still have to be filled.
  for (let layout = 0; layout < 2; layout++) {
    const field = grid(2, 2);
    source.sample(0, field, DRIVE);
    expect([...field.rgb]).toEqual(Array(12).fill(255));
    expect(field.luma[3]).toBeCloseTo(1);
  }
});
