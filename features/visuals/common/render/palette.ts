// The colours of a drawing, and what becomes of two of them.

export interface VisualPalette {
  /** Or `transparent`. */
  background: string;
  surface: string;
  surfaceAlt: string;
  ink: string;
  inkMuted: string;
  line: string;
  accent: string;
  /**
   * The order counts: a chart takes its colours by position, and the mini chart takes the first.
   */
  series: readonly string[];
}

export type PaletteTheme = 'dark' | 'light';

/** Where a theme does not say otherwise. Frozen pictures always wear the light one. */
export const VISUAL_PALETTES: Readonly<Record<PaletteTheme, VisualPalette>> = {
  dark: {
    background: '#18181f',
    surface: '#20202b',
    surfaceAlt: '#16161e',
    ink: '#f5f5f8',
    inkMuted: '#9c9ca9',
    line: '#36363c',
    accent: '#6c6fd4',
    series: ['#6c6fd4', '#cd7045', '#4a9a47', '#dc53b7', '#4b9593', '#998944'],
  },
  light: {
    background: '#ffffff',
    surface: '#f1f1ef',
    surfaceAlt: '#ffffff',
    ink: '#0e0e13',
    inkMuted: '#54545f',
    line: '#dedede',
    accent: '#6c6fd4',
    series: ['#6c6fd4', '#a2491c', '#1f721f', '#b0248f', '#1f6d6c', '#72621b'],
  },
};

/**
 * Matched by position with the default `series`: the token at index i falls back to the default at
 * index i, so both lists must keep the same length and order.
 */
const SERIES_TOKENS = '--accent --tc-orange --tc-green --tc-pink --tc-cyan --tc-yellow'.split(' ');

/** From the properties of the page, as `readToken` finds them. */
export function paletteFromTokens(
  readToken: (name: string) => string,
  theme: PaletteTheme,
): VisualPalette {
  const defaults = VISUAL_PALETTES[theme];
  // A property that is missing, or written in a way parseCssColor cannot read, yields the default
  // of the theme.
  const color = (token: string, fallback: string, base?: string) =>
    parseCssColor(readToken(token), base) ?? fallback;
  // Tested apart, since parseCssColor gives undefined for names and the default background would
  // replace a clear one.
  const isClear = readToken('--sheet-bg').trim().toLowerCase() === 'transparent';
  const background = isClear ? 'transparent' : color('--sheet-bg', defaults.background);
  // Only `line` is given a base: a translucent line is mixed over the sheet it will lie on, or
  // over the theme's default background when the sheet is clear.
  return {
    background,
    surface: color('--surf-2', defaults.surface),
    surfaceAlt: color('--surf-1', defaults.surfaceAlt),
    ink: color('--txt-1', defaults.ink),
    inkMuted: color('--txt-3', defaults.inkMuted),
    line: color('--line-3', defaults.line, isClear ? defaults.background : background),
    accent: color('--accent', defaults.accent),
    series: SERIES_TOKENS.map((token, i) => color(token, defaults.series[i]!)),
  };
}

/** All that tells two palettes apart. */
export function paletteKey(palette: VisualPalette): string {
  // A new palette field must be added here too, or palettes that differ only in it get the same
  // key.
  const { background, surface, surfaceAlt, ink, inkMuted, line, accent, series } = palette;
  return [background, surface, surfaceAlt, ink, inkMuted, line, accent, ...series].join(',');
}

/** As `#rrggbb`; what is translucent lies over `base`. Undefined for names and functions. */
export function parseCssColor(value: string, base = '#000000'): string | undefined {
  const text = value.trim().toLowerCase();
  const [, hex] = /^#([0-9a-f]{3}|[0-9a-f]{6})$/.exec(text) ?? [];
  // Doubles each digit of the short form: `#abc` becomes `#aabbcc`.
  if (hex !== undefined) return `#${hex.length === 3 ? hex.replace(/./g, '$&$&') : hex}`;
  const [, r, g, b, alpha = '1', percent] =
    /^rgba?\(\s*([\d.]+)[\s,]+([\d.]+)[\s,]+([\d.]+)(?:\s*[,/]\s*([\d.]+)(%)?)?\s*\)$/.exec(text) ??
    [];
  if (r === undefined) return undefined;
  const color = toHex([r, g, b].map(Number));
  // `rgb(255 255 255 / 10%)` over `#18181f` gives a share of 0.1 and so `#2f2f35`.
  return mixColor(base, color, Number(alpha) / (percent ? 100 : 1));
}

/** From `a` to `b`, by a part between 0 and 1. */
export function mixColor(a: string, b: string, part: number): string {
  // A start such as `transparent` has no channels to mix, so `b` is taken whole.
  if (!a.startsWith('#')) return b;
  const share = Math.max(0, Math.min(part, 1));
  const to = channels(b);
  return toHex(channels(a).map((from, i) => from + (to[i]! - from) * share));
}

function channels(hex: string): number[] {
  return [1, 3, 5].map((at) => Number.parseInt(hex.slice(at, at + 2), 16));
}

function toHex(rgb: readonly number[]): string {
  // Rounds and clamps each channel to 0 to 255; the padding then keeps two digits, so that 5 is
  // written `05`.
  const written = rgb.map((channel) =>
    Math.max(0, Math.min(Math.round(channel), 255)).toString(16),
  );
  return `#${written.map((channel) => channel.padStart(2, '0')).join('')}`;
}
