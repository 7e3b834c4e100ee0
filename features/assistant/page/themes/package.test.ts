/*
 * Packs themes into stored ZIP files and reads them back, first the good cases, then a table of
 * bad packages, each with the one reason it is refused for. The fixtures at the top feed both
 * halves: a preset without media, and the same preset pointing at a picture. Bad packages come
 * about in two ways, by building an archive from odd entries or by changing one byte of a good
 * one. The table is built while the module loads, so whatever it uses has to exist before any test
 * runs.
 */
import { expect, test } from 'vitest';
import { THEME_FILE_MAX_BYTES } from '../../common/theme-media.ts';
import { packThemePackage, parseThemePackage } from './package.ts';
import { readStoredZip, writeStoredZip } from './stored-zip.ts';
import { buildPresetTheme } from './theme.ts';
import type { BackgroundTheme } from './types.ts';

/**
 * The eight bytes that open a PNG file, then three of filler. The type is checked by content, so a
 * picture without this signature could not pass as `image/png`.
 */
const PNG = Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a, 1, 2, 3);
/**
 * The é and the curly apostrophe take several bytes in UTF-8, so the round trip also covers text
 * beyond ASCII.
 */
const preset = buildPresetTheme('lake', 'Lac d’été');
const picture: BackgroundTheme = {
  ...preset,
  source: { kind: 'media', file: 'media.png', mime: 'image/png' },
};
const FOREIGN_ARCHIVE =
  'UEsDBAoAAAAAADcamF229ye/BQAAAAUAAAAGAAAAw6kudHh0c2FsdXRQSwECHgMKAAAAAAA3GphdtvcnvwUAAAAFAAAABgAAAAAAAAAAAAAApIEAAAAAw6kudHh0UEsFBgAAAAABAAEANAAAACkAAAAGAHVuIG1vdA==';
const bytesOf = (text: string) => new TextEncoder().encode(text);
const entry = (name: string, data: Uint8Array | object) => ({
  name,
  data: data instanceof Uint8Array ? data : bytesOf(JSON.stringify(data)),
});

test('an archive of another program reads, comment and all', () => {
  // `zip -0 -X -z` over the file "é.txt", which holds "salut".
  const archive = Uint8Array.from(atob(FOREIGN_ARCHIVE), (sign) => sign.charCodeAt(0));
  expect(readStoredZip(archive)).toEqual({
    ok: true,
    entries: [{ name: 'é.txt', data: bytesOf('salut') }],
  });
});

test.each([
  ['a preset', preset, null],
  ['a picture', picture, PNG],
])('%s comes back from its package as it was', (_case, theme, media) => {
  expect(parseThemePackage(packThemePackage(theme, media))).toEqual({ ok: true, theme, media });
});

// The arrow function matters: called directly, the error would leave the test before `toThrow`
// could see it.
test('a picture that is not there cannot be packed', () => {
  expect(() => packThemePackage(picture, null)).toThrow('media_missing');
});

/**
 * Its source names `media.png`, so a second entry under that name gets past the name check and
 * reaches the checks of its content.
 */
const json = entry('theme.json', picture);
// Each row spoils one thing. Cutting 40 bytes removes the 22-byte end record and part of the
// directory; in the Latin text, 0xe9 opens a UTF-8 sequence that the quote after it cannot
// continue.
test.each([
  ['a file that is too big', new Uint8Array(THEME_FILE_MAX_BYTES + 1), 'file_too_big'],
  ['no archive', bytesOf('{"version":1} and some more text'), 'zip_truncated'],
  ['half an archive', packThemePackage(picture, PNG).slice(0, -40), 'zip_truncated'],
  ['a changed picture', changed((bytes) => bytes.indexOf(0x89), 0x88), 'zip_crc'],
  ['a compressed entry', changed((bytes) => directoryAt(bytes) + 10, 8), 'zip_method'],
  ['a name that is no text', changed((bytes) => directoryAt(bytes) + 46, 0xff), 'zip_name'],
  ['an entry beyond the end', changed((bytes) => directoryAt(bytes) + 45, 0xff), 'zip_truncated'],
  ['an empty archive', writeStoredZip([]), 'zip_entries'],
  ['three entries', writeStoredZip([json, entry('media.png', PNG), json]), 'zip_entries'],
  ['no description', writeStoredZip([entry('media.png', PNG)]), 'json_missing'],
  ['a broken description', writeStoredZip([entry('theme.json', bytesOf('{'))]), 'json_invalid'],
  [
    'Latin text',
    writeStoredZip([entry('theme.json', Uint8Array.of(34, 0xe9, 34))]),
    'json_invalid',
  ],
  ['a wrong setting', writeStoredZip([entry('theme.json', { ...preset, density: 2 })]), 'density'],
  [
    'a preset with a picture',
    writeStoredZip([entry('theme.json', preset), entry('media.png', PNG)]),
    'unexpected_entry',
  ],
  [
    'a picture of another name',
    writeStoredZip([json, entry('../media.png', PNG)]),
    'media_missing',
  ],
  ['an empty picture', writeStoredZip([json, entry('media.png', new Uint8Array())]), 'media_empty'],
  [
    'a picture of another type',
    writeStoredZip([json, entry('media.png', Uint8Array.of(0xff, 0xd8, 0xff, 0))]),
    'media_type',
  ],
])('a package is refused for %s', (_case, bytes, reason) => {
  expect(parseThemePackage(bytes)).toEqual({ ok: false, reason });
});

/** A good package with one byte changed. */
function changed(place: (bytes: Uint8Array) => number, byte: number): Uint8Array {
  const bytes = packThemePackage(picture, PNG);
  bytes[place(bytes)] = byte;
  return bytes;
}

/**
 * Reads where the ZIP directory starts: with no comment, the end record takes the last 22 bytes
 * and holds this offset six bytes before the end. From there, +10 is the compression method, +45
 * the top byte of the entry's own offset and +46 the first letter of its name.
 */
function directoryAt(bytes: Uint8Array): number {
  return new DataView(bytes.buffer).getUint32(bytes.length - 6, true);
}
