// What the user chose for the look of the interface, put on the page: before its first paint from
// the copies that the page keeps, then again from the settings.

import { getOrvane } from './orvane-bridge.ts';
import { readStoredString, writeStoredString } from './storage/index.ts';

export const UI_FONT_IDS = ['system', 'geist', 'inter'] as const;
const DEFAULT_UI_FONT = 'system';

export type UiFont = (typeof UI_FONT_IDS)[number];

/** The `appearance` group of the settings; what the user never chose is missing. */
export interface AppearanceSettings {
  fontScale?: unknown;
  fontFamily?: unknown;
  density?: string;
  reducedMotion?: string;
  accent?: string;
}

/** How it looks for whoever has chosen neither. */
export const UNCHOSEN_APPEARANCE = { accent: '#6c6fd4', fontFamily: DEFAULT_UI_FONT } as const;

const fontListeners = new Set<(font: UiFont) => void>();

/** Zooms the window, between 0.85 and 1.2. */
function applyFontScale(scale: unknown): void {
  const factor = Number.isFinite(scale) ? Math.min(1.2, Math.max(0.85, scale as number)) : 1;
  getOrvane()?.app?.setZoomFactor?.(factor);
}

export function normalizeUiFont(id: unknown): UiFont {
  return UI_FONT_IDS.find((known) => known === id) ?? DEFAULT_UI_FONT;
}

export function uiFontValue(id: UiFont): string {
  return `var(--font-stack-${id})`;
}

/** Answers the font that holds now; an unknown one is the computer's own. */
export function applyFontFamily(id: unknown): UiFont {
  const font = normalizeUiFont(id);
  const { style } = document.documentElement;
  if (style.getPropertyValue('--font-ui') === uiFontValue(font)) return font;
  style.setProperty('--font-ui', uiFontValue(font));
  performance.mark?.('orvane:ui-font');
  for (const listener of fontListeners) listener(font);
  return font;
}

/** For what measures or draws text itself. */
export function onUiFontChange(listener: (font: UiFont) => void): () => void {
  fontListeners.add(listener);
  return () => void fontListeners.delete(listener);
}

function applyDensity(density: string): void {
  document.documentElement.dataset.uiDensity = density || 'normal';
}

function applyReducedMotion(choice: string): void {
  document.body.classList.toggle('tx-reduce-motion', choice === 'on');
}

export function applyNoteFullWidth(isFull: boolean): void {
  document.body.classList.toggle('note-full-width', isFull);
}

export function restoreNoteFullWidth(): void {
  applyNoteFullWidth(readStoredString('NOTE_FULL_WIDTH') === '1');
}

/** Takes "#rgb" or "#rrggbb"; an empty colour gives the accent of the theme back. */
export function applyAccent(color: string): void {
  const root = document.documentElement.style;
  for (const name of ['--accent', '--accent-rgb']) {
    document.body.style.removeProperty(name);
    if (!color) root.removeProperty(name);
  }
  if (!color) return;
  root.setProperty('--accent', color);
  const digits = color.replace('#', '');
  const pairs = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const channels = pairs.match(/^([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i)?.slice(1);
  if (!channels) return;
  root.setProperty('--accent-rgb', channels.map((pair) => Number.parseInt(pair, 16)).join(', '));
}

/** The last known choices, before anything could be asked of the main process. */
export function earlyRestoreAppearance(): void {
  const restore = (stored: string | null, apply: (text: string) => void) => {
    if (stored) apply(stored);
  };
  try {
    restore(readStoredString('UI_FONT_SCALE'), (text) => applyFontScale(Number(text)));
    applyFontFamily(readStoredString('UI_FONT_FAMILY'));
    restore(readStoredString('UI_DENSITY'), applyDensity);
    restore(readStoredString('REDUCE_MOTION'), applyReducedMotion);
    restore(readStoredString('UI_ACCENT'), applyAccent);
    restoreNoteFullWidth();
  } catch {
    // the settings follow within the second
  }
}

export function applyAppearanceFromSettings(appearance: AppearanceSettings | undefined): void {
  if (!appearance) return;
  const { fontScale, fontFamily, density, reducedMotion, accent } = appearance;
  if (typeof fontScale === 'number') {
    applyFontScale(fontScale);
    writeStoredString('UI_FONT_SCALE', String(fontScale));
  }
  if (fontFamily !== undefined) writeStoredString('UI_FONT_FAMILY', applyFontFamily(fontFamily));
  if (density) {
    applyDensity(density);
    writeStoredString('UI_DENSITY', density);
  }
  if (reducedMotion) {
    applyReducedMotion(reducedMotion);
    writeStoredString('REDUCE_MOTION', reducedMotion);
  }
  if (accent) {
    applyAccent(accent);
    writeStoredString('UI_ACCENT', accent);
  }
}
