// Where the universe will be: a new folder that can be had, or one that is looked at first.

import { translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { askToConfirm } from '#base/ui/confirm-dialog.ts';
import { findDefaultParent, holdsFiles, inspectExisting, refusalOfPlace } from './disk.ts';
import type { Setup } from './options.ts';
import { universePath } from './state.ts';

export async function learnDefaultParent(setup: Setup): Promise<void> {
  const { signal } = setup;
  const defaultParent = await findDefaultParent();
  if (signal.aborted || !defaultParent) return;
  setup.update({ defaultParent });
  if (setup.state.step === 'universe') void checkPlace(setup);
}

/** Only one more universe is asked about while its name is typed. Answers whether it can lie there. */
export async function checkPlace(setup: Setup): Promise<boolean> {
  const { signal, state } = setup;
  if (!state.isNewUniverse) return true;
  const path = universePath(state);
  if (path === '') return false;
  const reason = await refusalOfPlace(path);
  if (signal.aborted || universePath(setup.state) !== path) return false; // it moved meanwhile
  setup.update({ refused: reason ? { path, reason } : null });
  return reason === null;
}

export async function mayLeavePlace(setup: Setup): Promise<boolean> {
  const { signal, state } = setup;
  const path = universePath(state);
  if (state.vaultMode !== 'create') {
    if (state.inspection.path !== path) void inspect(setup, path);
    return true;
  }
  setup.update({ isBusy: true });
  const mayLeave = state.isNewUniverse ? await checkPlace(setup) : await mayUse(setup, path);
  if (signal.aborted) return false;
  setup.update({ isBusy: false });
  return mayLeave;
}

async function mayUse({ state }: Setup, path: string): Promise<boolean> {
  if (!(await holdsFiles(path))) return true;
  const say = (key: string) => translateIn(state.answers.language, key, { path });
  return askToConfirm({
    title: say('onboarding.vaultTitle'),
    body: say('onboarding.existsConfirm'),
    okLabel: say('onboarding.existsUse'),
  });
}

export async function pickParent(setup: Setup): Promise<void> {
  const { signal, state } = setup;
  const hint = state.isNewUniverse ? undefined : { lang: state.answers.language };
  try {
    const picked = await getOrvane()?.vault?.pickParentFolder?.(hint);
    if (signal.aborted || !picked?.path) return;
    setup.update({ pickedParent: picked.path, usesDefaultParent: false });
    void checkPlace(setup);
  } catch (error) {
    console.error('[onboarding-setup] pickParentFolder failed', error);
  }
}

export async function pickVault(setup: Setup, vaultMode: 'existing' | 'obsidian'): Promise<void> {
  const { signal, state } = setup;
  try {
    const hint = { lang: state.answers.language };
    const picked = await getOrvane()?.vault?.pickStandaloneFolder?.(hint);
    if (signal.aborted || !picked || !('path' in picked)) return;
    setup.update({ vaultMode, pickedFolder: picked.path });
    void inspect(setup, picked.path);
  } catch (error) {
    console.error('[onboarding-setup] pick failed', error);
  }
}

/** Only reads. */
export async function inspect(setup: Setup, path: string): Promise<void> {
  const { signal, state } = setup;
  const excludedAdditions = state.inspection.path === path ? state.excludedAdditions : [];
  setup.update({ inspection: { status: 'loading', path }, excludedAdditions });
  const inspection = await inspectExisting(path, state.answers);
  if (!signal.aborted && setup.state.inspection.path === path) setup.update({ inspection });
}
