// The picture that may go with feedback: a PNG small enough to send, and nothing else.

import { isRecord } from '#base/common/records.ts';
import type { FeedbackScreenshot } from '#contract/channels/desktop.ts';

const FEEDBACK_IMAGE_MAX_BYTES = 1_000_000;
const FEEDBACK_IMAGE_MAX_WIDTH = 1600;

const MOST_HEIGHT = 16_000;
const MOST_ATTEMPTS = 16;
const SHRINK = 0.75;

const SIGNATURE = Buffer.from([137, 80, 78, 71, 13, 10, 26, 10]);
const HEADER = Buffer.from([0, 0, 0, 13, ...Buffer.from('IHDR')]);
const END = Buffer.from([0, 0, 0, 0, ...Buffer.from('IEND'), 0xae, 0x42, 0x60, 0x82]);
const LEAST_BYTES = 45;

/** `capture` gives a PNG at most so wide. One that is too large is taken again, smaller. */
export async function encodeFeedbackScreenshot(
  capture: (maxWidth: number) => Promise<Uint8Array>,
): Promise<FeedbackScreenshot> {
  let width = FEEDBACK_IMAGE_MAX_WIDTH;
  for (let attempt = 0; attempt < MOST_ATTEMPTS && width >= 1; attempt++) {
    const png = Buffer.from(await capture(width));
    const size = sizeOf(png);
    if (!size) throw new Error('empty_capture');
    // A dense screen gives more pixels than asked for.
    if (size.width > FEEDBACK_IMAGE_MAX_WIDTH) {
      width = Math.floor((width * FEEDBACK_IMAGE_MAX_WIDTH) / size.width);
    } else if (png.length < FEEDBACK_IMAGE_MAX_BYTES) {
      return { mimeType: 'image/png', base64: png.toString('base64'), ...size };
    } else {
      width = Math.floor(Math.min(width, size.width) * SHRINK);
    }
  }
  throw new Error('capture_too_large');
}

/** A new record of what was checked; null unless every check passes. */
export function validateFeedbackScreenshot(value: unknown): FeedbackScreenshot | null {
  if (!isRecord(value)) return null;
  const { mimeType, base64, width, height } = value;
  if (mimeType !== 'image/png' || typeof base64 !== 'string') return null;
  if (base64.length > Math.ceil(FEEDBACK_IMAGE_MAX_BYTES / 3) * 4) return null;
  const png = Buffer.from(base64, 'base64');
  if (png.length >= FEEDBACK_IMAGE_MAX_BYTES || png.toString('base64') !== base64) return null;
  const size = sizeOf(png);
  if (!size || size.width !== width || size.height !== height) return null;
  const isSmall = size.width <= FEEDBACK_IMAGE_MAX_WIDTH && size.height <= MOST_HEIGHT;
  return isSmall ? { mimeType, base64, ...size } : null;
}

/** Undefined for anything but a whole PNG. */
function sizeOf(png: Buffer): { width: number; height: number } | undefined {
  const isPng =
    png.length >= LEAST_BYTES &&
    png.subarray(0, 8).equals(SIGNATURE) &&
    png.subarray(8, 16).equals(HEADER) &&
    png.subarray(-12).equals(END);
  if (!isPng) return undefined;
  const [width, height] = [png.readUInt32BE(16), png.readUInt32BE(20)];
  return width > 0 && height > 0 ? { width, height } : undefined;
}
