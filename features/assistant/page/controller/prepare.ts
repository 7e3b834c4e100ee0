// What every question needs, got ready while one is still being written.

import { searchActions } from '#features/commands/page/actions/search.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { folderWords } from '../request/note-words.ts';
import { currentTitleMatcher } from '../request/titles.ts';
import { currentFolderMap } from '../retrieval/folder-map.ts';
import type { LocalRouter } from '../routing/local-router.ts';

/** Costs nothing when all is ready. */
export function createPreparation(predictRoute: LocalRouter): () => void {
  const firstOnly = [() => void searchActions('note'), () => void predictRoute('note')];
  let isUnderWay = false;
  return () => {
    if (isUnderWay) return;
    isUnderWay = true;
    const steps = [
      currentTitleMatcher,
      () => folderWords(currentTitleMatcher()),
      () => currentFolderMap(getNoteIndexManifest()),
      ...firstOnly.splice(0),
    ];
    const next = () => {
      steps.shift()?.();
      isUnderWay = steps.length > 0;
      if (isUnderWay) requestIdleCallback(next); // keys come in between
    };
    requestIdleCallback(next);
  };
}
