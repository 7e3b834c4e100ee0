// The images that a page of a PDF holds, in the order in which it paints them.

import { OPS, type PDFPageProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { SMALLEST_IMAGE_SIDE } from './limits.ts';
import { type PngImage, pngOfPixels } from './png.ts';

interface DecodedImage {
  width: number;
  height: number;
  data?: Uint8Array | Uint8ClampedArray | null;
}

/** One at a time: whoever has enough stops asking. Ornaments are left out. */
export async function* embeddedImages(page: PDFPageProxy): AsyncGenerator<PngImage> {
  const { fnArray, argsArray } = await page.getOperatorList();
  const seen = new Set<unknown>();
  for (const [index, operation] of fnArray.entries()) {
    const [source] = (argsArray[index] ?? []) as unknown[];
    const isNamed = operation === OPS.paintImageXObject;
    if (!isNamed && operation !== OPS.paintInlineImageXObject) continue;
    if (seen.has(source)) continue;
    seen.add(source);
    const image = isNamed ? await objectOf(page, String(source)) : (source as DecodedImage);
    if (!image?.data || Math.min(image.width, image.height) < SMALLEST_IMAGE_SIDE) continue;
    yield await pngOfPixels(image.data, image.width, image.height);
  }
}

/** Images that several pages share are kept by the document. */
function objectOf(page: PDFPageProxy, name: string): Promise<DecodedImage | null> {
  const objects = name.startsWith('g_') ? page.commonObjs : page.objs;
  return new Promise((resolve) => objects.get(name, resolve));
}
