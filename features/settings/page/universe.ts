// How the universe looks and how it is moved. Every choice shows in the scene at once.

import { eventBus } from '#base/page/event-bus.ts';
import { setTryskVisible } from '#base/page/handles.ts';
import { translate } from '#base/page/i18n.ts';
import { tellPage } from '#base/page/page-events.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import type { Settings } from '#contract/channels/settings.ts';
import type { SettingsTabContext } from './panel.ts';
import { colorField, settingRow, slider, toggle } from './rows.ts';

const DEFAULT_COLOR = '#A03048';
const DEFAULT_VISUALS: Settings['visuals'] = {
  layerColors: [DEFAULT_COLOR, '#4A78B0', '#5BB088', '#D89048'],
  edgeOpacity: 0.42,
  beaconIntensity: 1,
  autoRotateSpeed: 0,
  fogIntensity: 1,
  tryskColor: DEFAULT_COLOR,
  edgeColor: DEFAULT_COLOR,
};
const VISUAL_SCALES = [
  ['edgeOpacity', 'edgeOpacity', 1, 0.05],
  ['beaconIntensity', 'beaconIntensity', 2, 0.1],
  ['autoRotateSpeed', 'autoRotate', 2, 0.01],
  ['fogIntensity', 'fogIntensity', 2, 0.05],
] as const;
const CONTROL_SCALES = [
  ['mouseSensitivity', 'mouseSens', { min: 0.3, max: 2, step: 0.05 }],
  ['scrollZoomSpeed', 'scrollZoom', { min: 0.3, max: 3, step: 0.1 }],
  ['keyboardPanSpeed', 'keyboardPan', { min: 0.3, max: 3, step: 0.1 }],
  ['cameraFov', 'fov', { min: 40, max: 90, step: 1 }],
] as const;

export function renderVisualsTab(context: SettingsTabContext): void {
  const { pane, settings, save, saved, close, rerender } = context;
  const { visuals } = settings;
  const text = (name: string) => translate(`settings.visuals.${name}`);
  const color = (field: 'tryskColor' | 'edgeColor') =>
    settingRow(
      text(field),
      colorField(
        visuals[field] || DEFAULT_COLOR,
        (next) => void save({ visuals: { [field]: next } }),
      ),
      `settings.visuals.${field}Sub`,
    );
  const groups = button(text('manageGroups'), () => {
    close();
    tellPage('orvane:color-groups-open');
  });
  const core = toggle((readStoredString('TRYSK_VISIBLE') ?? 'true') === 'true', (isOn) => {
    setTryskVisible(isOn);
    saved();
  });
  const spatial = toggle(readStoredString('SPATIAL_EDGES') !== 'false', (on) => {
    writeStoredString('SPATIAL_EDGES', String(on));
    eventBus.emit('visuals:spatial-edges', { on });
    saved();
  });
  const reset = button(text('reset'), async () => {
    if (await save({ visuals: DEFAULT_VISUALS })) rerender();
  });
  pane.replaceChildren(
    settingRow(text('nodeColors'), groups, 'settings.visuals.groupsHint'),
    color('tryskColor'),
    color('edgeColor'),
    ...VISUAL_SCALES.map(([field, name, max, step]) => {
      const scale = { min: 0, max, step, value: visuals[field] };
      return settingRow(
        text(name),
        slider(scale, (value) => void save({ visuals: { [field]: value } })),
      );
    }),
    settingRow(text('showTrysk'), core, 'settings.visuals.showTryskHint'),
    settingRow(text('spatialEdges'), spatial, 'settings.visuals.spatialEdgesHint'),
    settingRow(text('defaults'), reset),
  );
}

export function renderControlsTab({ pane, settings, save }: SettingsTabContext): void {
  const rows = CONTROL_SCALES.map(([field, name, scale]) => {
    const unit = field === 'cameraFov' ? '°' : '';
    const control = slider({ ...scale, value: settings.controls[field], unit }, (value) => {
      void save({ controls: { [field]: value } });
    });
    return settingRow(translate(`settings.controls.${name}`), control);
  });
  pane.replaceChildren(...rows);
}

function button(label: string, onClick: () => void): HTMLElement {
  const dom = document.createElement('button');
  dom.type = 'button';
  dom.className = 'btn-secondary btn-sm';
  dom.textContent = label;
  dom.addEventListener('click', onClick);
  return dom;
}
