// From the answers to folders on the disk, and to settings that open them.

import { applyLanguageSetting } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { inUniverse, writeStoredJson } from '#base/page/storage/index.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { saveProfilePreferences } from '#vault/page/profile.ts';
import { invalidateVaultStructure } from '#vault/page/structure.ts';
import { archetypeInUse, type SetupAnswers, systemInUse, workTypeOfQuiz } from './answers.ts';
import { type ApplyFailure, foldersToCreate, type SetupState, universePath } from './state.ts';

export type Applied = { ok: true; suggestRelaunch: boolean } | { ok: false; failure: ApplyFailure };

/** Never rejects. Nothing is made as long as the settings could not tell of it afterwards. */
export async function applySetup(state: SetupState, signal: AbortSignal): Promise<Applied> {
  const { settings, app } = getOrvane() ?? {};
  const path = universePath(state);
  const known = await settings?.read?.().catch(() => null);
  const isKnown = state.vaultMode === 'create' || state.inspection.status === 'ready';
  if (!known || !settings?.write || path === '' || !isKnown || signal.aborted) {
    return failed('registry.unavailable');
  }
  const failure = await createFolders(path, foldersToCreate(state));
  if (failure) return { ok: false, failure };
  if (signal.aborted) return failed('registry.unavailable');
  try {
    const root = (await app?.info?.())?.vaultRoot ?? '';
    await settings.write(settingsFor(path, state));
    invalidateVaultStructure();
    return { ok: true, suggestRelaunch: path !== root };
  } catch (error) {
    console.warn('[onboarding-setup] settings', error);
    return failed('digest.settings.saveFailed');
  }
}

function settingsFor(path: string, { answers, isNewUniverse }: SetupState) {
  const data = { vaultPath: path };
  if (isNewUniverse) return { data };
  const { language, apiProvider, apiKey } = answers;
  const key = apiKey.trim();
  return {
    data,
    general: { uiLanguage: language },
    ...(key && apiProvider && { apiKeys: { [apiProvider]: key } }),
  };
}

/** Answers what went wrong. Folders that are there already count as made. */
async function createFolders(path: string, folders: string[]): Promise<ApplyFailure | undefined> {
  if (folders.length === 0) return undefined;
  const unavailable = { isPartial: false, key: 'registry.unavailable' };
  const create = getOrvane()?.vault?.initStandaloneStructure;
  if (!create) return { ...unavailable, folders };
  try {
    const context = buildWriteContext('user', 'onboarding-setup', [path, ...folders]);
    const { ok, createdFolders, failed } = await create(path, folders, context);
    const isMissing = (folder: string) => !createdFolders.includes(folder);
    const missing = new Set([...failed.map(({ folder }) => folder), ...folders.filter(isMissing)]);
    if (ok && missing.size === 0) return undefined;
    if (createdFolders.length === 0) return { ...unavailable, folders: [...missing] };
    return { isPartial: true, key: 'onboarding.applyFailedSome', folders: [...missing] };
  } catch (error) {
    console.warn('[onboarding-setup] initStandaloneStructure', error);
    return { ...unavailable, folders };
  }
}

function failed(key: string): Applied {
  return { ok: false, failure: { isPartial: false, key, folders: [] } };
}

/** How somebody works, kept where the new universe looks for it. Never throws. */
export function keepProfile(path: string, answers: SetupAnswers): void {
  const { quiz, language, noteArchetype } = answers;
  const workType = workTypeOfQuiz(quiz);
  try {
    inUniverse(path, () => {
      const structure = systemInUse(answers);
      writeStoredJson('ONBOARDING_PROFILE', { quiz, structure, workType, domains: '', language });
      saveProfilePreferences({
        organizationSystem: archetypeInUse(answers),
        noteArchetype: noteArchetype ?? 'deep',
        workType,
      });
    });
  } catch (error) {
    console.warn('[onboarding] persist profile:', error);
  }
  applyLanguageSetting(language);
}

/** The new universe and the one that is left are found again among the recent ones. */
export async function rememberUniverses(path: string): Promise<void> {
  const { registerVaultVisit, info } = getOrvane()?.app ?? {};
  try {
    await registerVaultVisit?.(path);
    const root = (await info?.())?.vaultRoot;
    if (root) await registerVaultVisit?.(root);
  } catch (error) {
    console.warn('[onboarding-setup] registerVaultVisit', error);
  }
}
