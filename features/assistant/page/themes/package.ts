// A background as one file, by which people hand it on: a ZIP archive with its description and its
// picture or film.

import { parseJson } from '#base/common/parse-json.ts';
import { checkThemeMedia, THEME_FILE_MAX_BYTES, THEME_JSON } from '../../common/theme-media.ts';
import { decodeUtf8, readStoredZip, writeStoredZip, type ZipEntry } from './stored-zip.ts';
import { validateBackgroundTheme } from './theme.ts';
import type { BackgroundTheme } from './types.ts';

/** Throws `media_missing` for a picture or film without its bytes. */
export function packThemePackage(theme: BackgroundTheme, media: Uint8Array | null): Uint8Array {
  const description = new TextEncoder().encode(JSON.stringify(theme, null, 2));
  const entries: ZipEntry[] = [{ name: THEME_JSON, data: description }];
  if (theme.source.kind === 'media') {
    // Refuses null as well as an empty array, since the parser would turn down a package with an
    // empty picture.
    if (!media?.length) throw new Error('media_missing');
    entries.push({ name: theme.source.file, data: media });
  }
  return writeStoredZip(entries);
}

/** Trusts nothing: the file may come from anybody. */
export function parseThemePackage(
  bytes: Uint8Array,
): { ok: true; theme: BackgroundTheme; media: Uint8Array | null } | { ok: false; reason: string } {
  // Comes first, so an oversized file costs no unpacking or decoding. A file of exactly the limit
  // still passes.
  if (bytes.length > THEME_FILE_MAX_BYTES) return refuse('file_too_big');
  const archive = readStoredZip(bytes, 2);
  if (!archive.ok) return archive;
  const description = archive.entries.find(({ name }) => name === THEME_JSON);
  if (!description) return refuse('json_missing');
  const json = parseJson(decodeUtf8(description.data));
  // Only `undefined` counts as a failure here; any other value goes on to the validation.
  if (json === undefined) return refuse('json_invalid');
  const valid = validateBackgroundTheme(json);
  if (!valid.ok) return valid;

  const { theme } = valid;
  // Compared by identity, not by name: a second `theme.json` ends up here as the media, and a
  // preset refuses it as `unexpected_entry`.
  const [media] = archive.entries.filter((entry) => entry !== description);
  if (theme.source.kind === 'preset') {
    return media ? refuse('unexpected_entry') : { ok: true, theme, media: null };
  }
  // With no second entry the name is `undefined`, which differs from the file name too, so one
  // test covers both the absent and the misnamed file.
  if (media?.name !== theme.source.file) return refuse('media_missing');
  const check = checkThemeMedia(media.data);
  if (!check.ok) return check;
  // The type found in the bytes has to match the one the description claims: JPEG bytes under
  // `image/png` are refused.
  if (check.mime !== theme.source.mime) return refuse('media_type');
  // The copy has a buffer of its own, so later changes to `bytes` do not reach it.
  return { ok: true, theme, media: media.data.slice() };
}

function refuse(reason: string): { ok: false; reason: string } {
  return { ok: false, reason };
}
