import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { defaultSettings } from '#base/main/settings/defaults.ts';
import { setLanguage } from '#base/page/i18n.ts';
import { openTestPanel } from '../test-panel.ts';

const VISUALS = { ...defaultSettings().visuals, tryskColor: '', edgeColor: '#112233' };
const onVisualsChange = vi.fn();
let opened: Awaited<ReturnType<typeof openTestPanel>>;

beforeEach(async () => {
  setLanguage('en');
  opened = await openTestPanel({ ...defaultSettings(), visuals: VISUALS }, { onVisualsChange });
});
afterEach(() => opened.close());

const fields = (tab: string, type: string) => [
  ...opened.tab(tab).querySelectorAll<HTMLInputElement>(`input[type=${type}]`),
];
const values = (tab: string) =>
  [...opened.tab(tab).querySelectorAll('output')].map(({ textContent }) => textContent);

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
  opened.tab('visuals').querySelector<HTMLElement>('.set-beh-row:last-child button')!.click();
  await expect.poll(() => values('visuals').at(-1)).toBe('1.00');
  expect(opened.store.settings.visuals.edgeColor).toBe('#A03048');
});

test('the controls are saved one by one', async () => {
  expect(values('controls')).toEqual(['1.00', '1.0', '1.0', '60°']);
  const fov = fields('controls', 'range')[3]!;
  fov.value = '80';
  fov.dispatchEvent(new Event('change'));
  await expect.poll(() => opened.store.writes).toEqual([{ controls: { cameraFov: 80 } }]);
});
