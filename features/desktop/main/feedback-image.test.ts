import { createCanvas } from '@napi-rs/canvas';
import { expect, test } from 'vitest';
import { encodeFeedbackScreenshot, validateFeedbackScreenshot } from './feedback-image.ts';

function picture(width: number, noise = false): Buffer {
  const canvas = createCanvas(width, Math.ceil(width / 2));
  const context = canvas.getContext('2d');
  const image = context.createImageData(canvas.width, canvas.height);
  let seed = 1;
  for (let at = 0; noise && at < image.data.length; at++) {
    seed = (seed * 48271) % 2147483647;
    image.data[at] = at % 4 === 3 ? 255 : seed % 256;
  }
  context.putImageData(image, 0, 0);
  return canvas.toBuffer('image/png');
}

test('a picture that is too heavy is taken again, smaller', async () => {
  const asked: number[] = [];
  const screenshot = await encodeFeedbackScreenshot(async (width) => {
    asked.push(width);
    return picture(width, true);
  });
  expect(asked).toEqual([1600, 1200, 900, 675]);
  expect(screenshot).toMatchObject({ width: 675, height: 338 });
  expect(validateFeedbackScreenshot({ ...screenshot, more: 1 })).toEqual(screenshot);
});

test('a dense screen gives more pixels than asked for', async () => {
  const screenshot = await encodeFeedbackScreenshot(async (width) => picture(width * 2));
  expect(screenshot.width).toBe(1600);
});

test('a window that shows nothing', async () => {
  await expect(encodeFeedbackScreenshot(async () => new Uint8Array())).rejects.toThrow('empty');
});

const sound = { mimeType: 'image/png', base64: picture(8).toString('base64'), width: 8, height: 4 };

test.each([
  ['nothing', null],
  ['another kind', { ...sound, mimeType: 'image/jpeg' }],
  ['line breaks', { ...sound, base64: `${sound.base64.slice(0, 8)}\n${sound.base64.slice(8)}` }],
  ['another size than it says', { ...sound, width: 9 }],
  [
    'a text behind it',
    { ...sound, base64: Buffer.concat([picture(8), Buffer.from('x')]).toString('base64') },
  ],
  [
    'too many pixels',
    { ...sound, base64: picture(1601).toString('base64'), width: 1601, height: 801 },
  ],
])('is no picture for feedback: %s', (_case, value) => {
  expect(validateFeedbackScreenshot(value)).toBeNull();
});
