// The cover of a source that brought none: its title on the colour of its kind.

import { escapeHtml } from '#base/common/escape-html.ts';
import type { SourceKind } from './sheets.ts';

export const SOURCE_COVERS_FOLDER = '.orvane/covers';

export const SOURCE_KIND_COLOURS: Readonly<Record<SourceKind, string>> = {
  book: '#fb923c',
  article: '#34d399',
  project: '#E0496A',
  'mental-model': '#818cf8',
  lens: '#22d3ee',
};
const OTHER_COLOUR = '#6366f1';

/** How much black is mixed in at the top and at the bottom: white letters stay readable on both. */
const SHADES = [0.15, 0.62] as const;
const LETTERS = `text-anchor="middle" font-family="Georgia, 'Times New Roman', serif"`;
const LINE_CHARS = 16;
const MOST_LINES = 4;

export interface CoverFacts {
  title: string;
  author?: string | undefined;
  kind: string;
}

/** A picture of its own, 320 by 480. */
export function generatedCoverSvg({ title, author, kind }: CoverFacts): string {
  const colour = SOURCE_KIND_COLOURS[kind as SourceKind] ?? OTHER_COLOUR;
  const [light, dark] = SHADES.map((amount) => darken(colour, amount));
  const lines = wrapTitleLines(title, LINE_CHARS, MOST_LINES);
  const size = lines.length > 2 ? 30 : 36;
  const top = 201.6 - (lines.length - 1) * 0.6 * size;
  const rule = Math.round(top + (lines.length - 1) * size * 1.15 + 34); // below the last line
  const spans = lines.map(
    (line, at) =>
      `<tspan x="160" y="${Math.round(top + at * size * 1.15)}">${escapeHtml(line)}</tspan>`,
  );
  return [
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 480" width="320" height="480">',
    '<defs><linearGradient id="g" x1="0" y1="0" x2="0.6" y2="1">',
    `<stop offset="0" stop-color="${light}"/><stop offset="1" stop-color="${dark}"/>`,
    '</linearGradient></defs>',
    '<rect width="320" height="480" fill="url(#g)"/>',
    '<rect x="14" y="14" width="292" height="452" fill="none" stroke="rgba(255,255,255,0.18)" stroke-width="1.5"/>',
    `<line x1="40" y1="${rule}" x2="280" y2="${rule}" stroke="rgba(255,255,255,0.25)" stroke-width="1"/>`,
    `<text ${LETTERS} font-weight="700" font-size="${size}" fill="#ffffff">${spans.join('')}</text>`,
    ...(author
      ? [
          `<text x="160" y="424" ${LETTERS} font-size="20" font-style="italic" fill="rgba(255,255,255,0.82)">${escapeHtml(author)}</text>`,
        ]
      : []),
    '</svg>\n',
  ].join('');
}

/** Words are never cut. "…" ends the last line when some are missing. */
export function wrapTitleLines(
  title: string | null | undefined,
  width: number,
  maxLines: number,
): string[] {
  const words = (title ?? '').trim().split(/\s+/).filter(Boolean);
  if (words.length === 0) return ['Sans titre'];
  const all: string[] = [];
  for (const word of words) {
    const longer = `${all.at(-1)} ${word}`;
    if (all.length > 0 && longer.length <= width) all[all.length - 1] = longer;
    else all.push(word);
  }
  const lines = all.slice(0, maxLines);
  if (all.length > maxLines) lines.push(`${[...lines.pop()!].slice(0, -1).join('')}…`);
  return lines;
}

function darken(colour: string, amount: number): string {
  const channels = colour.slice(1).match(/../g) ?? [];
  const darker = channels.map((hex) => Math.round(Number.parseInt(hex, 16) * (1 - amount)));
  return `#${darker.map((value) => value.toString(16).padStart(2, '0')).join('')}`;
}
