// The month, and the ones before and after it. Weeks begin on Monday.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { currentLocale, translate } from '#base/page/i18n.ts';
import type { HubOptions } from '../options.ts';
import { createWidget } from './kit/create-widget.ts';

/** A Monday. */
const WEEK_START = new Date(2024, 0, 1);

export function createCalendar(host: HubOptions, id: string) {
  let offset = 0;
  return createWidget({
    read: () => ({ now: Date.now(), offset }),
    draw: ({ now, offset }) => monthHtml(new Date(now), offset),
    act(action, _data, card) {
      offset += action === 'next' ? 1 : -1;
      void card.refresh();
    },
  })(host, id);
}

function monthHtml(now: Date, offset: number): string {
  const month = new Date(now.getFullYear(), now.getMonth() + offset, 1);
  const name = month.toLocaleDateString(currentLocale(), { month: 'long', year: 'numeric' });
  const weekdays = Array.from({ length: 7 }, (_, i) => {
    const day = new Date(WEEK_START);
    day.setDate(1 + i);
    return `<span class="dash-w-weekday">${escapeHtml(day.toLocaleDateString(currentLocale(), { weekday: 'narrow' }))}</span>`;
  });
  const days = monthGridCells(month.getFullYear(), month.getMonth()).map((day) => {
    if (day === null) return '<span class="is-void"></span>';
    const isToday = offset === 0 && day === now.getDate();
    return isToday
      ? `<span class="is-today" aria-current="date">${day}</span>`
      : `<span>${day}</span>`;
  });
  const turn = (act: 'prev' | 'next') => {
    const label = translate(`dashgrid.w.calendar.${act}`);
    const icon = iconHtml(act === 'prev' ? 'back' : 'chevron');
    return `<button type="button" class="btn-icon btn-sm" data-act="${act}" aria-label="${label}" title="${label}">${icon}</button>`;
  };
  return `
    <div class="dash-w-month-head"><span>${escapeHtml(name)}</span>${turn('prev')}${turn('next')}</div>
    <div class="dash-w-month">${[...weekdays, ...days].join('')}</div>`;
}

/** The days of a month, after one null for each weekday before the first. */
export function monthGridCells(year: number, month: number): (number | null)[] {
  const before = (new Date(year, month, 1).getDay() + 6) % 7;
  const days = new Date(year, month + 1, 0).getDate();
  return [...new Array<null>(before).fill(null), ...Array.from({ length: days }, (_, i) => i + 1)];
}
