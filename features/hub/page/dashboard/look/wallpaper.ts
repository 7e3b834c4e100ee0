// The ground of the universe: a colour for each theme, named in the universe's own file.

import { escapeHtml } from '#base/common/escape-html.ts';
import { parseRecord } from '#base/common/parse-json.ts';
import { extractIpcErrorCode } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { defaultUniverseManifest, UNIVERSE_FILE } from '#vault/common/universe-manifest.ts';

/** The format of the file knows more of them, whose colours are still to come. */
const WALLPAPERS = { uni: { dark: '#0B0B0C', light: '#F2F2F0' } } as const;

type OfferedWallpaper = keyof typeof WALLPAPERS;

const DEFAULT: OfferedWallpaper = 'uni';

let applied: OfferedWallpaper | undefined;

export function isOfferedWallpaper(id: unknown): id is OfferedWallpaper {
  return typeof id === 'string' && Object.hasOwn(WALLPAPERS, id);
}

/** The one that the universe names; the plain one where it names none that can be shown. */
export async function applyActiveWallpaper(): Promise<void> {
  applyWallpaper(DEFAULT);
  const text = await getOrvane()
    ?.vault?.readSafe?.(UNIVERSE_FILE)
    .catch(() => null);
  applyWallpaper(parseRecord(text)?.wallpaperId);
}

function applyWallpaper(id: unknown): void {
  const wanted = isOfferedWallpaper(id) ? id : DEFAULT;
  if (wanted === applied) return; // else the browser would style the whole page anew
  applied = wanted;
  const { dark, light } = WALLPAPERS[applied];
  const { dataset, style } = document.documentElement;
  dataset.wallpaper = applied;
  style.setProperty('--orvane-wallpaper', dark);
  style.setProperty('--orvane-wallpaper-light', light);
}

/** False when the universe will not remember it. */
export async function saveActiveWallpaper(id: string): Promise<boolean> {
  applyWallpaper(id);
  const vault = getOrvane()?.vault;
  if (!vault?.readNote || !vault.writeNote) return false;
  const context = buildWriteContext('user', 'wallpaper', [UNIVERSE_FILE]);
  try {
    // Only a file that is not there may be made: one that cannot be read holds what the user chose.
    const text = await vault.readNote(UNIVERSE_FILE).catch((error) => {
      if (extractIpcErrorCode(error) === 'NOT_FOUND') return null;
      throw error;
    });
    const changed = withWallpaper(text, id);
    const seen = text === null ? undefined : { expectedContent: text };
    await vault.writeNote(UNIVERSE_FILE, changed, context, seen);
    return true;
  } catch (error) {
    console.warn('[wallpaper] écriture de universe.json échouée :', error);
    return false;
  }
}

/** All else that the file says stays as it is. */
export function withWallpaper(text: string | null, id: string): string {
  const manifest = parseRecord(text) ?? defaultUniverseManifest(new Date());
  return `${JSON.stringify({ ...manifest, wallpaperId: id }, null, 2)}\n`;
}

export function wallpaperPickerHtml(labelOf: (id: string) => string): string {
  const choices = Object.entries(WALLPAPERS).map(([id, { dark, light }]) => {
    const label = escapeHtml(labelOf(id));
    const isActive = id === applied;
    return `
      <button type="button" class="wp-pick ${isActive ? 'is-active' : ''}" role="radio" aria-checked="${isActive}" data-wallpaper-pick="${id}" title="${label}">
        <span class="wp-swatch" aria-hidden="true" style="--wp: ${dark}; --wp-light: ${light}"></span><span class="wp-name">${label}</span>
      </button>`;
  });
  return `<div class="wp-picker" role="radiogroup">${choices.join('')}</div>`;
}
