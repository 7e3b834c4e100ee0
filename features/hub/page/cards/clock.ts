// The time, with hands or in figures. The board draws it anew at each minute.

import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLocale } from '#base/page/i18n.ts';
import { greetingOfHour } from '../greeting.ts';
import { createWidget } from './kit/create-widget.ts';
import { timeText } from './kit/formats.ts';

export const createClock = createWidget({
  read: (card) => ({ now: Date.now(), isAnalog: card.config().style === 'analog' }),
  draw({ now, isAnalog }) {
    const time = new Date(now);
    const day = time.toLocaleDateString(currentLocale(), {
      weekday: 'long',
      day: 'numeric',
      month: 'long',
    });
    const figures = escapeHtml(timeText(time));
    const face = isAnalog
      ? analogClockFace(time.getHours(), time.getMinutes())
      : `<span class="dash-w-num dash-w-clocknum">${figures}</span>`;
    return `
      <div class="dash-w-clock ${isAnalog ? 'is-analog' : ''}">
        ${face}
        <div>
          <p class="dash-w-lbl">${escapeHtml(greetingOfHour(time))}</p>
          <p class="dash-w-sub">${escapeHtml(day)}</p>
          ${isAnalog ? `<p class="dash-w-sub">${figures}</p>` : ''}
        </div>
      </div>`;
  },
});

/** On a square of 100 units, in the colour of text. */
export function analogClockFace(hours: number, minutes: number): string {
  const ticks = Array.from({ length: 12 }, (_, i) => {
    const isQuarter = i % 3 === 0;
    const [width, opacity] = isQuarter ? [2, 0.65] : [1, 0.28];
    return hand(i * 30, isQuarter ? 38 : 41, 44, width, opacity);
  });
  return `
    <svg class="dash-w-clockface" viewBox="0 0 100 100" aria-hidden="true" fill="none" stroke="currentColor" stroke-linecap="round">
      <circle cx="50" cy="50" r="47" stroke-width="1" opacity="0.16"/>
      ${ticks.join('')}
      ${hand(((hours % 12) + minutes / 60) * 30, 0, 24, 3.2, 0.9)}
      ${hand(minutes * 6, 0, 34, 2, 0.7)}
      <circle cx="50" cy="50" r="2.4" fill="currentColor" stroke="none" opacity="0.9"/>
    </svg>`;
}

/** A line at an angle from twelve o'clock. */
function hand(degrees: number, from: number, to: number, width: number, opacity: number): string {
  const angle = ((degrees - 90) * Math.PI) / 180;
  const at = (radius: number) =>
    [Math.cos(angle), Math.sin(angle)].map((part) => (50 + radius * part).toFixed(2));
  const [[x1, y1], [x2, y2]] = [at(from), at(to)] as [string[], string[]];
  return `<line x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}" stroke-width="${width}" opacity="${opacity}"/>`;
}
