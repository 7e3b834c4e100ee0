// The end of the first run: which window follows, or which universe the next start opens.

import { isAbsolute, resolve } from 'node:path';
import { isRecord } from '#base/common/records.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { relaunchApp } from '#base/main/lifecycle/end.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import { forgetMissingUniverse } from '#vault/main/universe/missing.ts';
import {
  keepOnboardingCompleted,
  markOnboardingCompletedSync,
  readOnboardingCompletedSync,
} from '#vault/main/universe/onboarding-state.ts';
import {
  assertNotUniversesRoot,
  ORVANE_UNIVERSES_DIR,
} from '#vault/main/universe/parent-folder.ts';
import { removeProvisionalVault } from '#vault/main/universe/standalone.ts';

export interface OnboardingWindows {
  finishOnboarding(): Promise<void>;
  reopenOnboarding(mode?: 'newUniverse'): Promise<void>;
}

export function registerOnboardingHandlers(vaultRoot: string, windows: OnboardingWindows): void {
  handleTyped('onboarding:status', () => ({ completed: readOnboardingCompletedSync() }));
  handleTyped('onboarding:markCompleted', () => {
    markOnboardingCompletedSync();
    return { completed: true };
  });

  handleTyped('onboarding:finish', async (_event, handoff) => {
    if (handoff !== undefined) {
      const universe = await readHandoff(handoff, vaultRoot);
      keepOnboardingCompleted(); // on the disk before any window changes: the page can try again
      if (universe !== resolve(vaultRoot)) {
        const leave = async () => {
          await forgetMissingUniverse(universe);
          await removeProvisionalVault();
        };
        return { ok: true, restartRequired: !relaunchApp(leave) };
      }
    }
    void windows.finishOnboarding(); // it closes the window that waits for this answer
    return { ok: true };
  });

  handleTyped('onboarding:reopen', async (_event, request) => {
    const isNew = isRecord(request) && request.mode === 'newUniverse';
    await windows.reopenOnboarding(isNew ? 'newUniverse' : undefined);
    return { ok: true };
  });
}

/** The universe to go on in. Another than this run's must be the one that the next start opens. */
async function readHandoff(handoff: unknown, vaultRoot: string): Promise<string> {
  if (!isRecord(handoff) || handoff.intent !== 'capture' || typeof handoff.vaultPath !== 'string') {
    throw new Error('Invalid onboarding handoff');
  }
  const chosen = handoff.vaultPath || vaultRoot;
  if (!isAbsolute(chosen)) throw new Error('Invalid onboarding vault');
  if (handoff.vaultPath) assertNotUniversesRoot(chosen, ORVANE_UNIVERSES_DIR);
  const universe = resolve(chosen);
  const isSwitch = universe !== resolve(vaultRoot);
  if (isSwitch && resolve(await configuredVaultRoot(vaultRoot)) !== universe) {
    throw new Error('Onboarding vault is not configured for the next launch');
  }
  return universe;
}

/** What the next start will open. */
async function configuredVaultRoot(vaultRoot: string): Promise<string> {
  return (await loadSettings()).data.vaultPath || vaultRoot;
}
