// Light or dark: whoever changes the body's theme, everything that draws hears of it.

import { readStoredString, writeStoredString } from './storage/index.ts';

export type Theme = 'light' | 'dark';

const listeners = new Set<(theme: Theme) => void>();
let current: Theme | undefined;
let isWatching = false;

export function currentTheme(): Theme {
  return (current ??= themeOfBody());
}

/** Calls the listener now and after each change. */
export function onThemeChange(listener: (theme: Theme) => void): () => void {
  listeners.add(listener);
  tell(listener);
  return () => void listeners.delete(listener);
}

export function setTheme(theme: Theme): void {
  if (theme === currentTheme()) return;
  if (document.body) document.body.dataset.theme = theme;
  follow(theme);
}

/** Shows the theme that the settings name; the next start begins with it. */
export function restoreTheme(setting: unknown): void {
  const { value } = normalizeThemeValue(setting);
  writeStoredString('HUB_THEME', value);
  setTheme(value || 'dark');
}

/** As `restoreTheme`, if the settings changed since this page last took their theme. */
export function adoptTheme(setting: unknown): void {
  const { value } = normalizeThemeValue(setting);
  if (value !== readStoredString('HUB_THEME', '')) restoreTheme(setting);
}

/** Follows the body's `data-theme` from now on, so that the next start paints in that theme. */
export function watchThemeAttribute(): void {
  if (isWatching) return;
  isWatching = true;
  markRoot();
  new MutationObserver(() => follow(themeOfBody())).observe(document.body, {
    attributeFilter: ['data-theme'],
  });
}

/** The stored form: "light", or empty for dark. `migrated` tells of a value of earlier versions. */
export function normalizeThemeValue(value: unknown): { value: '' | 'light'; migrated: boolean } {
  const migrated = value === 'luxe' || value === 'tryskatic';
  return { value: migrated || value === 'light' ? 'light' : '', migrated };
}

function follow(theme: Theme): void {
  if (theme === currentTheme()) return;
  current = theme;
  markRoot();
  writeStoredString('THEME', theme);
  for (const listener of listeners) tell(listener);
  skipTransitions();
}

/** Else dark ink would fade on a surface that is dark already. */
function skipTransitions(): void {
  for (const change of document.getAnimations()) {
    if (change instanceof CSSTransition) change.finish();
  }
}

/** What lies outside the body, such as its scroll bars, wears the theme too. */
function markRoot(): void {
  document.documentElement.dataset.theme = currentTheme();
}

function tell(listener: (theme: Theme) => void): void {
  try {
    listener(currentTheme());
  } catch (error) {
    console.warn('[theme] listener error', error);
  }
}

function themeOfBody(): Theme {
  const attribute = globalThis.document?.body?.dataset.theme;
  return normalizeThemeValue(attribute).value || 'dark';
}
