// The application around the notes: hub, settings and feedback.

import { setInboxCountGetter, setSrDueCountGetter } from '#base/page/handles.ts';
import { translate } from '#base/page/i18n.ts';
import { hubCallbacks } from './callbacks.ts';
import * as make from './factories.ts';
import { bindSettingsKey } from './keys.ts';
import { countDueReviews, type Opener } from './open.ts';
import { applyVisualSettings } from './scene-settings.ts';
import type { Shell } from './shell.ts';
import { followSettings } from './startup.ts';
import { answerPageRequests, bindSettingsOpeners } from './sync.ts';

export function buildApplication(shell: Shell, opener: Opener): void {
  shell.feedback = make.createFeedbackModal();
  shell.hub = make.createVaultHub(hubCallbacks(shell, opener));
  answerPageRequests(shell, opener);
  setSrDueCountGetter(() => countDueReviews(shell));
  setInboxCountGetter(() => 0);

  shell.settings = make.createSettingsPanel({
    onVisualsChange: (visuals) => applyVisualSettings(shell.input, visuals),
  });
  followSettings(shell);
  bindSettingsOpeners(shell);
  bindSettingsKey(shell);
  bindWrappedButton(shell);
}

/** The year in review, in the window's title bar. */
function bindWrappedButton(shell: Shell): void {
  const button = document.getElementById('wrapped-toggle');
  if (!button) return;
  for (const [attribute, key] of [
    ['title', 'titlebar.wrapped.tip'],
    ['aria-label', 'titlebar.wrapped.aria'],
  ] as const) {
    button.setAttribute(attribute, translate(key));
    button.setAttribute(`data-i18n-${attribute}`, key);
  }
  button.addEventListener('click', () => shell.wrapped.open());
}
