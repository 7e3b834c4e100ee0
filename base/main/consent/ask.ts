// The application's own questions: only a click in a native box answers them, never a page.

import type { Language } from '#contract/texts/languages.ts';
import type { Shell } from '#shell/types.ts';
import { getMainWindow } from '../ipc/main-window.ts';
import { consentLang, systemLanguage } from '../language.ts';
import { peekSetting } from '../settings/peek.ts';
import type { ConsentRequest } from './dialog.ts';
import { createConsentGate } from './gate.ts';

let gate: ReturnType<typeof createConsentGate> | undefined;

/** Called once at start, when there is a desktop to ask on. */
export function installConsentGate(shell: Pick<Shell, 'showMessageBox' | 'focusedWindow'>): void {
  gate = createConsentGate({
    show: (box) => shell.showMessageBox(box, shell.focusedWindow ?? getMainWindow()),
    language: appConsentLang,
  });
}

/** True only when the user clicked the button that agrees. Never rejects. */
export async function askNativeConsent(request: ConsentRequest): Promise<boolean> {
  return gate ? gate(request) : false;
}

/** The language of native boxes and pickers, whatever a page says: the chosen one, else the system's. */
export function appConsentLang(): Language {
  const chosen = peekSetting('general', 'uiLanguage');
  if (typeof chosen === 'string' && chosen !== '') return consentLang(chosen);
  return systemLanguage();
}
