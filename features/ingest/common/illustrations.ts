// Which pictures of a document go with which notes: those near the passages that a note comes from.

import { chunkAnchor, findAnchor, pageOfOffset } from './source-index.ts';

export interface SourceImage {
  /** From 1. */
  page: number;
  width: number;
  height: number;
  /** A PNG. */
  data: Uint8Array;
}

const IMAGES_PER_NOTION = 2;
/** A smaller square is a logo or an icon. */
const LEAST_SQUARE = 1000;

/**
 * Logos and ornaments come again and again: all copies go. A figure that only stays while its slide is
 * built up, page by page, is kept once.
 */
export function dropRepeatedImages<Image extends SourceImage>(
  images: readonly Image[],
  pageTexts: readonly string[],
): Image[] {
  const keyed = images.map((image) => ({
    image,
    key: `${image.data.length}:${hashOf(image.data)}`,
  }));
  const places = new Set(keyed.map(({ image, key }) => `${image.page} ${key}`));
  const first = keyed.filter(
    ({ image: { page }, key }) => !places.has(`${page - 1} ${key}`) || !goesOn(page, pageTexts),
  );
  const counts = new Map<string, number>();
  for (const { key } of first) counts.set(key, (counts.get(key) ?? 0) + 1);
  return first.filter(({ key }) => counts.get(key) === 1).map(({ image }) => image);
}

/** Whether the page says all that the one before it says. */
function goesOn(page: number, pageTexts: readonly string[]): boolean {
  const [before, own] = [page - 2, page - 1].map((at) => {
    return new Set(pageTexts[at]?.split('\n').map((line) => line.trim()));
  }) as [Set<string>, Set<string>];
  before.delete('');
  return before.size > 0 && before.isSubsetOf(own);
}

export function dropSmallSquareImages<Image extends SourceImage>(
  images: readonly Image[],
): Image[] {
  return images.filter(({ width, height }) => width !== height || width >= LEAST_SQUARE);
}

export interface PageRange {
  first: number;
  last: number;
}

/** A page between two pieces belongs to the earlier one. */
export function chunkPageRanges(
  text: string,
  chunkTexts: readonly string[],
  pageOffsets: readonly number[],
): PageRange[] {
  let cursor = 0;
  const ranges = chunkTexts.map((chunk) => {
    const start = findAnchor(text, chunkAnchor(chunk), cursor);
    cursor = start + chunk.length;
    return { first: pageOfOffset(pageOffsets, start), last: pageOfOffset(pageOffsets, cursor) };
  });
  return ranges.map(({ first, last }, at) => ({
    first,
    last: Math.max(last, (ranges[at + 1]?.first ?? 0) - 1),
  }));
}

/** For each notion its pictures. `notionChunks` names a piece once for every idea that stands in it. */
export function assignImagesToNotions<Image extends SourceImage>(
  images: readonly Image[],
  notionChunks: readonly (readonly number[])[],
  chunkPages: readonly PageRange[],
): Image[][] {
  const assigned: Image[][] = notionChunks.map(() => []);
  for (const image of images.toSorted((a, b) => b.width * b.height - a.width * a.height)) {
    let best = -1;
    let most = 0;
    for (const [notion, chunks] of notionChunks.entries()) {
      for (const chunk of new Set(chunks)) {
        const pages = chunkPages[chunk];
        if (!pages || image.page < pages.first || image.page > pages.last) continue;
        const count = chunks.filter((other) => other === chunk).length;
        if (count > most) [best, most] = [notion, count];
      }
    }
    const owned = assigned[best];
    if (owned && owned.length < IMAGES_PER_NOTION) owned.push(image);
  }
  return assigned;
}

function hashOf(data: Uint8Array): number {
  let hash = 2166136261;
  for (const byte of data) hash = Math.imul(hash ^ byte, 16777619);
  return hash >>> 0;
}
