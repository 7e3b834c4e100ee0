// The notes of a source. Its counts, its list and the graph share one walk until the library is loaded
// again.

import { isSourceSheet } from '#vault/common/structure/library.ts';
import { type FolderWalk, notesOfCorpus, walkMarkdownStatus } from '#vault/page/corpora.ts';
import { sheetFirst } from '../common/corpus-graph.ts';

const walks = new Map<string, Promise<FolderWalk>>();

/** The sheet of the source comes first. Rejects only where there is no vault. */
export function walkSource(folder: string): Promise<FolderWalk> {
  const known = walks.get(folder);
  if (known) return known;
  const walk = walkMarkdownStatus(folder).then((found) => {
    if (found.failed.length > 0) walks.delete(folder); // it may be listed the next time
    return { ...found, paths: sheetFirst(folder, notesOfCorpus(folder, found.paths)) };
  });
  walks.set(folder, walk);
  return walk;
}

export function forgetWalks(): void {
  walks.clear();
}

/** Without its sheets; empty for a source that cannot be listed. */
export async function notesOfSource(folder: string): Promise<string[]> {
  const { paths } = await walkSource(folder).catch(() => ({ paths: [] }));
  return paths.filter((path) => !isSourceSheet(path));
}
