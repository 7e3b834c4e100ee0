// How a background will look behind a conversation, and how it answers to what Kivo does.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { sourceForTheme } from './backgrounds.ts';
import { segmentedControl } from './controls.ts';
import { phaseDrive } from './drive.ts';
import { readBackgroundPalette } from './palette.ts';
import { createBackgroundRenderer } from './renderer.ts';
import type { BackgroundSource, BackgroundTheme } from './types.ts';

/**
 * Worked out once, when the module loads: fixed examples of what the renderer is driven by, not
 * the real state of the chat.
 */
const STATES = {
  idle: phaseDrive({ phase: 'idle', stalled: false, webReading: false }),
  thinking: phaseDrive({ phase: 'thinking', stalled: false, webReading: false }),
  web: phaseDrive({ phase: 'processing', stalled: false, webReading: true }),
};

export function createThemePreview() {
  const el = createElement(`
    <div class="kbg-preview-col">
      <div class="kbg-preview">
        <div class="kchat-bg has-bg kbg-preview-layer"><canvas class="kbg-preview-canvas" aria-hidden="true"></canvas></div>
        <div class="kbg-preview-sample" aria-hidden="true">
          <div class="kbg-preview-bubble"></div>
          <div class="kbg-preview-line"></div>
          <div class="kbg-preview-line is-short"></div>
        </div>
      </div>
    </div>`);
  const canvas = el.querySelector('canvas')!;
  const renderer = createBackgroundRenderer({ canvas, palette: () => readBackgroundPalette() });
  let source: BackgroundSource | null = null;

  const states = (Object.keys(STATES) as (keyof typeof STATES)[]).map((value) => ({
    value,
    label: translate(`kivoBg.state.${value}`),
  }));
  const control = segmentedControl(translate('kivoBg.creator.preview'), states, setState);
  el.append(control.el);
  // Uses both the control and the renderer, so it has to come after they exist.
  setState('idle');
  // The element is not in the page yet and its canvas has no size. Whoever creates the preview has
  // to insert it before the next frame for this measurement to count.
  requestAnimationFrame(renderer.resize);

  function setState(state: keyof typeof STATES): void {
    control.set(state);
    renderer.setTarget(STATES[state]);
  }

  // Passes the current source along again, so a change of contrast or speed needs no new decoding
  // of the media. Before the first `load` there is no source, and the renderer is cleared.
  function show(theme: BackgroundTheme): void {
    if (source) renderer.setTheme(theme, source);
    else renderer.setTheme(null, null);
  }

  return {
    el,
    /** With the same picture as before. */
    show,
    /** Nothing shows as long as a film or picture has no bytes. */
    load(theme: BackgroundTheme, media: Uint8Array | null): void {
      // The source has to be replaced before `show`, which reads it. A preset needs no bytes and
      // ignores them.
      source = sourceForTheme(theme, media);
      show(theme);
    },
    destroy: renderer.destroy,
  };
}
