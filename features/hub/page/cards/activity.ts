// How many notes were last changed on each day of half a year.

import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import { countsAsMoved } from '../../common/moved-notes.ts';
import { createWidget } from './kit/create-widget.ts';
import { compactNumber } from './kit/formats.ts';
import { emptyState, statTile, subLine } from './kit/markup.ts';

const WEEKS = 26;

export const createActivity = createWidget({
  read({ host }) {
    const times = host.nodes.flatMap(({ id, mtime }) =>
      mtime !== undefined && countsAsMoved(id) ? [mtime * 1000] : [],
    );
    return { now: Date.now(), counts: dailyEditCounts(times, new Date()) };
  },
  draw({ now, counts }) {
    const total = counts.reduce((sum, count) => sum + count, 0);
    if (total === 0) return emptyState(translate('dashgrid.w.activity.none'), '', SHAPE);
    const most = Math.max(...counts);
    const active = { n: counts.filter((count) => count > 0).length, weeks: WEEKS };
    const cells = counts.map((count, i) => {
      const day = startOfDay(new Date(now), counts.length - 1 - i).toLocaleDateString(
        currentLocale(),
      );
      return `<span class="dash-w-heatc" data-l="${heatLevel(count, most)}" title="${day} · ${count}"></span>`;
    });
    return `
      ${statTile(compactNumber(total), translatePlural('dashgrid.w.activity.edits', total))}
      <div class="dash-w-heat" role="img" aria-label="${escapeHtml(translatePlural('dashgrid.w.activity.aria', active.n, active))}">${cells.join('')}</div>
      ${subLine(translatePlural('dashgrid.w.activity.days', active.n, active))}`;
  },
});

const SHAPE = `<div class="dash-w-heat">${'<span class="dash-w-heatc" data-l="0"></span>'.repeat(WEEKS * 7)}</div>`;

/** One number for each day up to today, the oldest first. A day may have 23 or 25 hours. */
export function dailyEditCounts(times: readonly number[], now: Date, weeks = WEEKS): number[] {
  const counts = new Array<number>(weeks * 7).fill(0);
  const first = startOfDay(now, counts.length - 1).getTime();
  const end = startOfDay(now, -1).getTime();
  const starts = counts.map((_, i) => startOfDay(now, counts.length - 1 - i).getTime());
  for (const time of times) {
    if (time < first || time >= end) continue;
    let day = Math.min(counts.length - 1, Math.floor((time - first) / 86_400_000));
    if (starts[day]! > time) day--;
    else if (day + 1 < starts.length && starts[day + 1]! <= time) day++;
    counts[day]!++;
  }
  return counts;
}

/** From 0 to 4, where 4 is about the liveliest day. */
export function heatLevel(count: number, most: number): number {
  if (count <= 0) return 0;
  return most <= 1 ? 4 : Math.min(4, 1 + Math.floor((count / most) * 3.999));
}

function startOfDay(now: Date, daysAgo: number): Date {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo);
}
