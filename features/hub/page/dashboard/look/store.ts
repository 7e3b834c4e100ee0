// The look of the home page, as it is stored for this universe.

import { onPageEvent } from '#base/page/page-events.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';
import {
  type DashboardAppearance,
  normalizeDashboardAppearance,
  withMovedImages,
} from '../../../common/dashboard/appearance.ts';

export function readDashboardAppearance(): DashboardAppearance {
  return normalizeDashboardAppearance(readStoredJson<unknown>('DASHBOARD_APPEARANCE', null));
}

export function writeDashboardAppearance(appearance: DashboardAppearance): void {
  writeStoredJson('DASHBOARD_APPEARANCE', appearance);
}

/** Background and logo stay when their file or its folder moves. Answers what unsubscribes. */
export function followMovedImages(onMoved: () => void): () => void {
  return onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    const appearance = readDashboardAppearance();
    const moved = withMovedImages(appearance, (path) => rebasePath(path, oldPath, newPath));
    if (moved === appearance) return;
    writeDashboardAppearance(moved);
    onMoved();
  });
}
