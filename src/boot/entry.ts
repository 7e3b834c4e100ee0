// The main page's first lines: what must stand before anything could be asked of the main process.

import { earlyRestoreAppearance } from '../core/appearance.ts';
import { readStoredString, writeStoredString } from '../core/storage/index.ts';
import { normalizeThemeValue, watchThemeAttribute } from '../core/theme.ts';
import { bootRenderer } from './boot.ts';
import { installBootErrorCapture, showBootError } from './boot-error.ts';
import { showBootSplash } from './splash.ts';
import { markBootPhase, readBootTimeline } from './timeline.ts';

declare global {
  var __orvaneBootTimeline: typeof readBootTimeline | undefined;
}

// The phase is marked before the other statements of this module run, so what they take counts as
// part of the start.
markBootPhase('renderer-start');
globalThis.__orvaneBootTimeline = readBootTimeline;
/**
 * A stored value that had to be converted is written back, so the next start reads it in its new
 * form. Only 'light' sets the attribute below.
 */
const { value, migrated } = normalizeThemeValue(readStoredString('HUB_THEME'));
if (migrated) writeStoredString('HUB_THEME', value);
if (value === 'light') document.body.dataset.theme = 'light';
document.body.classList.add('flat-mode');
earlyRestoreAppearance();
// Not awaited: the start goes on beneath the splash, which holds 900 ms and fades for 480.
void showBootSplash();
watchThemeAttribute();
const stopErrorCapture = installBootErrorCapture();
bootRenderer(stopErrorCapture).catch((error) => {
  console.error('[boot] échec du démarrage', error);
  showBootError(error);
});
