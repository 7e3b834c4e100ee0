// The notes that were changed last, as people mean them.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { RecentNote } from '#contract/channels/vault-scans.ts';
import { isChatPath } from '../common/chat-note.ts';
import { isMetricsNotePath } from '../common/young-vault.ts';

/** More than anybody talks with Kivo between two notes. */
const LATEST_FILES = 1000;

/** The latest first, without what Orvane writes by itself: it would often be the latest of all. */
export async function readRecentNotes(since = 0): Promise<RecentNote[]> {
  const files = await getOrvane()?.vault?.recentMtimes?.(since, LATEST_FILES);
  return (files ?? []).filter(({ path }) => !isChatPath(path) && !isMetricsNotePath(path));
}
