// Publishing notes, as the menus of a note offer it.

import type { EntryKind } from '#vault/common/paths/entries.ts';

export type PublishTarget =
  { kind: EntryKind; path: string } | { kind: 'selection'; paths: readonly string[] };

export type PublishStatus =
  { kind: 'unpublished' } | { kind: 'published'; slug: string; url: string };

export interface Publishing {
  statusOf(target: PublishTarget): Promise<PublishStatus>;
  run(action: string, target: PublishTarget, status: PublishStatus): unknown;
}
