// New universes, as the pages that make them need it: what a name would give, and the word of welcome
// that waits for the next start.

import { recordOf } from '#base/common/records.ts';
import { universeIdFromPath } from '#base/common/universe-id.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  inUniverse,
  readStoredJson,
  removeStoredKey,
  writeStoredJson,
} from '#base/page/storage/index.ts';
import type { UniverseCandidate } from '#contract/channels/universe.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { folderListFor } from '#vault/common/structure/plans.ts';
import { readProfilePreferences, saveProfilePreferences } from '#vault/page/profile.ts';

export type NewUniverse = { ok: true; path: string; name: string } | { ok: false; code: string };

/** Only the main process makes a folder's name out of what is typed. Null: it cannot be asked. */
export async function checkUniverseName(name: string): Promise<UniverseCandidate | null> {
  try {
    return (await getOrvane()?.vault?.universeCandidate?.({ name })) ?? null;
  } catch (error) {
    console.warn('[universe-create] universeCandidate', error);
    return null;
  }
}

/** Makes a universe that is organised as the active one is. Never throws. */
export async function createUniverseFromSwitcher(name: string): Promise<NewUniverse> {
  const create = getOrvane()?.vault?.createUniverse;
  const candidate = create && (await checkUniverseName(name));
  if (!candidate) return { ok: false, code: 'failed' };
  if (!candidate.ok) return { ok: false, code: candidate.code };
  const { organizationSystem, outputLanguage, noteArchetype, workType } = readProfilePreferences();
  const folders = folderListFor(organizationSystem, outputLanguage, { workType });
  try {
    const context = buildWriteContext('user', 'vault-switcher', [candidate.path, ...folders]);
    const made = await create({ name, folders }, context);
    if (!made.ok) return { ok: false, code: made.code ?? 'failed' };
    inUniverse(made.root, () =>
      saveProfilePreferences({ organizationSystem, noteArchetype, workType }),
    );
    saveUniverseCreatedNotice(made.root, made.name);
    return { ok: true, path: made.root, name: made.name };
  } catch (error) {
    console.warn('[universe-create] createUniverse', error);
    return { ok: false, code: 'failed' };
  }
}

const NOTICE_MS = 15 * 60_000;

/** Every universe can read it: the new one opens only after a new start. */
export function saveUniverseCreatedNotice(path: string, name: string, now = Date.now()): void {
  writeStoredJson('UNIVERSE_CREATED_NOTICE', { path, name, at: now });
}

/** The name of the universe at `root`, once, if it was made a moment ago. */
export function takeUniverseCreatedNotice(root: string, now = Date.now()): string | undefined {
  const { path, name, at } = recordOf(readStoredJson<unknown>('UNIVERSE_CREATED_NOTICE', null));
  const isFresh = typeof at === 'number' && now - at < NOTICE_MS;
  const isHere =
    typeof path === 'string' && root && universeIdFromPath(path) === universeIdFromPath(root);
  if (isHere || !isFresh) removeStoredKey('UNIVERSE_CREATED_NOTICE');
  return isHere && isFresh && typeof name === 'string' ? name : undefined;
}
