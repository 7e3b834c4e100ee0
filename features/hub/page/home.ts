// The home page: a greeting, the notes that moved, and two ways on.

import './home.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { currentLanguage, currentLocale, translate, translatePlural } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createBrandMark } from '#base/ui/brand-mark.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { isChatPath } from '#vault/common/chat-note.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { isCreatedToday, UNIVERSE_FILE } from '#vault/common/universe-manifest.ts';
import { greetingOfHour } from './greeting.ts';
import { latestNotes, type MovedNote, movedByDay } from './moved-notes.ts';

const DAYS = 30;
const LATEST = 8;

export interface HomeOptions {
  nodes: readonly MovedNote[];
  openNote(path: string): void;
  openNewNote(): void;
  open3D(): void;
}

export function createHome({ nodes, openNote, openNewNote, open3D }: HomeOptions) {
  const dom = document.createElement('main');
  dom.className = 'vh-main';
  dom.addEventListener('click', ({ target }) => {
    const button = (target as Element).closest('button');
    if (button?.value) openNote(button.value);
    else if (button?.dataset.act === 'new') openNewNote();
    else if (button?.dataset.act === 'map') open3D();
  });

  let isFirstDay = false;
  const headline = () => {
    const isNew = isFirstDay || nodes.length === 0; // nothing to come back to
    return translate(isNew ? 'hub.headline.first' : 'hub.headline.prefix');
  };
  void getOrvane()
    ?.vault?.readNote?.(UNIVERSE_FILE)
    .then((text) => {
      isFirstDay = isCreatedToday(text, new Date());
      const heading = dom.querySelector('h1');
      if (heading) heading.textContent = headline();
    })
    .catch(() => {}); // a folder of notes need not have that file

  /** What the notes and the clock tell. The rest of the page stays, and so does the focus. */
  function refresh(): void {
    const now = new Date();
    dom.querySelector('.vh-title span')!.textContent = `${greetingOfHour(now)}.`;
    const own = nodes.filter(({ id }) => !isIndexInfra(id) && !isChatPath(id));
    const perDay = movedByDay(own, DAYS, now);
    const focused = dom.querySelector<HTMLButtonElement>('.dash-canvas :focus')?.value;
    dom.querySelector('.tagline')!.textContent = movedText(
      (perDay.at(-1) ?? 0) + (perDay.at(-2) ?? 0),
    );
    redrawMarkup(
      dom.querySelector('.dash-canvas')!,
      cardHtml('hub.recent', latestHtml(latestNotes(own, LATEST), now)) +
        cardHtml('hub.activity', activityHtml(perDay, own.length)),
    );
    if (focused === undefined) return;
    const rows = [...dom.querySelectorAll<HTMLButtonElement>('.dash-canvas button')];
    (rows.find(({ value }) => value === focused) ?? rows[0])?.focus();
  }

  return {
    dom,
    refresh,
    update(): void {
      dom.innerHTML = `
        <div class="vh-orbs" aria-hidden="true">${'abcde'.replace(/./g, '<i class="vh-orb vh-orb-$&"></i>')}</div>
        <div class="vh-header-row">
          <div class="vh-title">
            <span></span>
            <h1>${headline()}</h1>
            <p class="tagline"></p>
          </div>
        </div>
        <div class="dash-bar">
          <button type="button" class="btn-primary" data-act="new">${translate('hub.newNote')}</button>
          <button type="button" class="btn-secondary" data-act="map">${translate('hub.openMap')}</button>
        </div>
        <div class="dash-canvas"></div>`;
      dom.querySelector('.vh-header-row')!.prepend(createBrandMark({ className: 'dash-logo' }));
      refresh();
    },
  };
}

function movedText(count: number): string {
  const key = count === 0 ? 'none' : count === 1 ? 'one' : 'many';
  return translate(`hub.moved.${key}`, { n: number(count) });
}

function cardHtml(title: string, body: string): string {
  return `
    <section class="dash-card">
      <h2 class="dash-card-head">${translate(title)}</h2>
      <div class="dash-card-body">${body}</div>
    </section>`;
}

function latestHtml(notes: readonly MovedNote[], now: Date): string {
  if (notes.length === 0) return `<p class="dash-w-sub">${translate('hub.recent.empty')}</p>`;
  const rows = notes.map(
    ({ id, title, mtime }) => `
      <li><button type="button" class="ui-row" value="${escapeHtml(id)}">
        <span class="ui-row-t">${escapeHtml(title || id)}</span>
        <span class="ui-row-m">${ago(mtime!, now)}</span>
      </button></li>`,
  );
  return `<ul class="dash-w-list">${rows.join('')}</ul>`;
}

function activityHtml(perDay: readonly number[], total: number): string {
  const most = Math.max(1, ...perDay);
  const bars = perDay.map((count) => `<i style="--v: ${Math.round((100 * count) / most)}"></i>`);
  return `
    <div class="dash-w-stat">
      <span class="dash-w-num">${number(total)}</span>
      <span class="dash-w-lbl">${translatePlural(currentLanguage(), 'hub.notes', total)}</span>
    </div>
    <div class="days" aria-hidden="true">${bars.join('')}</div>`;
}

function number(value: number): string {
  return value.toLocaleString(currentLocale());
}

function ago(seconds: number, now: Date): string {
  const format = new Intl.RelativeTimeFormat(currentLocale(), { numeric: 'auto', style: 'short' });
  const minutes = Math.min(0, Math.round((seconds * 1000 - now.getTime()) / 60_000));
  if (minutes === 0) return translate('hub.now');
  if (minutes > -60) return format.format(minutes, 'minute');
  if (minutes > -24 * 60) return format.format(Math.round(minutes / 60), 'hour');
  return format.format(Math.round(minutes / (24 * 60)), 'day');
}
