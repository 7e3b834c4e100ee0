// Shows a background on a canvas, as cheaply as it can: it slows down while Kivo rests, then stands
// still, and stops where nobody sees it.

import { prefersStillness } from '#base/page/motion.ts';
import { createDriveSmoother, frameRateFor, isCalm, PHASE_DRIVES } from './drive.ts';
import { createFrameLoop } from './frame-loop.ts';
import { createGlyphRenderer } from './glyph-renderer.ts';
import { bandFactors } from './legibility.ts';
import { readBackgroundPalette } from './palette.ts';
import { createTileRenderer } from './tile-renderer.ts';
import type {
  BackgroundDrive,
  BackgroundPalette,
  BackgroundSource,
  BackgroundTheme,
  ColumnSpan,
} from './types.ts';

export interface BackgroundRendererOptions {
  canvas: HTMLCanvasElement;
  /** Defaults to the colours of the page. */
  palette?(): BackgroundPalette;
  /** False: it draws only when `frame` is called. Defaults to true. */
  autoLoop?: boolean;
  /** How long it goes on when all is calm; 0 for ever. Defaults to 20 s. */
  settleMs?: number;
  /** So many columns, however wide the canvas is. Plain characters keep their size. */
  gridCols?: number;
  /** Where the text stands that has to stay readable. */
  band?(): ColumnSpan | null;
}

const SETTLE_MS = 20_000;
/** A late frame does not make the scene jump. */
const LONGEST_STEP_MS = 250;
const MAX_PIXEL_RATIO = 2;
const FONT_FAMILY = "'Geist Mono', ui-monospace, Menlo, monospace";

export function createBackgroundRenderer({
  canvas,
  palette: readPalette = readBackgroundPalette,
  autoLoop = true,
  settleMs = SETTLE_MS,
  gridCols,
  band: readBand,
}: BackgroundRendererOptions) {
  const context = canvas.getContext('2d')!;
  const painters = {
    glyphs: createGlyphRenderer(context),
    tiles: createTileRenderer(context, () => document.createElement('canvas')),
  };
  const smoother = createDriveSmoother(PHASE_DRIVES.idle);
  const stillness = matchMedia('(prefers-reduced-motion: reduce)');
  const loop = createFrameLoop({
    interval: () => 1000 / frameRateFor(smoother.get().speed * (shown?.theme.speed ?? 1)),
    draw(elapsed) {
      frame(elapsed);
      const isSettled = isCalm(target) && performance.now() - calmSince >= settleMs;
      if (settleMs > 0 && isSettled) {
        isFrozen = true;
        updateLoop();
      }
    },
  });

  let shown: { theme: BackgroundTheme; source: BackgroundSource } | null = null;
  let target: BackgroundDrive = PHASE_DRIVES.idle;
  let calmSince = performance.now();
  let isActive = true;
  let isFrozen = false;
  let palette = readPalette();
  let size = { width: 0, height: 0, ratio: 1 };
  let band: Float32Array | null = null;
  /** Of the scene, in seconds. */
  let time = 0;
  const stats = { frames: 0, cellsDrawn: 0, msDraw: 0 };

  const painterOf = ({ style }: BackgroundTheme) => painters[style === 'glyphs' ? style : 'tiles'];
  /** Small pictures that someone else moves keep showing. */
  const isSwitchedOff = () => autoLoop && prefersStillness();

  function updateLoop(): void {
    const isWanted = autoLoop && isActive && !isFrozen && shown !== null;
    const runs = isWanted && !document.hidden && !prefersStillness();
    if (runs !== loop.isRunning()) {
      if (runs) loop.start();
      else loop.stop();
      shown?.source.setPlaying(runs);
    }
    if (!shown || isSwitchedOff()) clear();
  }

  function clear(): void {
    context.clearRect(0, 0, canvas.width, canvas.height);
    for (const painter of Object.values(painters)) painter.invalidate();
  }

  function wake(): void {
    isFrozen = false;
    calmSince = performance.now();
    updateLoop();
  }

  function relayout(): void {
    const { width, height, ratio } = size;
    canvas.width = Math.round(width * ratio);
    canvas.height = Math.round(height * ratio);
    if (!shown) return;
    const painter = painterOf(shown.theme);
    painter.resize(width, height, ratio, shown.theme, gridCols);
    band = bandFactors(painter.cols, width / painter.cols, readBand?.() ?? null);
    restyle();
  }

  /** Draws at once: what the canvas held is gone or has the wrong colours. */
  function restyle(): void {
    if (!shown) return;
    painterOf(shown.theme).restyle(shown.theme, shown.source, palette, FONT_FAMILY);
    if (isActive && !isSwitchedOff()) frame(0);
  }

  function resize(): void {
    const { clientWidth: width, clientHeight: height } = canvas;
    if (width === 0 || height === 0) return; // hidden: it goes on as it was
    const ratio = Math.min(MAX_PIXEL_RATIO, Math.max(1, devicePixelRatio));
    if (width === size.width && height === size.height && ratio === size.ratio) return;
    size = { width, height, ratio };
    relayout();
  }

  function frame(elapsedMs: number): void {
    if (!shown) return;
    const { theme, source } = shown;
    const step = Math.min(LONGEST_STEP_MS, Math.max(0, elapsedMs));
    const drive = smoother.step(step);
    time += (step / 1000) * drive.speed * theme.speed;
    canvas.style.opacity = drive.intensity.toFixed(2);
    stats.frames += 1;
    if (!source.ready || size.width === 0) return;
    const start = performance.now();
    stats.cellsDrawn += painterOf(theme).frame(time, drive, theme, source, band);
    stats.msDraw += performance.now() - start;
  }

  const observer = new ResizeObserver(resize);
  observer.observe(canvas);
  document.addEventListener('visibilitychange', updateLoop);
  stillness.addEventListener('change', updateLoop);

  return {
    /** Takes the source over, and disposes of the one before. */
    setTheme(theme: BackgroundTheme | null, source: BackgroundSource | null): void {
      const before = shown;
      if (before && before.source !== source) {
        before.source.setPlaying(false);
        before.source.dispose();
      }
      shown = theme && source && { theme, source };
      const isNewGrid =
        before?.source !== source ||
        before?.theme.density !== theme?.density ||
        before?.theme.style !== theme?.style;
      if (isNewGrid) relayout();
      else restyle();
      if (loop.isRunning()) source?.setPlaying(true);
      wake();
    },
    setTarget(drive: BackgroundDrive): void {
      const wasCalm = isCalm(target);
      target = drive;
      smoother.setTarget(drive);
      if (!isCalm(drive)) wake();
      else if (!wasCalm) calmSince = performance.now();
    },
    /** Jumps to the drive. */
    resetDrive(drive: BackgroundDrive): void {
      target = drive;
      smoother.reset(drive);
    },
    /** Whether anyone sees it. */
    setActive(next: boolean): void {
      isActive = next;
      if (next) wake();
      else updateLoop();
    },
    frame,
    resize,
    /** For a page that changed its colours, or whether it wants motion. */
    refreshPalette(): void {
      const next = readPalette();
      const isSame = JSON.stringify(next) === JSON.stringify(palette);
      palette = next;
      updateLoop();
      if (!isSame) restyle();
    },
    isRunning: loop.isRunning,
    isFrozen: () => isFrozen,
    stats() {
      const painter = shown && painterOf(shown.theme);
      return { ...stats, cols: painter?.cols ?? 0, rows: painter?.rows ?? 0 };
    },
    destroy(): void {
      observer.disconnect();
      document.removeEventListener('visibilitychange', updateLoop);
      stillness.removeEventListener('change', updateLoop);
      const source = shown?.source;
      shown = null;
      updateLoop();
      source?.setPlaying(false);
      source?.dispose();
    },
  };
}
