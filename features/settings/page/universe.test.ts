import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { defaultSettings } from '#base/main/settings/defaults.ts';
import { setLanguage } from '#base/page/i18n.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { createSettingsPanel } from './panel.ts';

const VISUALS = {
  ...{ layerColors: [], edgeOpacity: 0.42, beaconIntensity: 1, autoRotateSpeed: 0 },
  ...{ fogIntensity: 1, tryskColor: '', edgeColor: '#112233' },
};
let settings: Settings;
let panel: ReturnType<typeof createSettingsPanel>;
const onVisualsChange = vi.fn();

beforeEach(async () => {
  setLanguage('en');
  settings = { ...defaultSettings(), visuals: VISUALS };
  globalThis.orvane = {
    settings: {
      read: async () => settings,
      write: async ({ visuals, controls }) => {
        settings = {
          ...settings,
          visuals: { ...settings.visuals, ...visuals },
          controls: { ...settings.controls, ...controls },
        };
        return settings;
      },
    },
  };
  panel = createSettingsPanel({ onVisualsChange });
  panel.open('visuals');
  await expect.poll(() => fields('visuals', 'color').length).toBe(2);
});
afterEach(() => {
  panel.destroy();
  globalThis.orvane = undefined;
});

const fields = (tab: string, type: string) => [
  ...document.querySelectorAll<HTMLInputElement>(`#set-sect-${tab} input[type=${type}]`),
];
const values = (tab: string) =>
  [...document.querySelectorAll(`#set-sect-${tab} output`)].map(({ textContent }) => textContent);

test('what is chosen for the universe shows there at once, and can be taken back', async () => {
  expect(fields('visuals', 'color').map(({ value }) => value)).toEqual(['#a03048', '#112233']);
  expect(values('visuals')).toEqual(['0.42', '1.0', '0.00', '1.00']);
  const fog = fields('visuals', 'range')[3]!;
  fog.value = '0.5';
  fog.dispatchEvent(new Event('input'));
  expect(values('visuals').at(-1)).toBe('0.50');
  expect(onVisualsChange).not.toHaveBeenCalled();
  fog.dispatchEvent(new Event('change'));
  await expect
    .poll(() => onVisualsChange.mock.lastCall)
    .toEqual([{ ...VISUALS, fogIntensity: 0.5 }]);
  document.querySelector<HTMLElement>('#set-sect-visuals .set-beh-row:last-child button')!.click();
  await expect.poll(() => values('visuals').at(-1)).toBe('1.00');
  expect(settings.visuals.edgeColor).toBe('#A03048');
});

test('the controls are saved one by one', async () => {
  expect(values('controls')).toEqual(['1.00', '1.0', '1.0', '60°']);
  const fov = fields('controls', 'range')[3]!;
  fov.value = '80';
  fov.dispatchEvent(new Event('change'));
  await expect.poll(() => settings.controls.cameraFov).toBe(80);
  expect(settings.controls.mouseSensitivity).toBe(1);
});
