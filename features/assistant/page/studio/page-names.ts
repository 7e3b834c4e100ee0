// What pages were renamed to: a conversation goes on calling a page as it did when it made it.

import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';

type Names = Readonly<Record<string, string>>;

export function formerPageNames(): string[] {
  return Object.keys(readNames());
}

/** The name that the page has now; the same when it was never renamed. */
export function currentPageName(slug: string): string {
  return readNames()[slug] ?? slug;
}

export function rememberPageName(from: string, to: string): void {
  const earlier = Object.entries(readNames()).map(([name, now]) => [name, now === from ? to : now]);
  const { [to]: _free, ...names } = { ...Object.fromEntries(earlier), [from]: to };
  writeStoredJson('KIVO_PAGE_NAMES', names);
}

function readNames(): Names {
  return readStoredJson<Names>('KIVO_PAGE_NAMES', {});
}
