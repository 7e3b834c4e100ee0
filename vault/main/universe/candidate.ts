// Whether a new universe can have the name or the place that somebody wants. Reads only.

import { lstatSync } from 'node:fs';
import { basename, isAbsolute, resolve } from 'node:path';
import { recordOf } from '#base/common/records.ts';
import type { UniverseCandidate } from '#contract/channels/universe.ts';
import { UNIVERSES_ROOT_ERROR } from '#contract/error-codes.ts';
import {
  isForbiddenUniversePath,
  ORVANE_UNIVERSES_DIR,
  universeChildPath,
} from './parent-folder.ts';

/** `request` holds a `path` anywhere on the disk, or the `name` of a folder in `parent`. */
export function universeCandidate(
  request: unknown,
  parent = ORVANE_UNIVERSES_DIR,
): UniverseCandidate {
  const { name, path } = recordOf(request);
  const wanted = typeof path === 'string' ? path.trim() : '';
  const place = wanted ? absolutePath(wanted) : universeChildPath(parent, name);
  if (place === undefined) return { parent, ok: false, path: '', name: '', code: 'invalid-name' };

  const candidate = { parent, path: place, name: basename(place) };
  if (isForbiddenUniversePath(place, parent)) {
    return { ...candidate, ok: false, code: UNIVERSES_ROOT_ERROR };
  }
  return isTaken(place) ? { ...candidate, ok: false, code: 'exists' } : { ...candidate, ok: true };
}

function absolutePath(path: string): string | undefined {
  return isAbsolute(path) ? resolve(path) : undefined;
}

/** What cannot be looked at counts as taken, and so does a link that leads nowhere. */
function isTaken(path: string): boolean {
  try {
    return lstatSync(path, { throwIfNoEntry: false }) !== undefined;
  } catch {
    return true;
  }
}
