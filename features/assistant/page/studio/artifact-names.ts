// Names for what is made: only a revision takes the place of something kept.

import { slugifyPageName } from './artifacts.ts';

const NAME_CHARS = 60;

export function pageSlug(title: string): string {
  return slugifyPageName(title).slice(0, NAME_CHARS) || 'page';
}

/** `name`, else with the first free number behind it, never longer than names may be. */
export function freeName(name: string, isTaken: (name: string) => boolean): string {
  let free = name;
  for (let number = 2; isTaken(free); number++) {
    const ending = `-${number}`;
    free = name.slice(0, NAME_CHARS - ending.length).replace(/-$/, '') + ending;
  }
  return free;
}
