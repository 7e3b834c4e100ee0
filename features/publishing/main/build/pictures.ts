// Makes pictures of the vault fit for a site: upright PNGs without what cameras write into them, such as
// the place where they were taken.

import { readFile, stat } from 'node:fs/promises';
import { extname } from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import sharp from 'sharp';
import { MAX_IMAGE_BYTES, type SiteImage } from '../core/images.ts';

/** What all pictures of a site may weigh together. Hosts take little more, and it all lies in memory. */
const SITE_BYTES = 40_000_000;
/** Below this a photo is too small to be looked at. */
const LEAST_BYTES = 500_000;
const AT_ONCE = 2;
const SAMPLE_WIDTH = 640;

sharp.cache(false); // no picture is asked for twice

/** The pictures that are in the vault, without those that cannot be decoded. */
export async function readPictures(
  paths: Iterable<string>,
  files: ReadonlyMap<string, string>,
): Promise<SiteImage[]> {
  const found = [...paths].flatMap((path) => {
    const file = files.get(path);
    return file === undefined ? [] : [{ path, file }];
  });
  const weighed = await eachSound(found, async (picture) => ({
    ...picture,
    weight: await expectedWeight(picture.file),
  }));
  const weights = weighed.map(({ weight }) => weight);
  const share = Math.max(LEAST_BYTES, fairShare(weights, SITE_BYTES));
  return eachSound(weighed, async ({ path, file }) => {
    const most = Math.min(share, MAX_IMAGE_BYTES);
    return { path, bytes: await encodePicture(await readFile(file), extname(path), most) };
  });
}

/** Leaves out what fails. Some at a time: a large photo takes a hundred megabytes while it is decoded. */
async function eachSound<Picture, Result>(
  pictures: readonly Picture[],
  work: (picture: Picture) => Promise<Result>,
): Promise<Result[]> {
  const results: (Result | undefined)[] = [];
  const waiting = pictures.entries();
  const run = async () => {
    for (const [i, picture] of waiting) {
      try {
        results[i] = await work(picture);
      } catch {
        // damaged: the site says that a picture is missing there
      }
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, run));
  return results.filter((result) => result !== undefined);
}

/** As PNG, which keeps every pixel of a photo; what was kept so already stays as heavy as it is. */
async function expectedWeight(file: string): Promise<number> {
  if (!/\.(?:jpe?g|webp|avif)$/i.test(file)) return (await stat(file)).size;
  const { width, height } = await sharp(file).metadata();
  return width * height * 2;
}

/** The most that one may weigh if all are to fit: the light ones leave their room to the heavy. */
export function fairShare(weights: readonly number[], total: number): number {
  let left = total;
  for (const [i, weight] of weights.toSorted((a, b) => a - b).entries()) {
    const share = left / (weights.length - i);
    if (weight > share) return share;
    left -= weight;
  }
  return total;
}

/** A picture that is too heavy is made smaller until it fits. */
export async function encodePicture(
  bytes: Uint8Array,
  extension: string,
  mostBytes = MAX_IMAGE_BYTES,
): Promise<Uint8Array> {
  const source = extension.toLowerCase() === '.bmp' ? await fromBitmap(bytes) : bytes;
  const encode = (width?: number) =>
    sharp(source)
      .autoOrient()
      .resize({ width, withoutEnlargement: true })
      .png()
      .toBuffer({ resolveWithObject: true });

  const { width } = (await sharp(source).metadata()).autoOrient;
  // A small one tells what to expect, and spares most photos the longest of their encodings.
  const sample = width > 2 * SAMPLE_WIDTH ? await encode(SAMPLE_WIDTH) : undefined;
  const expected = sample ? sample.data.length * (width / SAMPLE_WIDTH) ** 2 : 0;
  const isHopeless = expected > 3 * mostBytes;
  let { data, info } = await encode(
    isHopeless ? Math.floor(width * Math.sqrt(mostBytes / expected)) : undefined,
  );
  while (data.length > mostBytes) {
    const scale = Math.min(0.9, Math.sqrt(mostBytes / data.length));
    ({ data, info } = await encode(Math.floor(info.width * scale)));
  }
  return data;
}

/** The usual decoder knows no bitmaps. */
async function fromBitmap(bytes: Uint8Array): Promise<Uint8Array> {
  const image = await loadImage(bytes);
  const canvas = createCanvas(image.width, image.height);
  canvas.getContext('2d').drawImage(image, 0, 0);
  return canvas.encode('png');
}
