// A page whose process died is loaded again; one that keeps dying is left alone.

import type { ShellWindow } from '#shell/types.ts';

const MOST_REVIVALS = 3;
const WITHIN = 60_000; // ms

export function reviveCrashedPage(window: ShellWindow): void {
  let revivals: number[] = [];
  window.onTrouble(({ kind }) => {
    if (kind !== 'crashed') return;
    const now = Date.now();
    revivals = [...revivals.filter((time) => now - time < WITHIN), now];
    if (revivals.length > MOST_REVIVALS) return;
    // No reload, after which a page believes its own store: this browser may have lost it.
    void window.load(window.url).catch(() => {});
  });
}
