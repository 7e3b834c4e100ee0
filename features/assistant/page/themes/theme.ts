// What a background of the chat may be, whoever made it.

import { isRecord, type UnknownRecord } from '#base/common/records.ts';
import { mediaFileName, THEME_ID_RE } from '../../common/theme-media.ts';
import type { BackgroundRef, BackgroundTheme, PresetBackgroundId } from './types.ts';

type Colour = BackgroundTheme['colour'];
type Style = BackgroundTheme['style'];

export const BACKGROUND_THEME_VERSION = 1;

/**
 * `Object.freeze` does not reach into nested objects, so each range is frozen by itself. `nameMax`
 * counts code units, while the charset limits count whole characters.
 */
export const THEME_BOUNDS = Object.freeze({
  nameMax: 60,
  charsetMin: 2,
  charsetMax: 32,
  density: Object.freeze({ min: 0, max: 1 }),
  contrast: Object.freeze({ min: 0.5, max: 2.5 }),
  speed: Object.freeze({ min: 0.25, max: 3 }),
});

/** In the order of the gallery. */
export const PRESET_BACKGROUND_IDS: readonly PresetBackgroundId[] = [
  ...(['orb', 'constellation', 'armillary', 'palace', 'library', 'ink'] as const),
  ...(['garden', 'tensions', 'tokyo', 'lake', 'meadow'] as const),
];

/** What took the place of the scenes of earlier versions. */
const LEGACY_PRESET_IDS = new Map<string, PresetBackgroundId>([
  ['starfield', 'constellation'],
  ['rain', 'tokyo'],
  ['waves', 'ink'],
  ['trading', 'lake'],
  ['forge', 'meadow'],
]);

export const BACKGROUND_COLOURS: readonly Colour[] = ['mono', 'accent', 'source'];
export const BACKGROUND_STYLES: readonly Style[] = ['tiles', 'ascii', 'glyphs'];

/**
 * Each `chars` starts with a space and has between 2 and 32 characters, as `isCharset` demands.
 * The first entry is also the default, so reordering the list changes what `buildPresetTheme`
 * uses.
 */
export const BACKGROUND_CHARSETS = [
  { id: 'ascii', labelKey: 'kivoBg.charset.ascii', chars: ' .:-=+*#%@' },
  { id: 'blocks', labelKey: 'kivoBg.charset.blocks', chars: ' ░▒▓█' },
  { id: 'dots', labelKey: 'kivoBg.charset.dots', chars: ' ·•●' },
  { id: 'binary', labelKey: 'kivoBg.charset.binary', chars: ' 01' },
  { id: 'lines', labelKey: 'kivoBg.charset.lines', chars: ' -─═≡' },
] as const;

export type CharsetId = (typeof BACKGROUND_CHARSETS)[number]['id'];

export const DEFAULT_CHARSET = BACKGROUND_CHARSETS[0].chars;

/** The first field that is wrong. */
export type ThemeFault =
  | 'not_object'
  | 'version'
  | 'name'
  | 'source'
  | 'charset'
  | 'density'
  | 'contrast'
  | 'speed'
  | 'colour'
  | 'invert'
  | 'style';

export type ThemeCheck = { ok: true; theme: BackgroundTheme } | { ok: false; reason: ThemeFault };

/** Its characters, however many code units each of them takes. */
export function splitCharset(charset: string): string[] {
  // Spreading a string walks over code points, so '😀' counts as one where `length` would say two.
  return [...charset];
}

/** Null for characters of the user's own. */
export function charsetIdOf(charset: string): CharsetId | null {
  return BACKGROUND_CHARSETS.find(({ chars }) => chars === charset)?.id ?? null;
}

/** The preset of today that `id` names. */
export function resolvePresetId(id: unknown): PresetBackgroundId | null {
  if (typeof id !== 'string') return null;
  // Names of today come before the old ones. A `Map` has no inherited keys to stumble on, so an id
  // such as 'toString' gives null.
  return PRESET_BACKGROUND_IDS.find((known) => known === id) ?? LEGACY_PRESET_IDS.get(id) ?? null;
}

export function buildPresetTheme(
  id: PresetBackgroundId,
  name: string,
  charset: string = DEFAULT_CHARSET,
  style: Style = 'tiles',
): BackgroundTheme {
  // Nothing is checked here: name and characters go in as given, except that a missing leading
  // space is added, so '.#' becomes ' .#'.
  return {
    version: BACKGROUND_THEME_VERSION,
    name,
    source: { kind: 'preset', id },
    charset: charset.startsWith(' ') ? charset : ` ${charset}`,
    density: 0.45,
    contrast: 1,
    colour: 'source',
    speed: 1,
    invert: false,
    style,
  };
}

/** The theme that a value of any origin describes, with nothing else in it. */
export function validateBackgroundTheme(value: unknown): ThemeCheck {
  // The checks run in a fixed order and stop at the first that fails, so a theme with several
  // wrong fields reports just one of them.
  if (!isRecord(value)) return fault('not_object');
  if (value.version !== BACKGROUND_THEME_VERSION) return fault('version');
  // Themes of earlier versions have no style.
  const { name, charset, density, contrast, speed, invert, style: asked = 'glyphs' } = value;
  // The length is measured with its outer spaces, although the name is returned trimmed.
  if (typeof name !== 'string' || !name.trim() || name.length > THEME_BOUNDS.nameMax) {
    return fault('name');
  }
  // False for a source that is no record, null for one that is refused; both end in the same
  // fault.
  const source = isRecord(value.source) && validSource(value.source);
  if (!source) return fault('source');
  if (!isCharset(charset)) return fault('charset');
  if (!isWithin('density', density)) return fault('density');
  if (!isWithin('contrast', contrast)) return fault('contrast');
  if (!isWithin('speed', speed)) return fault('speed');
  // `find` hands back the entry of the list, which gives the unknown value its narrow type without
  // a cast. The comparison is exact, capitals included.
  const colour = BACKGROUND_COLOURS.find((known) => known === value.colour);
  if (!colour) return fault('colour');
  if (typeof invert !== 'boolean') return fault('invert');
  // The default for `style` stands in only for undefined. A null stays null, is not in the list
  // and is refused.
  const style = BACKGROUND_STYLES.find((known) => known === asked);
  if (!style) return fault('style');
  return {
    ok: true,
    theme: {
      version: BACKGROUND_THEME_VERSION,
      name: name.trim(),
      source,
      charset,
      density,
      contrast,
      colour,
      speed,
      invert,
      style,
    },
  };
}

/** The background that a stored value names. */
export function parseBackgroundRef(value: unknown): BackgroundRef | null {
  if (!isRecord(value)) return null;
  if (value.kind === 'preset') {
    const id = resolvePresetId(value.id);
    // A null id passes straight through as the result. An old scene name comes back as its
    // successor, so 'rain' gives 'tokyo'.
    return id && { kind: 'preset', id };
  }
  const { kind, id } = value;
  // Only the form of the id is tested, not whether such a background exists. The new object leaves
  // out surplus fields.
  return kind === 'custom' && typeof id === 'string' && THEME_ID_RE.test(id) ? { kind, id } : null;
}

export function sameBackgroundRef(a: BackgroundRef | null, b: BackgroundRef | null): boolean {
  // The first comparison covers two nulls. Parsed references are new objects each time, so
  // otherwise kind and id decide.
  return a === b || (a !== null && b !== null && a.kind === b.kind && a.id === b.id);
}

function validSource({ kind, id, file, mime }: UnknownRecord): BackgroundTheme['source'] | null {
  if (kind === 'preset') {
    const preset = resolvePresetId(id);
    return preset && { kind, id: preset };
  }
  if (kind !== 'media' || typeof file !== 'string' || typeof mime !== 'string') return null;
  // The file name has to be exactly the one that belongs to the type, so a theme cannot point to a
  // file of its own choosing.
  if (mediaFileName(mime) !== file) return null;
  // The cast is needed because the checks above leave `mime` a plain string for the compiler.
  return { kind, file, mime } as BackgroundTheme['source'];
}

function isCharset(value: unknown): value is string {
  if (typeof value !== 'string') return false;
  const { length } = splitCharset(value);
  const { charsetMin, charsetMax } = THEME_BOUNDS;
  const isRightLength = length >= charsetMin && length <= charsetMax;
  // The leading space is the empty, darkest step that the renderer counts on. Control characters,
  // line breaks among them, are refused.
  return isRightLength && value.startsWith(' ') && !/[\0-\x1F\x7F]/.test(value);
}

function isWithin(field: 'density' | 'contrast' | 'speed', value: unknown): value is number {
  const { min, max } = THEME_BOUNDS[field];
  // Both ends belong to the range: a speed of 3 passes, 3.01 does not. NaN is a number by type but
  // fails both comparisons.
  return typeof value === 'number' && value >= min && value <= max;
}

function fault(reason: ThemeFault): ThemeCheck {
  return { ok: false, reason };
}
