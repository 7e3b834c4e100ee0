import { beforeAll, beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { eventBus } from '#base/page/event-bus.ts';
import { installOverlayFocusTracking } from '#base/ui/overlays.ts';
import {
  createModeSwitcher,
  installModeSwitcherStyles,
  type ModeSwitcher,
} from './mode-switcher.ts';
import { createShortcutsOverlay } from './shortcuts-overlay.ts';

const { body } = document;
const toasts: string[] = [];
const changes: string[] = [];
let modes: ModeSwitcher;

beforeAll(() => {
  localStorage.clear();
  localStorage.setItem('orvane.mode.frozen.v1', 'true');
  installOverlayFocusTracking();
  modes = createModeSwitcher();
  createShortcutsOverlay();
  eventBus.on('toast:info', ({ message }) => void toasts.push(message));
  modes.onChange((mode) => {
    changes.push(mode);
    body.classList.toggle('tx-view-hub', mode === 'hub');
    body.classList.toggle('tx-view-scene', mode !== 'hub');
  });
  body.insertAdjacentHTML('beforeend', '<button id="button">b</button><input id="field">');
});
beforeEach(() => {
  modes.setMode('hub');
  body.classList.add('tx-view-hub');
  document.getElementById('button')?.focus();
  toasts.length = changes.length = 0;
});

test('a key switches the mode, but not while the user types', async () => {
  await userEvent.keyboard('{Control>}3{/Control}');
  expect([body.dataset.orvaneMode, ...toasts]).toEqual(['map', 'Mode Map']);
  document.getElementById('field')?.focus();
  await userEvent.keyboard('{Control>}2{/Control}');
  await userEvent.keyboard('?');
  expect(body.classList.contains('tx-mode-map')).toBe(true);
  expect((document.getElementById('field') as HTMLInputElement).value).toBe('?');
  expect(document.querySelector('#shortcuts-overlay.on')).toBeNull();
});

test('each mode is named once', () => {
  for (const mode of ['explore', 'hub', 'explore'] as const) modes.setMode(mode);
  expect(toasts.filter((toast) => toast === 'Mode Explore')).toHaveLength(1);
});

test('the digits work on keyboards that type them with Shift, and with either modifier', () => {
  const press = (keys: KeyboardEventInit) =>
    window.dispatchEvent(new KeyboardEvent('keydown', keys));
  press({ key: 'é', code: 'Digit2', ctrlKey: true });
  expect(modes.getMode()).toBe('explore');
  press({ key: '3', code: 'Digit3', metaKey: true });
  expect(modes.getMode()).toBe('map');
});

test('the current mode counts anew only when the page shows another', () => {
  modes.setMode('hub');
  expect(changes).toEqual([]);
  body.classList.remove('tx-view-hub');
  modes.setMode('hub');
  expect([changes, toasts]).toEqual([['hub'], []]);
});

test('the scene freezes and says so, once', async () => {
  expect(modes.getFrozen()).toBe(false);
  await userEvent.keyboard('{Control>}{Alt>}f{/Alt}{/Control}');
  modes.setFrozen(true);
  expect([body.classList.contains('tx-frozen'), ...toasts]).toEqual([true, 'Animations figées']);
  modes.toggleFrozen();
  expect(localStorage.getItem('orvane.mode.frozen.v1')).toBe('0');
});

test('a card chooses a mode and closes the dialog', async () => {
  modes.open();
  await userEvent.click(document.querySelector('[data-mode-id="explore"]') as Element);
  expect([modes.getMode(), document.querySelector('#mode-switcher.on')]).toEqual(['explore', null]);
  installModeSwitcherStyles();
  expect(document.querySelectorAll('#tx-mode-switcher-styles')).toHaveLength(1);
});

test('"?" lists every shortcut that leads somewhere, and Escape gives the focus back', async () => {
  await userEvent.keyboard('?');
  const overlay = document.querySelector('#shortcuts-overlay.on');
  expect(overlay?.querySelectorAll('.so-group')).toHaveLength(7);
  expect(overlay?.querySelectorAll('.so-item')).toHaveLength(45);
  expect(overlay?.querySelector('.so-keys')?.textContent).toBe('Ctrl+K');
  await userEvent.keyboard('{Escape}');
  expect(document.querySelector('#shortcuts-overlay.on')).toBeNull();
  expect(document.activeElement?.id).toBe('button');
});
