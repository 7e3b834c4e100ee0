// What stands around the cards of the ritual: the window, its greeting, and what an empty deck says.

import { iconHtml } from '#base/common/icons.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import type { RitualPhase } from '../../common/resurface/briefing.ts';
import { absenceClass } from '../../common/resurface/deck.ts';

export const RITUAL_HTML = `<div id="daily-resurface" class="tx-modal-root dr-root" hidden>
  <div class="tx-backdrop dr-backdrop"></div>
  <div class="tx-modal dr-modal" role="dialog" aria-modal="true" data-i18n-aria-label="resurface.dialog.aria">
    <header class="dr-header">
      <div class="tx-page-titles"><h2 class="tx-page-title" data-i18n="resurface.tag"></h2>
        <p class="tx-page-sub dr-greeting" data-slot="greeting"></p></div>
      <button type="button" class="dr-close ctl-close" data-act="close" data-i18n-aria-label="common.close"
        data-i18n-title="common.closeEsc">${iconHtml('close')}</button>
    </header>
    <div class="dr-progress" data-slot="progress" role="progressbar" aria-valuemin="0"></div>
    <div class="dr-stage" data-slot="stage"></div>
    <div class="dr-controls" data-slot="controls" hidden>
      <span class="dr-timer" data-slot="timer"></span>
      <button type="button" class="btn-primary dr-act" data-act="act" data-i18n-aria-label="resurface.control.act.aria"><kbd>←</kbd>
        <span data-i18n="resurface.control.act"></span></button>
      <button type="button" class="btn-secondary dr-skip" data-act="skip" data-i18n-aria-label="resurface.control.skip.aria"><span data-i18n="resurface.control.skip"></span> <kbd>→</kbd></button>
      <button type="button" class="btn-ghost dr-skip-all" data-act="skip-all" data-i18n="resurface.control.skipAll"
        data-i18n-aria-label="resurface.control.skipAll.aria"></button>
    </div>
  </div>
</div>`;

/** `daysSinceLast` counts from the last ritual. */
export function greetingText(
  daysSinceLast: number,
  phase: RitualPhase | undefined,
  now: Date,
): string {
  const absence = absenceClass(daysSinceLast);
  const hour = now.getHours();
  const time = hour < 6 ? 'lateNight' : hour < 12 ? 'morning' : hour < 18 ? 'afternoon' : 'evening';
  const date = now.toLocaleDateString(currentLocale(), {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
  });
  const greet = translate(`resurface.greet.${time}`);
  const text =
    absence === 'medium' || absence === 'long'
      ? translate(`resurface.greet.gap.${absence}`, { days: daysSinceLast })
      : translate('resurface.greet.line', { greet, date });
  const name = phase === 'first-run' ? 'firstRun' : phase;
  return name ? `${text} · ${translate(`resurface.phase.${name}`)}` : text;
}

export function emptyDeckHtml(): string {
  return `<div class="dr-recap" data-empty-deck>
  <h3 class="dr-card-title">${translate('resurface.emptyDeck.title')}</h3>
  <p class="dr-card-excerpt">${translate('resurface.emptyDeck.body')}</p>
  <button type="button" class="btn-primary" data-act="capture">${translate('resurface.emptyDeck.capture')}</button></div>`;
}
