// The text of a document page by page: what its own text layer holds, and where recognition helps.

/** A PDF's text names its pages on lines such as "-- 3 of 10 --". */
const MARKER = /-- *(?:\d+) +of +(?:\d+) *--/;
const MARKER_LINE = new RegExp(`^ *${MARKER.source} *$`);

/** A page with fewer letters is a picture of a page. */
export const OCR_MIN_LETTERS = 25;

/** Marker lines go, and the blank lines around them. */
export function stripPageMarkers(text: string | null | undefined): string {
  const kept: string[] = [];
  let isAfterMarker = false;
  for (const line of (text ?? '').split(/\r?\n/)) {
    const isBlank = line.trim() === '';
    if (MARKER_LINE.test(line)) {
      while (kept.at(-1)?.trim() === '') kept.pop();
      isAfterMarker = true;
    } else if (!isBlank || !isAfterMarker) {
      kept.push(line);
      isAfterMarker = false;
    }
  }
  return kept.join('\n').trim();
}

export function letterCount(text: string | null | undefined): number {
  return stripPageMarkers(text).match(/\p{L}/gu)?.length ?? 0;
}

/** Pages count from 1. */
export function classifyPdfPages(pageTexts: readonly string[]): {
  ocrPages: number[];
  total: number;
  kind: 'text' | 'scan' | 'mixed';
} {
  const ocrPages = pageTexts.flatMap((text, index) =>
    letterCount(text) < OCR_MIN_LETTERS ? [index + 1] : [],
  );
  const total = pageTexts.length;
  const kind = ocrPages.length === 0 ? 'text' : ocrPages.length === total ? 'scan' : 'mixed';
  return { ocrPages, total, kind };
}

/** Ascending pages in few words: `2, 5–9`. */
export function pageRanges(pages: readonly number[]): string {
  const ranges: [first: number, last: number][] = [];
  for (const page of pages) {
    const range = ranges.at(-1);
    if (range?.[1] === page - 1) range[1] = page;
    else ranges.push([page, page]);
  }
  return ranges.map(([first, last]) => (first === last ? first : `${first}–${last}`)).join(', ');
}

/** Pages that are missing where only a document's own text is read; empty when there are none. */
export function pagesWithoutText(pageTexts: readonly string[]): string {
  return pageRanges(classifyPdfPages(pageTexts).ocrPages);
}

/** The document with what was recognised in place of empty pages, markers kept. */
export function mergeOcrPages(
  pageTexts: readonly string[],
  recognised: ReadonlyMap<number, string>,
): { text: string; pageTexts: string[] } {
  const merged = pageTexts.map((native, index) => {
    const text = recognised.get(index + 1);
    if (text === undefined) return native;
    const marker = MARKER.exec(native)?.[0];
    return `${text.trim()}\n\n${marker ? `${marker}\n\n` : ''}`;
  });
  return { text: merged.join('\n'), pageTexts: merged };
}
