// How the universe is moved, with the mouse and the keyboard.

import { translate } from '#base/page/i18n.ts';
import { intro, settingRow, slider } from '../rows.ts';
import type { SettingsTab } from '../tab.ts';

const SCALES = [
  ['mouseSensitivity', 'mouseSens', { min: 0.3, max: 2, step: 0.05 }],
  ['scrollZoomSpeed', 'scrollZoom', { min: 0.3, max: 3, step: 0.1 }],
  ['keyboardPanSpeed', 'keyboardPan', { min: 0.3, max: 3, step: 0.1 }],
  ['cameraFov', 'fov', { min: 40, max: 90, step: 1 }],
] as const;

export const controlsTab: SettingsTab = {
  id: 'controls',
  labelKey: 'settings.tab.controls',
  words:
    'souris mouse ratón clavier keyboard teclado vitesse speed velocidad raccourcis shortcuts atajos touches keys teclas',
  render({ pane, getSettings, save }) {
    const { controls } = getSettings();
    const rows = SCALES.map(([field, name, scale]) => {
      const unit = field === 'cameraFov' ? '°' : '';
      const control = slider({ ...scale, value: controls[field], unit }, (value) =>
        save({ controls: { [field]: value } }),
      );
      return settingRow(translate(`settings.controls.${name}`), control);
    });
    pane.replaceChildren(intro('settings.controls.intro'), ...rows);
  },
};
