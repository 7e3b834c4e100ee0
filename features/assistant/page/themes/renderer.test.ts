/*
 * Runs the renderer on a real canvas with a made-up source and a faked clock, and counts the
 * frames drawn in a stretch of time. `show` builds the scene and registers its own cleanup, so a
 * test only moves the clock and changes the target, size, theme or page. Blankness is read from
 * the pixels, which tells a frozen picture from a cleared canvas. The last table needs no canvas
 * and checks the drive worked out for a given state.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { PHASE_DRIVES, phaseDrive } from './drive.ts';
import { createBackgroundRenderer } from './renderer.ts';
import { buildPresetTheme } from './theme.ts';
import type { BackgroundSource } from './types.ts';

const THEME = { ...buildPresetTheme('orb', 'Orbe'), style: 'glyphs' } as const;

// The renderer measures calm with `performance.now()`, so the clock has to be fake before `show`
// creates it.
beforeEach(() => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
});

function show(theme = THEME, options = {}) {
  const canvas = document.createElement('canvas');
  // The renderer takes its size from the laid-out element and ignores a size of zero, so the
  // canvas needs fixed measures and a place in the document.
  canvas.style.cssText = 'display: block; width: 200px; height: 100px';
  document.body.append(canvas);
  const source = {
    hasColour: true,
    ready: true,
    sample: vi.fn<BackgroundSource['sample']>((_time, field) => void field.luma.fill(1)),
    setPlaying: vi.fn(),
    dispose: vi.fn(),
  };
  const renderer = createBackgroundRenderer({ canvas, ...options });
  renderer.resize();
  renderer.setTheme(theme, source);
  onTestFinished(() => {
    renderer.destroy();
    canvas.remove();
  });
  // Counts by difference, as the total also holds frames drawn outside the loop, such as the one
  // `setTheme` draws at once.
  const framesIn = (ms: number) => {
    const before = renderer.stats().frames;
    vi.advanceTimersByTime(ms);
    return renderer.stats().frames - before;
  };
  const isBlank = () => {
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
    return data.every((channel) => channel === 0);
  };
  return { canvas, source, renderer, framesIn, isBlank };
}

// Idle means about four frames a second, hence 19 to 21 in five seconds. The first five seconds of
// thinking are not judged, since the drive changes gradually. Calm lasts 20 s by default: after 19
// s it still moves, after 20.5 s it is frozen.
test('it moves as lively as Kivo works, and stands still once all was calm for a while', () => {
  const { source, renderer, framesIn, isBlank } = show();
  expect(framesIn(5000)).toBeGreaterThanOrEqual(19);
  expect(framesIn(5000)).toBeLessThanOrEqual(21);
  renderer.setTarget(PHASE_DRIVES.thinking);
  framesIn(5000);
  expect(framesIn(5000)).toBeGreaterThan(60);
  renderer.setTarget(PHASE_DRIVES.idle);
  framesIn(19_000);
  expect(renderer.isFrozen()).toBe(false);
  framesIn(1500);
  expect(renderer.isFrozen()).toBe(true);
  expect(framesIn(60_000)).toBe(0);
  expect(source.setPlaying).toHaveBeenLastCalledWith(false);
  expect(isBlank()).toBe(false);

  renderer.setTarget(PHASE_DRIVES.acting);
  expect(framesIn(1000)).toBeGreaterThan(0);
  expect(source.setPlaying).toHaveBeenLastCalledWith(true);
});

test('a background that stands still survives a change of its size', () => {
  const { canvas, renderer, framesIn, isBlank } = show();
  framesIn(21_000);
  canvas.style.width = '300px';
  renderer.resize();
  // Divided by the pixel ratio, the width is in CSS pixels again: 600 at a ratio of 2 gives 300.
  // Resizing empties a canvas, so a picture here proves that it was drawn anew without waking the
  // loop.
  expect([canvas.width / Math.max(1, devicePixelRatio), isBlank()]).toEqual([300, false]);
  expect(framesIn(5000)).toBe(0);
});

test('nothing moves or shows for those who want no motion', () => {
  const { renderer, framesIn, isBlank } = show();
  document.body.classList.add('tx-reduce-motion');
  onTestFinished(() => document.body.classList.remove('tx-reduce-motion'));
  // The renderer does not watch the class itself; this call makes it look again, both here and
  // after the class is removed.
  renderer.refreshPalette();
  renderer.setTarget(PHASE_DRIVES.acting);
  expect([framesIn(5000), isBlank()]).toEqual([0, true]);
  document.body.classList.remove('tx-reduce-motion');
  renderer.refreshPalette();
  expect([framesIn(1000) > 0, isBlank()]).toEqual([true, false]);
});

test('a source is let go when another takes its place', () => {
  const { source, renderer, framesIn } = show();
  renderer.setTheme(null, null);
  // Checked before the cleanup runs; by then the renderer holds no source, so `destroy` does not
  // dispose of it again.
  expect(source.dispose).toHaveBeenCalledOnce();
  expect(framesIn(1000)).toBe(0);
});

// The numbers stand for speed, energy, intensity and scan, in that order. Scan is 1 only in the
// row where the web is read.
test.each([
  [{ phase: 'processing', stalled: false, webReading: true }, [1.1, 0.7, 0.9, 1]],
  [{ phase: 'thinking', stalled: true, webReading: false }, [0.5, 0.78, 0.85, 0]],
  [{ phase: 'idle', stalled: true, webReading: false }, [0.35, 0.35, 0.62, 0]],
] as const)('%j has its own liveliness', (state, expected) => {
  const { speed, energy, intensity, scan } = phaseDrive(state);
  expect([speed, energy, intensity, scan]).toEqual(expected);
});
