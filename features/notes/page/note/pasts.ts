// What can still be undone in the notes that a pane showed last. It goes with a note that is renamed:
// another one may take its name.

import { onPageEvent } from '#base/page/page-events.ts';
import { isSameOrUnder } from '#vault/common/paths/entries.ts';
import type { Past } from './editing.ts';

const MOST_PASTS = 10;

export function createPasts() {
  const pasts = new Map<string, Past>();

  function move(from: string, to?: string): void {
    for (const [id, past] of [...pasts]) {
      if (!isSameOrUnder(id, from)) continue;
      pasts.delete(id);
      if (to !== undefined) pasts.set(to + id.slice(from.length), past);
    }
  }

  const subscriptions = [
    onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => move(oldPath, newPath)),
    onPageEvent('orvane:note-deleted', ({ path }) => move(path)),
  ];

  return {
    of: (id: string) => pasts.get(id),
    keep(id: string, past: Past): void {
      pasts.delete(id);
      pasts.set(id, past);
      if (pasts.size > MOST_PASTS) pasts.delete(pasts.keys().next().value!);
    },
    destroy(): void {
      for (const unsubscribe of subscriptions) unsubscribe();
    },
  };
}
