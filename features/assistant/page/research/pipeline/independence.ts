// How much each page counts as a voice of its own: a story that many print is told once.

import { foldLetters } from '#base/common/prose/letters.ts';

const SHINGLE_SIZE = 5;
const NEAR_DUPLICATE_THRESHOLD = 0.7;
const HEAD_CHARS = 1500;
const WIRE_WORDS = 10;
const PRESS_WIRE_MARKERS = [
  ...['prnewswire', 'pr newswire', 'business wire', 'businesswire', 'globe newswire'],
  ...['globenewswire', '(reuters)', '(ap)', 'associated press', '(afp)', 'agence france-presse'],
  'accesswire',
];

/** By the ids of the pages: 1 for the first that tells a story, less for those that repeat it. */
export function sourceIndependence(
  pages: readonly { id: string; text: string }[],
): ReadonlyMap<string, number> {
  const clusters: { id: string; wire: string | null; shingles: ReadonlySet<string> }[][] = [];
  for (const { id, text } of pages) {
    const page = { id, wire: pressWireKey(text), shingles: shinglesOf(text) };
    const told = clusters.find((cluster) =>
      cluster.some(
        ({ wire, shingles }) =>
          (wire !== null && wire === page.wire) ||
          similarity(shingles, page.shingles) >= NEAR_DUPLICATE_THRESHOLD,
      ),
    );
    if (told) told.push(page);
    else clusters.push([page]);
  }
  return new Map(
    clusters.flatMap((cluster) =>
      cluster.map(({ id }, index) => {
        const share = Math.round(100 / cluster.length) / 100;
        return [id, index === 0 ? 1 : share] as const;
      }),
    ),
  );
}

function shinglesOf(text: string): ReadonlySet<string> {
  const words = foldLetters(text).match(/[a-z0-9]{3,}/g) ?? [];
  const shingles = new Set<string>();
  for (let at = 0; at + SHINGLE_SIZE <= words.length; at++) {
    shingles.add(words.slice(at, at + SHINGLE_SIZE).join(' '));
  }
  return shingles;
}

function similarity(a: ReadonlySet<string>, b: ReadonlySet<string>): number {
  if (a.size === 0 || b.size === 0) return 0;
  const shared = a.intersection(b).size;
  return shared / (a.size + b.size - shared);
}

/** The agency that wrote a text, with its first words; null when none says so. */
function pressWireKey(text: string): string | null {
  const head = text.slice(0, HEAD_CHARS).toLowerCase();
  const marker = PRESS_WIRE_MARKERS.find((marker) => head.includes(marker));
  if (marker === undefined) return null;
  const words = head.slice(head.indexOf(marker) + marker.length).match(/[\p{L}\p{N}]+/gu) ?? [];
  return [marker, ...words.slice(0, WIRE_WORDS)].join('|');
}
