// The tensions of this universe, for all who show, settle or add some. The list is stored whole: read
// it, change it and save it without a wait in between.

import { eventBus } from '#base/page/event-bus.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { moveTensions, type TensionRecord, tensionsFrom } from '../common/tensions.ts';

/** The oldest first. */
export function readContradictionList(): TensionRecord[] {
  return tensionsFrom(readStoredJson<unknown>('CONTRADICTIONS_FOUND', []));
}

export function saveContradictions(list: readonly TensionRecord[]): void {
  writeStoredJson('CONTRADICTIONS_FOUND', list);
  eventBus.emit('tensions:changed', {});
}

/** Tensions go on to speak of their notes, wherever these are moved. Answers what ends it. */
export function followTensionRenames(): () => void {
  return onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    const list = readContradictionList();
    const moved = moveTensions(list, oldPath, newPath);
    if (moved !== list) saveContradictions(moved);
  });
}
