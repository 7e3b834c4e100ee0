import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  applyAccent,
  applyAppearanceFromSettings,
  applyFontFamily,
  earlyRestoreAppearance,
  onUiFontChange,
} from './appearance.ts';
import {
  currentTheme,
  normalizeThemeValue,
  onThemeChange,
  setTheme,
  watchThemeAttribute,
} from './theme.ts';

const root = document.documentElement;

beforeEach(() => localStorage.clear());
afterEach(() => {
  globalThis.orvane = undefined;
  applyAccent('');
  root.removeAttribute('style');
  document.body.className = '';
});

test.each([
  [1.5, 1.2, '1.5'],
  [0.5, 0.85, '0.5'],
  [Number.NaN, 1, 'NaN'],
])('a text size of %s zooms the window to %s', (fontScale, factor, stored) => {
  const setZoomFactor = vi.fn();
  globalThis.orvane = { app: { setZoomFactor } };
  applyAppearanceFromSettings({ fontScale });
  expect(setZoomFactor).toHaveBeenCalledWith(factor);
  expect(localStorage.getItem('orvane.ui.fontScale.v1')).toBe(stored);
});

test.each([
  ['#abc', '170, 187, 204'],
  ['#6c6fd4', '108, 111, 212'],
])('the accent %s reaches what mixes its own colours', (color, channels) => {
  document.body.style.setProperty('--accent', 'red');
  applyAccent(color);
  expect(getComputedStyle(document.body).getPropertyValue('--accent')).toBe(color);
  expect(root.style.getPropertyValue('--accent-rgb')).toBe(channels);
});

test('choices are back before the settings are read', () => {
  applyAppearanceFromSettings({
    density: 'compact',
    reducedMotion: 'on',
    fontFamily: 'inter',
    accent: '#abc',
  });
  localStorage.setItem('orvane.note.fullWidth.v1', '1');
  document.body.className = '';
  root.removeAttribute('style');
  delete root.dataset.uiDensity;
  earlyRestoreAppearance();
  expect(root.dataset.uiDensity).toBe('compact');
  expect(document.body.className).toBe('tx-reduce-motion note-full-width');
  expect(root.style.getPropertyValue('--font-ui')).toBe('var(--font-stack-inter)');
});

test('only a change of the font is told', () => {
  const fonts: string[] = [];
  const unsubscribe = onUiFontChange((font) => void fonts.push(font));
  applyFontFamily('geist');
  applyFontFamily('geist');
  applyFontFamily('comic');
  unsubscribe();
  expect(fonts).toEqual(['geist', 'system']);
});

test('whoever changes the theme, all hear of it and the next start knows', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  watchThemeAttribute();
  const seen: string[] = [];
  onThemeChange(() => {
    throw new Error('broken');
  });
  const unsubscribe = onThemeChange((theme) => void seen.push(theme));
  document.body.dataset.theme = 'light';
  await vi.waitFor(() => expect(currentTheme()).toBe('light'), { timeout: 20_000 });
  expect(localStorage.getItem('orvane-theme')).toBe('light');
  setTheme('dark');
  setTheme('dark');
  expect([document.body.dataset.theme, ...seen]).toEqual(['dark', 'dark', 'light', 'dark']);
  unsubscribe();
  warn.mockRestore();
});

test.each([
  ['luxe', 'light', true],
  ['light', 'light', false],
  ['dark', '', false],
])('the stored theme %s', (stored, value, migrated) => {
  expect(normalizeThemeValue(stored)).toEqual({ value, migrated });
});
