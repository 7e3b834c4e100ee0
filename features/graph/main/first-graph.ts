// Of a vault that is seen for the first time no graph is kept. It is made while the browser starts, for
// the page that is going to ask for it.

import { existsSync } from 'node:fs';
import { getCatalogue } from '#vault/main/catalogue/catalogue.ts';
import { buildPackedGraph, type Progress } from './build.ts';
import { graphCachePath } from './cache.ts';

let building: Promise<string> | undefined;
let listener: Progress | undefined;

/** Looks at the vault, and makes its first graph if there is none. */
export function lookAtVault(root: string): void {
  if (existsSync(graphCachePath(root))) {
    getCatalogue(root)
      .refresh()
      .catch(() => {}); // whoever needs the notes asks again, and hears of it
    return;
  }
  building = buildPackedGraph(root, (done, total) => listener?.(done, total));
  building.catch(() => {}); // whoever takes it hears of it
}

/** The graph that was begun, for the first who asks; it may still be on its way. */
export function takeFirstGraph(onProgress: Progress): Promise<string> | undefined {
  const taken = building;
  building = undefined;
  listener = onProgress;
  return taken;
}
