// Backgrounds that leave the application or come into it, and those that are kept. Whatever is refused
// is thrown as a `ThemeRefusal`.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { BackgroundEntry } from './backgrounds.ts';
import { accepted, ThemeRefusal } from './failures.ts';
import { packThemePackage, parseThemePackage } from './package.ts';
import type { BackgroundTheme } from './types.ts';

/** Lets the user choose where the package goes. */
export async function exportTheme(theme: BackgroundTheme, media: Uint8Array | null): Promise<void> {
  if (theme.source.kind === 'media' && !media?.length) throw new ThemeRefusal('media_missing');
  const bytes = packThemePackage(theme, media);
  accepted(await getOrvane()?.kivoThemes?.exportFile?.(bytes, theme.name));
}

/** Lets the user choose a package. Nothing is kept yet. */
export async function importTheme() {
  const { bytes } = accepted(await getOrvane()?.kivoThemes?.importFile?.());
  return accepted(parseThemePackage(bytes));
}

/** Answers the id under which the background is kept. */
export async function saveTheme(
  theme: BackgroundTheme,
  { id, media }: { id?: string | undefined; media?: Uint8Array | null },
): Promise<string> {
  const request = { themeJson: JSON.stringify(theme), ...(id && { id }), ...(media && { media }) };
  return accepted(await getOrvane()?.kivoThemes?.save?.(request)).id;
}

/** Null for a preset, and when the media cannot be read. */
export async function readThemeMedia({ ref, theme }: BackgroundEntry): Promise<Uint8Array | null> {
  if (theme.source.kind === 'preset') return null;
  const media = await getOrvane()
    ?.kivoThemes?.readMedia?.(ref.id)
    .catch(() => null);
  return media ?? null;
}
