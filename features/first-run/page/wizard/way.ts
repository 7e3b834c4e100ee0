// The way through the setup, to a universe that opens.

import { writeStoredString } from '#base/page/storage/index.ts';
import { saveUniverseCreatedNotice } from '#features/universes/page/switch.ts';
import { applySetup, keepProfile, rememberUniverses } from './apply.ts';
import type { Setup, SetupHandoff } from './options.ts';
import { checkPlace, inspect, mayLeavePlace } from './place.ts';
import { canAdvance, neighbourStep, type SetupStep, universeName, universePath } from './state.ts';

/**
 * The check comes first because keys can lead here too, not just the button that is disabled in
 * the same cases.
 */
export async function goNext(setup: Setup): Promise<void> {
  const { state } = setup;
  if (!canAdvance(state)) return;
  // Once applied is set the folders exist, so a further try only repeats the end of the way.
  if (state.step === 'proposition') return state.applied ? finish(setup) : apply(setup);
  if (state.step === 'universe' && !(await mayLeavePlace(setup))) return;
  const step = neighbourStep(state, 1);
  if (step) goTo(setup, step);
}

/**
 * Nothing happens on the first step, where the neighbour is undefined, nor once the universe has
 * been made.
 */
export function goBack(setup: Setup): void {
  const { isBusy, applied } = setup.state;
  const step = neighbourStep(setup.state, -1);
  if (step && !isBusy && !applied) goTo(setup, step);
}

/**
 * Skipping the first setup still hands off, with completed as false and no path, and handOff
 * closes the window. Cancelling one more universe hands off nothing.
 */
export function skipOrCancel(setup: Setup): void {
  const { isBusy, applied, isNewUniverse } = setup.state;
  if (isBusy || applied) return;
  if (!isNewUniverse) {
    void handOff(setup, false, { intent: 'capture', vaultPath: '', requiresRelaunch: false });
    return;
  }
  setup.close();
  setup.options.onCancelNewUniverse?.();
}

/**
 * The update renders at once, so focusStep already finds the elements of the new step.
 */
function goTo(setup: Setup, step: SetupStep): void {
  setup.update({ step, failure: null, handoffError: null });
  focusStep(setup);
}

/** Enter leads on, unless something must be answered first. One more universe begins with its name. */
export function focusStep(setup: Setup): void {
  const { dom, state } = setup;
  const isNaming = state.isNewUniverse && state.step === 'universe';
  // A disabled button can't take focus, so the first button of the body gets it when answers are
  // missing.
  const wanted = isNaming ? '#osf-uni-name' : '[data-action="next"]:enabled';
  (
    dom.querySelector<HTMLElement>(wanted) ?? dom.querySelector<HTMLElement>('.osf-body button')
  )?.focus();
  if (isNaming) void checkPlace(setup);
}

async function apply(setup: Setup): Promise<void> {
  // Kept from the start: after a close, setup.signal is another one, and no longer tells about
  // this run.
  const { signal } = setup;
  setup.update({ isBusy: true, failure: null, handoffError: null });
  const applied = await applySetup(setup.state, signal);
  // Read again after the wait, because each update replaces the state object.
  const { vaultMode, inspection } = setup.state;
  if (vaultMode !== 'create' && inspection.status !== 'ready' && !signal.aborted) {
    await inspect(setup, universePath(setup.state)); // for the next try
  }
  if (signal.aborted) return;
  if (!applied.ok) return setup.update({ isBusy: false, failure: applied.failure });
  // Stored before finish, so that a failed hand-off doesn't lead back to making folders.
  setup.update({ applied });
  await finish(setup);
}

/** Again for every try: what was made is made. */
async function finish(setup: Setup): Promise<void> {
  const { signal, state } = setup;
  const vaultPath = universePath(state);
  const requiresRelaunch = state.applied!.suggestRelaunch;
  setup.update({ isBusy: true });
  keepProfile(vaultPath, state.answers);
  if (requiresRelaunch) await rememberUniverses(vaultPath);
  if (signal.aborted) return;
  if (state.isNewUniverse) saveUniverseCreatedNotice(vaultPath, universeName(state));
  await handOff(setup, true, { intent: 'capture', vaultPath, requiresRelaunch });
}

/**
 * Both a thrown error and a demanded restart keep the window open with a message. Only a hand-off
 * without either marks the setup as completed, be it finished or skipped.
 */
async function handOff(setup: Setup, completed: boolean, handoff: SetupHandoff): Promise<void> {
  const { signal, options } = setup;
  setup.update({ isBusy: true, handoffError: null });
  let handoffError: string | null = null;
  try {
    const answer = await options.onComplete(completed, handoff);
    if (answer?.restartRequired) handoffError = 'vaultSwitch.restart';
  } catch (error) {
    console.warn('[onboarding-setup] onComplete', error);
    handoffError = 'onboarding.handoffFailed';
  }
  if (signal.aborted) return;
  if (handoffError) return setup.update({ isBusy: false, handoffError });
  writeStoredString('ONBOARDING_COMPLETED', '1');
  setup.close();
}
