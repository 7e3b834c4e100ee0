// How the application looks. Every choice shows at once.

import {
  applyAccent,
  applyDensity,
  applyFontFamily,
  applyFontScale,
  applyNoteFullWidth,
  applyReducedMotion,
  normalizeUiFont,
  UI_FONT_IDS,
  uiFontValue,
} from '#base/page/appearance.ts';
import { translate } from '#base/page/i18n.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { restoreTheme } from '#base/page/theme.ts';
import {
  livePreviewEnabled,
  setLivePreviewEnabled,
} from '#features/rendering/page/display-prefs.ts';
import type { SettingsTabContext } from './panel.ts';
import { choice, decimal, pick, settingRow, toggle } from './rows.ts';

const text = (key: string, values?: Record<string, string>) =>
  translate(`settingsView.appearance.${key}`, values);

const ACCENTS = {
  '#6c6fd4': 'violet',
  '#e8a347': 'amber',
  '#5dc2a0': 'emerald',
  '#d6488a': 'rose',
  '#5eb8e0': 'blue',
  '#8c1f36': 'red',
};
const THEMES = [
  { id: '', name: 'dark', preview: '--a:#0b0b0c;--b:#141416;--d:#3a3a40;--e:#cf4a66' },
  { id: 'light', name: 'light', preview: '--a:#f2f2f0;--b:#fff;--d:#c9c9cf;--e:#8a4a9a' },
] as const;

export function renderAppearanceTab({ pane, settings, save, saved }: SettingsTabContext): void {
  const { appearance } = settings;
  const font = normalizeUiFont(appearance.fontFamily ?? readStoredString('UI_FONT_FAMILY'));
  const set = (part: object) => void save({ appearance: part });

  const theme = pick(
    'themes',
    THEMES.map(({ id, name, preview }) => {
      const label = text(`theme.${name}`);
      return { value: id, label, html: `<i style="${preview}"></i>${label}` };
    }),
    appearance.theme,
    (id) => {
      restoreTheme(id);
      set({ theme: id });
    },
  );
  const accent = pick(
    'swatches',
    Object.entries(ACCENTS).map(([color, name]) => ({
      ...{ value: color, label: text(`accent.${name}`), html: '', style: `--c: ${color}` },
    })),
    (appearance.accent ?? '#6c6fd4').toLowerCase(),
    (color) => {
      applyAccent(color);
      writeStoredString('UI_ACCENT', color);
      set({ accent: color });
    },
  );
  const density = choice(
    (['compact', 'normal', 'spacious'] as const).map((id) => [id, text(`density.${id}`)]),
    appearance.density,
    (id) => {
      applyDensity(id);
      writeStoredString('UI_DENSITY', id);
      set({ density: id });
    },
  );
  const fonts = pick(
    'ctl-seg',
    UI_FONT_IDS.map((id) => ({
      value: id,
      label: { system: text('font.system'), geist: 'Geist', inter: 'Inter' }[id],
      style: `font-family: ${uiFontValue(id)}`,
    })),
    font,
    (id) => {
      writeStoredString('UI_FONT_FAMILY', applyFontFamily(id));
      set({ fontFamily: id });
    },
  );
  const motion = choice(
    (['auto', 'on', 'off'] as const).map((id) => [id, text(`reducedMotion.${id}`)]),
    appearance.reducedMotion,
    (id) => {
      applyReducedMotion(id);
      writeStoredString('REDUCE_MOTION', id);
      set({ reducedMotion: id });
    },
  );
  const fullWidth = toggle(readStoredString('NOTE_FULL_WIDTH') === '1', (isOn) => {
    writeStoredString('NOTE_FULL_WIDTH', isOn ? '1' : '0');
    applyNoteFullWidth(isOn);
    saved();
  });
  const live = toggle(livePreviewEnabled(), (isOn) => {
    setLivePreviewEnabled(isOn);
    saved();
  });
  pane.replaceChildren(
    settingRow(text('theme'), theme),
    settingRow(text('accent'), accent),
    settingRow(text('density'), density),
    settingRow(text('font'), fonts, 'settingsView.appearance.fontHint'),
    scaleRow(appearance.fontScale, set),
    settingRow(text('reducedMotion'), motion),
    settingRow(text('noteFullWidth'), fullWidth),
    settingRow(text('editorLive'), live, 'settingsView.appearance.editorLiveHint'),
  );
}

function scaleRow(scale: number, set: (part: object) => void): HTMLElement {
  const slider = document.createElement('input');
  Object.assign(slider, { type: 'range', min: '0.85', max: '1.2', step: '0.05' });
  slider.value = String(scale);
  const label = () => text('fontScale', { scale: decimal(Number(slider.value), 2) });
  const row = settingRow(label(), slider);
  slider.addEventListener('input', () => {
    row.querySelector('b')!.textContent = label();
  });
  slider.addEventListener('change', () => {
    applyFontScale(Number(slider.value));
    writeStoredString('UI_FONT_SCALE', slider.value);
    set({ fontScale: Number(slider.value) });
  });
  return row;
}
