// What the card over a folder says, and how large it is.

import { baseName } from '#vault/common/paths/entries.ts';
import { stripFolderPrefix } from '#vault/common/structure/names.ts';
import type { NoteRole } from '../../common/note-rules.ts';

/** The folder's own name; one that is only a number keeps it. */
export function clusterTitle(key: string): string {
  const folder = baseName(key);
  return stripFolderPrefix(folder) || folder || key;
}

/** How many notes are visible, and the role that most of them play. */
export function summarizeCluster(
  ids: readonly string[],
  isVisible: (id: string) => boolean,
  roleOf: (id: string) => NoteRole | undefined,
): { count: number; role: NoteRole } {
  const visible = ids.filter(isVisible);
  const roles = [...Map.groupBy(visible, (id) => roleOf(id) ?? 'knowledge')];
  const [most] = roles.toSorted((a, b) => b[1].length - a[1].length);
  return { count: visible.length, role: most?.[0] ?? 'knowledge' };
}

/** `distance` from the camera to its target. */
export function markerScale(distance: number): number {
  return Math.min(1.12, Math.max(0.82, 420 / Math.max(120, distance)));
}
