// Where the first run takes place: in a window of its own, or within the main window when the bridge
// has no such window. Only then the code of the latter is loaded.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { SetupHandoff } from './wizard/options.ts';

/** Answers what starts the first run again. `onComplete` hears when it ended within this window. */
export function installSetup(onComplete = () => {}): () => Promise<void> {
  let loading: ReturnType<typeof loadWizard> | undefined;
  const wizard = () => (loading ??= loadWizard(onComplete));
  if (!getOrvane()?.onboarding) {
    wizard().catch((error) => console.error('[onboarding-setup]', error));
  }
  return async () => {
    const reopen = getOrvane()?.onboarding?.reopen;
    if (reopen) await reopen();
    else (await wizard()).replay();
  };
}

async function loadWizard(onComplete: () => void) {
  const { createSetupWizard } = await import('./wizard/wizard.ts');
  return createSetupWizard({
    async onComplete(_completed, handoff) {
      const answer = await openUniverse(handoff);
      onComplete();
      return answer;
    },
  });
}

async function openUniverse(
  handoff: SetupHandoff,
): Promise<{ restartRequired?: boolean } | undefined> {
  const { onboarding, app } = getOrvane() ?? {};
  if (onboarding?.finish) {
    const { ok, ...answer } = await onboarding.finish(handoff);
    if (!ok) throw new Error('Onboarding handoff refused');
    return answer;
  }
  if (!handoff.requiresRelaunch || !app?.relaunch) return undefined;
  return { restartRequired: !(await app.relaunch()).relaunched };
}
