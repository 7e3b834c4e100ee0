// A small drawing of each form of a note, in its true proportions.

import './note-form-visual.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { NoteArchetype } from '#vault/page/profile.ts';

/**
 * The colours are CSS variables, so the drawings follow the page's theme without being made again.
 */
const VIOLET = 'var(--trysk-violet)';
const BLUE = 'var(--trysk-blue)';
const EMERALD = 'var(--trysk-emerald)';
const AMBER = 'var(--trysk-amber)';

/**
 * The left margin, in units of the 260 by 150 view box, as are all the measures below.
 */
const LEFT = 22;

/** Says the word of a drawing. */
type Say = (word: string) => string;

/**
 * Each entry gives pieces of markup that are joined in order; later pieces lie over earlier ones.
 * The words go through `say`, which has to return text that is already escaped.
 */
const DRAWINGS: Readonly<Record<NoteArchetype, (say: Say) => string[]>> = {
  deep: (say) => [
    title(112, VIOLET),
    ...lines([34, 196], [40, 158]),
    heading(52, VIOLET, say('why')),
    ...lines([67, 188], [73, 152]),
    heading(84, BLUE, say('how')),
    ...lines([99, 188], [105, 138]),
    heading(116, EMERALD, say('links')),
    ...chips(130, EMERALD, [50, 62, 44]),
  ],
  // Three boxes going down like stairs: each starts 22 further right and 25 lower than the one
  // before. A box is 17 high, which leaves a gap of 8 for the arrow, for example from 60 to 68.
  systemic: (say) => [
    title(96, BLUE),
    line(33, 168),
    box(43, LEFT),
    word('onv-h', LEFT + 8, 55, BLUE, say('if')),
    arrow(60, 80),
    box(68, LEFT + 22),
    word('onv-h', LEFT + 30, 80, BLUE, say('then')),
    arrow(85, 102),
    box(93, LEFT + 44),
    line(100, 46, LEFT + 52),
    heading(116, EMERALD, say('integration')),
    ...chips(130, EMERALD, [54, 66]),
  ],
  // The dots are centred at `y + 1.5`, the middle of a line that is 3 high. The question mark is
  // the same in all languages and needs no text key.
  atomic: (say) => [
    title(104, EMERALD),
    word('onv-q', 132, 27, EMERALD, '?'),
    heading(44, EMERALD, say('answer')),
    ...[66, 82, 98].map(
      (y) => `<circle cx="26" cy="${y + 1.5}" r="3" fill="${EMERALD}" opacity="0.8"/>`,
    ),
    ...[line(66, 168, 36), line(82, 146, 36), line(98, 160, 36)],
    heading(114, VIOLET, say('mesh')),
    ...chips(130, VIOLET, [46, 56, 50]),
  ],
  // The squares begin 1 above their lines, since 5 high beside 3 high then share a middle: 80 to
  // 85 next to 81 to 84. The plan is numbered from 1, by the place in the list.
  action: (say) => [
    title(104, AMBER),
    heading(34, AMBER, say('summary')),
    ...lines([49, 188], [55, 130]),
    heading(66, BLUE, say('facts')),
    ...[81, 91].map(
      (y) => `<rect x="${LEFT}" y="${y - 1}" width="5" height="5" fill="${BLUE}" opacity="0.8"/>`,
    ),
    ...[line(81, 150, 34), line(91, 172, 34)],
    heading(102, EMERALD, say('plan')),
    ...[118, 128, 138].map((y, at) => word('onv-n', LEFT, y + 5, AMBER, String(at + 1))),
    ...[line(118, 158, 34), line(128, 176, 34), line(138, 140, 34)],
  ],
};

/** As markup; the `deep` one for a form that does not exist. */
export function noteFormVisual(form: string, language: Language): string {
  // Only the table's own keys count. With a plain lookup, a form called `constructor` would find
  // an inherited function instead of a drawing.
  const known = Object.hasOwn(DRAWINGS, form) ? (form as NoteArchetype) : 'deep';
  // Escaped here because `word` puts its text into the markup as it is. The lookup uses `known`,
  // so a form that fell back to `deep` gets its words as well.
  const say: Say = (word) =>
    escapeHtml(translateIn(language, `onboarding.noteViz.${known}.${word}`));
  const drawing = DRAWINGS[known](say).join('');
  // Hidden from assistive technology and from keyboard focus: it is an illustration and its words
  // are not meant to be read out.
  return `<svg class="onv" viewBox="0 0 260 150" preserveAspectRatio="xMidYMid meet" font-family="var(--font-body)" focusable="false" aria-hidden="true">${drawing}</svg>`;
}

/**
 * Takes up 18 to 27 from the top, so what is drawn below has to start lower than that. The radius
 * is half the height, which makes the ends round.
 */
function title(width: number, colour: string): string {
  return `<rect x="${LEFT}" y="18" width="${width}" height="9" rx="4.5" fill="${colour}" opacity="0.85"/>`;
}

/**
 * `x` comes last because most lines start at the margin; those beside a dot, a square or a number
 * pass their own.
 */
function line(y: number, width: number, x = LEFT): string {
  return `<rect x="${x}" y="${y}" width="${width}" height="3" rx="1.5" fill="var(--txt-2)" opacity="0.32"/>`;
}

function lines(...rows: readonly (readonly [y: number, width: number])[]): string[] {
  return rows.map(([y, width]) => line(y, width));
}

/**
 * `y` is the top of the bar, whereas SVG places text by its baseline, hence the 8.6. A heading at
 * 52 has its bar from 52 to 62 and its words on 60.6.
 */
function heading(y: number, colour: string, text: string): string {
  const bar = `<rect x="${LEFT}" y="${y}" width="3" height="10" fill="${colour}"/>`;
  return bar + word('onv-h', LEFT + 8, y + 8.6, colour, text);
}

/**
 * The accent colour is mixed with the text colour, so the words keep a tint but stay close to
 * ordinary text. `text` is not escaped here.
 */
function word(className: string, x: number, y: number, colour: string, text: string): string {
  const ink = `color-mix(in srgb, ${colour} 45%, var(--txt-1))`;
  return `<text class="${className}" x="${x}" y="${y}" fill="${ink}">${text}</text>`;
}

/**
 * Lays the chips side by side with 7 between them. Widths of 50, 62 and 44 start at 22, 79 and
 * 148, and the row ends at 192. The start moves on within the mapping, so the order of the widths
 * counts.
 */
function chips(y: number, colour: string, widths: readonly number[]): string[] {
  let x = LEFT;
  return widths.map((width) => {
    const chip = `<rect x="${x}" y="${y}" width="${width}" height="9" rx="4.5" fill="${colour}" fill-opacity="0.22" stroke="${colour}" stroke-width="0.9" stroke-opacity="0.7"/>`;
    x += width + 7;
    return chip;
  });
}

/**
 * The third box of the stairs starts at 66 and ends at 158, well within the drawing.
 */
function box(y: number, x: number): string {
  return `<rect x="${x}" y="${y}" width="92" height="17" rx="5" fill="${BLUE}" fill-opacity="0.14" stroke="${BLUE}" stroke-opacity="0.85"/>`;
}

/** Down from one box to the next. */
function arrow(y: number, x: number): string {
  // A stem 4 long, then a head whose tip is 8 below `y`. From 60 the tip lies at 68, just where
  // the next box begins.
  return `<path d="M${x} ${y}v4" stroke="${BLUE}" stroke-width="1.2" stroke-linecap="round" opacity="0.8"/><path d="M${x - 3} ${y + 3}h6l-3 5z" fill="${BLUE}" opacity="0.8"/>`;
}
