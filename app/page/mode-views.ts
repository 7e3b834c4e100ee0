// What the window shows in each mode: the hub in its own, the universe in the others.

import type { ModeId } from '#base/page/modes.ts';
import type { ModeSwitcher } from './mode-switcher.ts';

export interface ModeViews {
  showHub(): Promise<void>;
  hideHub(mode: Exclude<ModeId, 'hub'>): void;
  /** The universe comes into view for the first time. */
  onFirstScene(): void;
}

/** The page begins in the hub, which shows once the window is put together. */
export function followMode(modes: ModeSwitcher, views: ModeViews): void {
  let hasEnteredScene = false;
  const showHub = () =>
    void views.showHub().catch((error) => console.warn('[mode-switcher] automation', error));
  modes.onChange((mode) => {
    if (mode === 'hub') {
      showHub();
      return;
    }
    views.hideHub(mode);
    if (!hasEnteredScene) views.onFirstScene();
    hasEnteredScene = true;
  });
  queueMicrotask(() => {
    if (modes.getMode() === 'hub') showHub();
  });
}
