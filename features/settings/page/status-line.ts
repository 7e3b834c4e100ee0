// The line below the settings: when the last change was saved, or what went wrong.

import { translate } from '#base/page/i18n.ts';

const REFRESH_MS = 5000;
const ERROR_MS = 4000;
const MESSAGE_MS = 2500;

export function createStatusLine(dom: HTMLElement) {
  let savedAt = 0;
  let refresh: ReturnType<typeof setInterval> | undefined;
  let passing: ReturnType<typeof setTimeout> | undefined;

  function show(text: string, kind = ''): void {
    clearTimeout(passing);
    passing = undefined;
    dom.className = `set-status tx-status ${kind}`;
    dom.textContent = text;
  }

  function showSaved(): void {
    show(savedAt ? `✓ ${savedText(Date.now() - savedAt)}` : '', 'ok');
  }

  return {
    saved(): void {
      savedAt = Date.now();
      showSaved();
      refresh ??= setInterval(() => {
        if (passing === undefined) showSaved();
      }, REFRESH_MS);
    },
    /** Shows a message for a while. */
    say(message: string, kind?: 'err'): void {
      if (kind === 'err') show(`✗ ${message}`, 'err');
      else show(message);
      passing = setTimeout(showSaved, kind === 'err' ? ERROR_MS : MESSAGE_MS);
    },
    /** The clock stands still until the next change. */
    rest(): void {
      clearInterval(refresh);
      refresh = undefined;
    },
  };
}

function savedText(elapsed: number): string {
  const seconds = Math.max(0, Math.round(elapsed / 1000));
  if (seconds < 5) return translate('settings.saved.now');
  if (seconds < 60) return translate('settings.saved.seconds', { n: seconds });
  if (seconds >= 3600) return translate('settings.saved.done');
  return translate('settings.saved.minutes', { n: Math.round(seconds / 60) });
}
