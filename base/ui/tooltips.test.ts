import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { createResizeHandle, storedWidthOrNull } from './resize-handle.ts';
import { installTooltips, placeTooltip } from './tooltips.ts';

let uninstall = () => {};
const tip = () => document.querySelector('.tx-tip.on')?.textContent ?? null;
const el = (id: string) => document.getElementById(id) as HTMLElement;

function point(type: string, id: string, x = 0): void {
  el(id).dispatchEvent(new PointerEvent(type, { bubbles: true, clientX: x }));
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  document.body.innerHTML = `
    <button id="new" title="Nouvelle note" data-shortcut-id="newNote">n</button>
    <button id="other" title="Fermer (Esc)" data-shortcut-id="escClose">o</button>
    <input id="field" title="Nom"><div data-no-tip><i id="quiet" title="x">i</i></div>`;
  uninstall = installTooltips();
  expect(installTooltips()).toBe(uninstall);
});
afterEach(() => {
  uninstall();
  vi.useRealTimers();
});

test('a tooltip waits for the pointer to rest, shows the key, and leaves the title as it was', () => {
  point('pointerover', 'new');
  vi.advanceTimersByTime(900);
  point('pointermove', 'new', 40);
  vi.advanceTimersByTime(900);
  point('pointermove', 'new', 43);
  expect([tip(), el('new').title]).toEqual([null, '']);
  vi.advanceTimersByTime(100);
  expect(tip()).toBe('Nouvelle note Ctrl+N');
  point('pointerout', 'new');
  expect([tip(), el('new').title, el('new').dataset.tip]).toEqual([
    null,
    'Nouvelle note',
    undefined,
  ]);
});

test('the next control answers at once, without naming its key twice', () => {
  point('pointerover', 'new');
  vi.advanceTimersByTime(1000);
  point('pointerover', 'other');
  vi.advanceTimersByTime(0);
  expect(tip()).toBe('Fermer (Esc)');
});

test('a text that changes under the pointer is followed; a control that goes takes its tooltip', async () => {
  point('pointerover', 'new');
  vi.advanceTimersByTime(1000);
  el('new').title = 'Créer';
  await Promise.resolve();
  expect([tip(), el('new').title]).toEqual(['Créer Ctrl+N', '']);
  el('new').hidden = true;
  el('new').style.display = 'none';
  await Promise.resolve();
  expect([tip(), el('new').title]).toEqual([null, 'Créer']);
});

test('what is pressed shows no tooltip until the pointer comes again, the browser’s neither', async () => {
  vi.useRealTimers();
  el('new').addEventListener('click', ({ target }) => {
    (target as HTMLElement).title = 'Créer';
  });
  await userEvent.click(el('new'));
  expect([tip(), el('new').title]).toEqual([null, '']);
  await userEvent.hover(el('other'));
  expect(el('new').title).toBe('Créer');
});

test.each([
  ['a field in use', 'field'],
  ['a quiet place', 'quiet'],
])('%s gets none', (_case, id) => {
  el(id).focus();
  point('pointerover', id);
  vi.advanceTimersByTime(2000);
  expect(tip()).toBeNull();
});

test.each([
  ['below', { left: 100, top: 100 }, { left: 90, top: 128, side: 'below' }],
  ['above when only there is room', { left: 100, top: 560 }, { left: 90, top: 522, side: 'above' }],
  ['inside the window', { left: 0, top: 100 }, { left: 8, top: 128, side: 'below' }],
])('a tooltip lies %s', (_case, at, place) => {
  const anchor = { ...at, width: 20, height: 20 };
  expect(placeTooltip(anchor, { width: 40, height: 30 }, { width: 800, height: 600 })).toEqual(
    place,
  );
  expect(placeTooltip(anchor, { width: 40, height: 30 }, { width: 50, height: 600 }).left).toBe(8);
});

test.each([
  ['right', 'ArrowRight', false, 316],
  ['left', 'ArrowLeft', true, 364],
  ['right', 'ArrowLeft', true, 250],
] as const)('a panel with its grip on the %s answers %s', (edge, key, shiftKey, width) => {
  document.body.innerHTML = '<div id="panel" style="width: 300px"></div>';
  const written: (number | null)[] = [];
  const handle = createResizeHandle({
    host: el('panel'),
    edge,
    min: 250,
    max: () => 400,
    read: () => null,
    write: (width) => void written.push(width),
    apply: (width) => {
      el('panel').style.width = width === null ? '300px' : `${width}px`;
    },
  });
  handle.dispatchEvent(new KeyboardEvent('keydown', { key, shiftKey }));
  expect([el('panel').offsetWidth, ...written]).toEqual([width, width]);
  handle.dispatchEvent(new MouseEvent('dblclick'));
  expect([el('panel').offsetWidth, ...written]).toEqual([300, width, null]);
  expect([150, 300, Number.NaN].map((stored) => storedWidthOrNull(stored, 200, 560))).toEqual([
    null,
    300,
    null,
  ]);
});
