// The line below the settings: when the last change was saved, or what went wrong.

import { translate } from '#base/page/i18n.ts';

const REFRESH_MS = 5000;
const ERROR_MS = 4000;
const MESSAGE_MS = 2500;
const READING_MS_PER_LETTER = 60;

export function createStatusLine(dom: HTMLElement) {
  let savedAt = 0;
  let refresh: ReturnType<typeof setInterval> | undefined;
  let passing: ReturnType<typeof setTimeout> | undefined;

  /** Only news are read out: the clock beside them would never be silent. */
  function show(text: string, kind = '', isNews = true): void {
    clearTimeout(passing);
    passing = undefined;
    dom.ariaLive = isNews ? 'polite' : 'off';
    dom.className = `set-status tx-status ${kind}`;
    dom.textContent = text;
  }

  function showSaved(isNews = false): void {
    show(savedAt ? `✓ ${savedText(Date.now() - savedAt)}` : '', 'ok', isNews);
  }

  function tick(): void {
    refresh ??= setInterval(() => {
      if (passing === undefined) showSaved();
    }, REFRESH_MS);
  }

  return {
    saved(): void {
      savedAt = Date.now();
      showSaved(true);
      tick();
    },
    /** The clock has stood still: what it says may be hours old. */
    wake(): void {
      if (!savedAt) return;
      showSaved();
      tick();
    },
    /** Shows a message for as long as it takes to read. */
    say(message: string, kind?: 'err'): void {
      if (kind === 'err') show(`✗ ${message}`, 'err');
      else show(message);
      const least = kind === 'err' ? ERROR_MS : MESSAGE_MS;
      passing = setTimeout(showSaved, Math.max(least, message.length * READING_MS_PER_LETTER));
    },
    /** The clock stands still until the next change, or until it is woken. */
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
