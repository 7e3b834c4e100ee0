// The main page's first lines: what must stand before anything could be asked of the main process.

import { earlyRestoreAppearance } from '#base/page/appearance.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { normalizeThemeValue, watchThemeAttribute } from '#base/page/theme.ts';
import { markBootPhase, readBootTimeline } from '#base/page/timeline.ts';
import { bootRenderer } from './boot.ts';
import { installBootErrorCapture, showBootError } from './boot-error.ts';
import { showBootSplash } from './splash.ts';

declare global {
  var __orvaneBootTimeline: typeof readBootTimeline | undefined;
}

markBootPhase('renderer-start');
globalThis.__orvaneBootTimeline = readBootTimeline;
const { value, migrated } = normalizeThemeValue(readStoredString('HUB_THEME'));
if (migrated) writeStoredString('HUB_THEME', value);
if (value === 'light') document.body.dataset.theme = 'light';
document.body.classList.add('flat-mode');
earlyRestoreAppearance();
void showBootSplash();
watchThemeAttribute();
const stopErrorCapture = installBootErrorCapture();
bootRenderer(stopErrorCapture).catch((error) => {
  console.error('[boot] échec du démarrage', error);
  showBootError(error);
});
