// Going to another universe, known or new: the choice counts from the next start, which follows at once
// where it can. Nothing here throws: the user hears what went wrong, and stays where they are.

import { recordOf } from '#base/common/records.ts';
import { universeIdFromPath } from '#base/common/universe-id.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  getActiveUniverseId,
  inUniverse,
  readStoredJson,
  removeStoredKey,
  writeStoredJson,
} from '#base/page/storage/index.ts';
import type { UniverseCandidate } from '#contract/channels/universe.ts';
import {
  SENSITIVE_VAULT_ROOT_ERROR,
  UNIVERSES_ROOT_ERROR,
  VAULT_ROOT_DECLINED_ERROR,
} from '#contract/error-codes.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { folderListFor } from '#vault/common/structure/plans.ts';
import { readProfilePreferences, saveProfilePreferences } from '#vault/page/profile.ts';

export type NewUniverse = { ok: true; path: string; name: string } | { ok: false; code: string };

/** Why no universe can be made under a name. */
export const CREATE_ERRORS: Readonly<Record<string, string>> = {
  exists: 'vaultSwitcher.create.errExists',
  'invalid-name': 'vaultSwitcher.create.errInvalid',
  [UNIVERSES_ROOT_ERROR]: 'vaultSwitch.universesRoot',
};

/** What the main process may say against a folder, and the words for it. */
export const FOLDER_ERRORS: Readonly<Record<string, string>> = {
  [UNIVERSES_ROOT_ERROR]: 'vaultSwitch.universesRoot',
  [SENSITIVE_VAULT_ROOT_ERROR]: 'vaultSwitch.sensitiveRoot',
};

/** Opens the universe at `path`; `name` is how it will be listed. */
export async function switchToUniverse(path: string, name?: string): Promise<void> {
  const { app, settings } = getOrvane() ?? {};
  const target = path.trim();
  if (!settings?.write || !target) return;
  const active = (await app?.info?.().catch(() => undefined))?.vaultRoot;
  if (target === active) return tell('info', 'vaultSwitch.alreadyActive');
  try {
    const visit = await app?.registerVaultVisit?.(target, name);
    if (visit?.error === 'universes-root') return tell('error', 'vaultSwitch.universesRoot');
    if (active) await app?.registerVaultVisit?.(active); // the way back
  } catch (error) {
    console.warn('[vault-switch] registerVaultVisit failed', error);
  }
  try {
    await settings.write({ data: { vaultPath: target } });
  } catch (error) {
    const reason = String(error);
    if (reason.includes(VAULT_ROOT_DECLINED_ERROR)) return;
    console.warn('[vault-switch] write vaultPath failed', error);
    const refusal = Object.keys(FOLDER_ERRORS).find((code) => reason.includes(code));
    return tell('error', refusal ? FOLDER_ERRORS[refusal]! : 'vaultSwitch.switchFailed');
  }
  try {
    if ((await app?.relaunch?.())?.relaunched) return;
  } catch (error) {
    console.warn('[vault-switch] relaunch failed', error);
  }
  tell('info', 'vaultSwitch.restart');
}

export async function createAndSwitchUniverse(name: string): Promise<NewUniverse> {
  const made = await createUniverseFromSwitcher(name);
  if (made.ok) await switchToUniverse(made.path, made.name);
  return made;
}

let isOpeningDemo = false;

/** Installs the demo universe if it is not there yet. */
export async function openDemoUniverse(): Promise<void> {
  const openDemo = getOrvane()?.universe?.openDemo;
  if (!openDemo || isOpeningDemo) return;
  isOpeningDemo = true;
  try {
    const context = buildWriteContext('user', 'demo-universe', ['.', '.orvane']);
    const demo = await openDemo({ language: currentLanguage() }, context);
    if (demo.ok) return await switchToUniverse(demo.root, demo.name);
    console.warn('[demo] openDemo refused', demo.code);
    tell('error', 'demo.openError');
  } catch (error) {
    console.warn('[demo] openDemo', error);
    tell('error', 'demo.openError');
  } finally {
    isOpeningDemo = false;
  }
}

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
  const { name, isFresh, isHere } = readNotice(universeIdFromPath(root), now);
  if (isHere || !isFresh) removeStoredKey('UNIVERSE_CREATED_NOTICE');
  return isHere && isFresh && typeof name === 'string' ? name : undefined;
}

/** Whether the open universe was made a moment ago, and nobody was greeted in it yet. */
export function isUniverseNew(now = Date.now()): boolean {
  const { isFresh, isHere } = readNotice(getActiveUniverseId(), now);
  return isHere && isFresh;
}

function readNotice(universeId: string, now: number) {
  const { path, name, at } = recordOf(readStoredJson<unknown>('UNIVERSE_CREATED_NOTICE', null));
  return {
    name,
    isFresh: typeof at === 'number' && now - at < NOTICE_MS,
    isHere: typeof path === 'string' && universeIdFromPath(path) === universeId,
  };
}

function tell(kind: 'info' | 'error', key: string): void {
  eventBus.emit(`toast:${kind}`, { message: translate(key) });
}
