// A small live picture of a background, which wakes up under the pointer.

import { prefersStillness } from '#base/page/motion.ts';
import { sourceForTheme } from './backgrounds.ts';
import { phaseDrive } from './drive.ts';
import { readBackgroundPalette } from './palette.ts';
import { createBackgroundRenderer } from './renderer.ts';
import type { createBackgroundTicker } from './ticker.ts';
import type { BackgroundTheme } from './types.ts';

export type Thumbnail = NonNullable<ReturnType<typeof createThumbnail>>;

const COLUMNS = 40;
/** Characters made for a whole window are too large here. */
const EXTRA_DENSITY = 0.35;
const CALM = { ...phaseDrive({ phase: 'idle', stalled: false, webReading: false }), intensity: 1 };
const LIVELY = {
  ...phaseDrive({ phase: 'thinking', stalled: false, webReading: false }),
  intensity: 1,
};

/** Undefined for a film or picture without its bytes. `pick` is the button that the picture is part of. */
export function createThumbnail(
  pick: HTMLElement,
  theme: BackgroundTheme,
  media: Uint8Array | null,
  ticker: ReturnType<typeof createBackgroundTicker>,
) {
  const source = sourceForTheme(theme, media);
  if (!source) return undefined;
  const canvas = document.createElement('canvas');
  canvas.className = 'kbg-thumb-canvas';
  canvas.ariaHidden = 'true';
  pick.querySelector('.kbg-thumb')!.append(canvas);

  const renderer = createBackgroundRenderer({
    canvas,
    autoLoop: false,
    gridCols: COLUMNS,
    palette: () => readBackgroundPalette(),
  });
  const density =
    theme.style === 'tiles' ? theme.density : Math.min(1, theme.density + EXTRA_DENSITY);
  renderer.setTheme({ ...theme, density }, source);
  renderer.resetDrive(CALM);
  /** Films play only then: a gallery may hold many. */
  const enliven = (isLively: boolean) => {
    renderer.setTarget(isLively ? LIVELY : CALM);
    source.setPlaying(isLively && !prefersStillness());
  };
  for (const event of ['pointerenter', 'focus']) pick.addEventListener(event, () => enliven(true));
  for (const event of ['pointerleave', 'blur']) pick.addEventListener(event, () => enliven(false));
  ticker.add(renderer);
  return {
    resize: renderer.resize,
    destroy(): void {
      ticker.remove(renderer);
      renderer.destroy();
    },
  };
}
