// The head of the home page: who is greeted, what moved, and what waits.

import { currentLocale, translate } from '#base/page/i18n.ts';
import { isOpenTension } from '#vault/common/tensions.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { greetingWithName } from '../common/dashboard/appearance.ts';
import { countsAsMoved } from '../common/moved-notes.ts';
import { readDashboardAppearance } from './dashboard/look/store.ts';
import { greetingOfHour } from './greeting.ts';
import type { HubNote } from './options.ts';

export function paintGreeting(root: HTMLElement): void {
  const place = root.querySelector<HTMLElement>('[data-slot="greet"]')!;
  delete place.dataset.i18n;
  write(place, greetingWithName(greetingOfHour(), readDashboardAppearance().userName));
}

export function paintTagline(root: HTMLElement, notes: readonly HubNote[]): void {
  const now = new Date();
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1).getTime() / 1000;
  const moved = notes.filter(({ id, mtime = 0 }) => mtime >= yesterday && countsAsMoved(id)).length;
  const waiting = readContradictionList().filter(isOpenTension).length;
  const say = (key: string, count: number) =>
    translate(`hub.${key}.${count === 0 ? 'none' : count === 1 ? 'one' : 'many'}`, {
      n: count.toLocaleString(currentLocale()),
    });
  const tensions = waiting === 0 ? '' : `, ${say('waiting', waiting)}`;
  write(root.querySelector('[data-slot="tagline"]')!, `${say('moved', moved)}${tensions}.`);
}

/** Each minute: the same words stay as they are, and selected. */
function write(place: Element, text: string): void {
  if (place.textContent !== text) place.textContent = text;
}
