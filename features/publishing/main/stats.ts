// Counts the sites that were made on this computer. The count tells nobody else, and stops no export.

import { join } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { readJson } from '#base/main/read-json.ts';
import type { PublishStats } from '#contract/channels/publish.ts';

const PUBLISH_STATS_FILE = 'publish-stats.json';

/** What cannot be read counts as nothing. */
export async function readPublishStats(userDataDir: string): Promise<PublishStats> {
  const stored = recordOf(await readJson(join(userDataDir, PUBLISH_STATS_FILE)));
  const { exports, notesPublished, notesBlocked, lastExportAt } =
    stored.version === 1 ? stored : {};
  return {
    version: 1,
    exports: count(exports),
    notesPublished: count(notesPublished),
    notesBlocked: count(notesBlocked),
    lastExportAt: Number.isFinite(lastExportAt) ? (lastExportAt as number) : null,
  };
}

/** The caller sees to it that no two run side by side. */
export async function recordPublishExport(
  userDataDir: string,
  run: { published: number; blocked: number },
  now = Date.now(),
): Promise<PublishStats> {
  const known = await readPublishStats(userDataDir);
  const stats: PublishStats = {
    version: 1,
    exports: known.exports + 1,
    notesPublished: known.notesPublished + count(run.published),
    notesBlocked: known.notesBlocked + count(run.blocked),
    lastExportAt: now,
  };
  await atomicWriteText(
    join(userDataDir, PUBLISH_STATS_FILE),
    `${JSON.stringify(stats, null, 2)}\n`,
  );
  return stats;
}

function count(value: unknown): number {
  return Number.isSafeInteger(value) && (value as number) >= 0 ? (value as number) : 0;
}
