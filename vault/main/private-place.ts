// Where the application keeps something about a vault, outside it: one place for each vault, whatever
// link leads to the vault.

import { createHash } from 'node:crypto';
import { existsSync, readdirSync, renameSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { formerPlace } from './universe/marker-file.ts';
import { physicalForm } from './universe/paths.ts';

/**
 * Where things about the vault may have been kept before: for its former place, if its folder was moved, and
 * for the path as it is written, which may be a link by now, or have other capitals than the folder.
 */
export function formerForms(root: string): string[] {
  const moved = formerPlace(root);
  return moved === undefined ? [root] : [physicalForm(moved), root];
}

/** `placeOf` gives the path for a key. What lies under a former form of the vault's path comes along. */
export function privatePlace(
  root: string,
  algorithm: 'sha1' | 'sha256',
  placeOf: (key: string) => string,
): string {
  const placeFor = (path: string) =>
    placeOf(createHash(algorithm).update(path).digest('hex').slice(0, 16));
  const place = placeFor(physicalForm(root));
  for (const former of formerForms(root).map(placeFor)) {
    if (former === place || !existsSync(former)) continue;
    try {
      adopt(former, place);
    } catch (error) {
      console.warn('[orvane] left where it was:', former, (error as Error).message);
    }
  }
  return place;
}

/** What stands at the new place already is newer, and stays. */
function adopt(former: string, place: string): void {
  if (!existsSync(place)) {
    renameSync(former, place);
  } else if (statSync(former).isDirectory()) {
    for (const name of readdirSync(former)) adopt(join(former, name), join(place, name));
  }
}
