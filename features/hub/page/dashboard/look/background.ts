// The user's own picture behind the cards. It is drawn once, small and blurred, and that copy is shown.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { BACKGROUND_MAX_MIB, resolveBackgroundUrl } from './images.ts';

const RENDER_WIDTH = 640;
/**
 * Measured on the small copy, not on the screen: a blur of 50 percent is 24.0px there.
 */
const MAX_BLUR_PX = 48;
/** The blur of its edges lies outside. */
const ZOOM = 1.12;
const QUALITY = 0.82;

const IMAGE_TYPES: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  gif: 'image/gif',
  webp: 'image/webp',
  avif: 'image/avif',
  bmp: 'image/bmp',
  svg: 'image/svg+xml',
};

interface Background {
  image: string | null;
  /** In percent. */
  blur: number;
}

/**
 * The signature asked for last. Work that takes time compares itself with it to learn whether it
 * is still wanted.
 */
let latest = '';
/**
 * At most one copy is held, and its object URL has to be revoked before it is dropped.
 */
let cached: { signature: string; url: string } | undefined;

/** Only what was asked for last is shown. */
export async function applyBackground(layer: HTMLElement, background: Background): Promise<void> {
  const { image, blur } = background;
  // Picture and blur together, as a change of either needs a new copy. Empty means that there is
  // no picture to show.
  const signature = resolveBackgroundUrl(image) ? `${image}|${blur}` : '';
  // The layer carries its signature too, so a newly made layer is dressed even if the same picture
  // was asked for last.
  if (signature === latest && layer.dataset.signature === signature) return;
  latest = signature;
  layer.dataset.signature = signature;
  // The picture cannot be null here, since the signature is empty for a value without a URL.
  const url = signature === '' ? null : await prerender(signature, image!, blur);
  // Another picture may have been asked for during the drawing; that later call dresses the layer.
  if (signature !== latest) return;
  if (url === null) forget();
  layer.style.backgroundImage = url === null ? '' : `url("${url}")`;
  layer.classList.toggle('has-image', url !== null);
  layer.parentElement?.classList.toggle('has-dash-image', url !== null);
}

function forget(): void {
  if (cached) URL.revokeObjectURL(cached.url);
  cached = undefined;
}

async function prerender(signature: string, image: string, blur: number): Promise<string | null> {
  if (cached?.signature === signature) return cached.url;
  try {
    const file = await readImage(image.replace(/^\/+/, ''));
    const copy = file && (await drawBlurred(file, blur));
    // Checked before the cache is touched, so that a late copy does not push out the one in use.
    if (!copy || signature !== latest) return null;
    forget();
    cached = { signature, url: URL.createObjectURL(copy) };
    return cached.url;
  } catch (error) {
    console.warn('[dashboard] pré-rendu du fond échoué :', error);
    return null;
  }
}

async function readImage(path: string): Promise<Blob | undefined> {
  const answer = await getOrvane()?.vault?.readBinary?.(path, BACKGROUND_MAX_MIB * 1024 * 1024);
  if (!answer) return undefined;
  if (answer.ok) {
    const type = IMAGE_TYPES[path.slice(path.lastIndexOf('.') + 1).toLowerCase()] ?? '';
    return new Blob([new Uint8Array(answer.bytes)], { type });
  }
  console.warn(`[dashboard] fond illisible (${answer.reason}) :`, path);
  return undefined;
}

async function drawBlurred(file: Blob, blur: number): Promise<Blob | null> {
  const source = URL.createObjectURL(file);
  try {
    const image = new Image();
    image.src = source;
    await image.decode();
    const { naturalWidth: width, naturalHeight: height } = image;
    const canvas = document.createElement('canvas');
    canvas.width = RENDER_WIDTH;
    // A picture of 4000 by 3000 gives a height of 480. Without a size of its own the ratio is NaN,
    // and 0.5625 gives 360.
    canvas.height = Math.max(1, Math.round(RENDER_WIDTH * (height / width || 0.5625)));
    const pen = canvas.getContext('2d');
    if (!pen) return null;
    // Must be set before drawing, as the filter works only on what is drawn after it.
    if (blur > 0) pen.filter = `blur(${((blur / 100) * MAX_BLUR_PX).toFixed(1)}px)`;
    const [wide, high] = [canvas.width * ZOOM, canvas.height * ZOOM];
    // The picture is 716.8 wide on a canvas of 640, so it starts at -38.4 and its faded edges are
    // cut off on both sides.
    pen.drawImage(image, (canvas.width - wide) / 2, (canvas.height - high) / 2, wide, high);
    return await new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', QUALITY));
  } finally {
    URL.revokeObjectURL(source);
  }
}
