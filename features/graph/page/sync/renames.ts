// Notes that got another path since the last graph: they are the same notes to whoever looks at them.

import { onPageEvent } from '#base/page/page-events.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';

export type Renames = ReturnType<typeof followRenames>;

export function followRenames() {
  let moves: { from: string; to: string }[] = [];
  onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    moves.push({ from: oldPath, to: newPath });
  });

  return {
    areAny: () => moves.length > 0,
    pathBefore: (path: string): string =>
      moves.reduceRight((path, { from, to }) => rebasePath(path, to, from) ?? path, path),
    pathNow: (path: string): string =>
      moves.reduce((path, { from, to }) => rebasePath(path, from, to) ?? path, path),
    /** A graph that knows these paths needs no telling of how they came about. */
    settle(paths: readonly string[]): void {
      moves = moves.filter(({ to }) => !paths.some((path) => rebasePath(path, to, to)));
    },
  };
}
