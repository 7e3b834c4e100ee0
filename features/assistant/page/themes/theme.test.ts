/*
 * Pins down what the two readers of untrusted values let through: whole themes and the stored
 * choice of a background. Most cases lay one change over the valid `THEME` and expect the name of
 * the field at fault, so the rest of the theme has to stay valid for the reason to be the right
 * one. Values that pass are compared as a whole, which also shows that surplus fields are dropped
 * and old scene names replaced.
 */
import { expect, test } from 'vitest';
import { parseBackgroundRef, validateBackgroundTheme } from './theme.ts';

const THEME = {
  version: 1,
  name: 'Nuit',
  source: { kind: 'preset', id: 'orb' },
  charset: ' .#',
  density: 0.45,
  contrast: 1,
  colour: 'source',
  speed: 1,
  invert: false,
  style: 'tiles',
};

test('a theme comes back without what does not belong to it, and as it is written today', () => {
  const { style: _style, ...withoutStyle } = THEME;
  // Two spaces, 57 letters and one space make exactly 60, the longest name allowed; the limit is
  // applied before trimming. The 59 letters between two spaces further down make 61 and fail.
  const given = { ...withoutStyle, name: `  ${'a'.repeat(57)} `, extra: 1 };
  expect(
    validateBackgroundTheme({ ...given, source: { kind: 'preset', id: 'starfield' } }),
  ).toEqual({
    ok: true,
    theme: {
      ...THEME,
      name: 'a'.repeat(57),
      source: { kind: 'preset', id: 'constellation' },
      style: 'glyphs',
    },
  });
});

test.each([
  ['a list', [], 'not_object'],
  ['another version', { version: 2 }, 'version'],
  ['a name of spaces', { name: '  ' }, 'name'],
  ['a name that is too long', { name: ` ${'a'.repeat(59)} ` }, 'name'],
  ['an unknown scene', { source: { kind: 'preset', id: 'toString' } }, 'source'],
  ['a saved background as source', { source: { kind: 'custom', id: 'a' } }, 'source'],
  [
    'media under another name',
    { source: { kind: 'media', mime: 'image/jpeg', file: 'media.jpeg' } },
    'source',
  ],
  ['characters without a space', { charset: '░▒' }, 'charset'],
  ['a line break among the characters', { charset: ' .\n' }, 'charset'],
  ['too many characters', { charset: ` ${'😀'.repeat(32)}` }, 'charset'],
  ['a speed out of bounds', { speed: 3.01 }, 'speed'],
  ['no number', { contrast: Number.NaN }, 'contrast'],
  ['a number as text', { density: '0.5' }, 'density'],
  ['an unknown style', { style: 'Tiles' }, 'style'],
  ['no style at all', { style: null }, 'style'],
])('%s is no theme', (_case, changes, reason) => {
  // A list goes in as it is: spread over `THEME` it would add nothing and leave a valid theme.
  const value = Array.isArray(changes) ? changes : { ...THEME, ...changes };
  expect(validateBackgroundTheme(value)).toEqual({ ok: false, reason });
});

test('characters count once, however they are written', () => {
  // With the space these are 32 characters, just allowed, though they take 63 code units.
  expect(validateBackgroundTheme({ ...THEME, charset: ` ${'😀'.repeat(31)}` }).ok).toBe(true);
});

test.each([
  [
    'a scene of an earlier version',
    { kind: 'preset', id: 'rain' },
    { kind: 'preset', id: 'tokyo' },
  ],
  ['a saved one', { kind: 'custom', id: 't-1', more: 1 }, { kind: 'custom', id: 't-1' }],
  ['a path', { kind: 'custom', id: '../t-1' }, null],
  ['text', 'orb', null],
])('the stored choice of %s', (_case, value, ref) => {
  expect(parseBackgroundRef(value)).toEqual(ref);
});
