// Files under `.orvane/` that the application works out from the notes, and can work out again.

import { isIngestCheckpointPath, SIMILARITY_FILE } from '../../common/paths/index-infra.ts';
import type { WriteContext } from '../../common/registry/write-context.ts';

const REBUILDABLE_CACHE_PATHS: readonly string[] = [
  '.orvane/semantic-index.bin',
  '.orvane/semantic-index.json',
  '.orvane/index.json',
  SIMILARITY_FILE,
  '.orvane/wiki.json',
];

/** Files of the hot memory, which hold conversations: they may be purged, and that can be undone. */
export const HOT_CACHE_PATHS: readonly string[] = ['json', 'bin', 'json.tmp', 'bin.tmp'].map(
  (ending) => `.orvane/hot.${ending}`,
);

/** Background jobs write these without a snapshot. Only the very spelling counts. */
export function isRebuildableCachePath(path: string): boolean {
  return REBUILDABLE_CACHE_PATHS.includes(path);
}

/**
 * The state of a run that turns a source into notes: it is saved after each of them, and with a
 * snapshot each time a single run would push what the user did out of the history.
 */
export function isRunsOwnCheckpoint(path: string, { actor }: WriteContext): boolean {
  return actor === 'kivo' && isIngestCheckpointPath(path);
}
