// The setup within the main window, for a bridge without a first window: five steps from a welcome to a
// universe, or three to one more universe.

import '#features/universes/page/first-window.css';
import './wizard.css';
import { currentLanguage, translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString, removeStoredKey } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { createFrame, eyebrow, type Way, type WayOn } from '../frame.ts';
import { KEY_PROVIDERS } from '../interview/state.ts';
import { sayIn } from '../screens/parts.ts';
import { listenToSetup } from './handlers.ts';
import type { Setup, SetupWizardOptions } from './options.ts';
import { learnDefaultParent } from './place.ts';
import { screenOf } from './screens.ts';
import {
  canAdvance,
  neighbourStep,
  newSetupState,
  type SetupState,
  type SetupStep,
  stepsOf,
} from './state.ts';
import { focusStep, skipOrCancel } from './way.ts';

/**
 * Time in milliseconds between the creation of the wizard and its opening by itself.
 */
const OPENING_MS = 1500;

/** One for the page, for as long as it lives. It opens by itself where nothing else welcomes people. */
export function createSetupWizard(options: SetupWizardOptions) {
  const frame = createFrame({ isWide: true });
  const root = createElement(`
    <div class="tx-modal-root">
      <div class="tx-backdrop"></div>
      <div class="tx-modal onbw sw-window" role="dialog" aria-modal="true" aria-labelledby="osf-title"></div>
    </div>`);
  root.lastElementChild!.append(frame.dom);
  document.body.append(root);
  // Only a start, so that the getters below have something to return; open puts a fresh state in
  // its place before anything is drawn.
  let state = newSetupState(currentLanguage(), false, KEY_PROVIDERS[0]!.id);
  let opening: AbortController | undefined;

  // What the handlers and the functions in way.ts work with. State and signal are getters, so each
  // read gives the current value, while a destructured one stays as it was at that moment.
  const setup: Setup = {
    options,
    dom: frame.dom,
    get state() {
      return state;
    },
    get signal() {
      // While the window is closed the signal is already aborted, so work that checks it stops.
      return opening?.signal ?? AbortSignal.abort();
    },
    // The one way to change the state from outside. It makes a new object and draws everything
    // again before it returns.
    update(changes) {
      state = { ...state, ...changes };
      render();
    },
    close,
  };
  listenToSetup(setup);
  registerOverlay({
    el: root,
    close: () => skipOrCancel(setup),
    // True keeps the window open: in the first setup, during work, and once the universe is made.
    onEscape: () => !state.isNewUniverse || state.isBusy || state.applied !== null,
  });

  function render(): void {
    const { answers, step } = state;
    const { language } = answers;
    const say = sayIn(language);
    const steps = stepsOf(state);
    const labels = steps.map((step) => say(labelKey(step, state)));
    const at = steps.indexOf(step);
    // The page follows the language chosen in the setup, and close sets it back to the current
    // one.
    document.documentElement.lang = frame.dom.lang = language;
    frame.nameIn(language);
    frame.showSteps(labels, at);
    // Most entries name no screen, so the step stands in. The render taken out here is that of the
    // screen and hides the outer function of the same name within this block.
    const { screen = step, className, mode, render } = screenOf(state);
    const section = frame.showScreen(
      screen,
      `${eyebrow(labels[at]!, at + 1, steps.length)}
      ${render({ state, say })}
      ${state.handoffError ? `<p class="ui-hint err osf-help" role="alert" data-handoff-error>${say(state.handoffError)}</p>` : ''}`,
    );
    if (className) section.classList.add(className);
    if (mode) section.dataset.mode = mode;
    // Fields can't be changed while their answers are being applied.
    frame.slot('body').inert = state.isBusy;
    frame.showWays(waysOn(state));
    const next = frame.dom.querySelector('[data-action="next"]')!;
    next.className = state.isChoosing ? 'btn-secondary' : 'btn-primary';
  }

  function open(isNewUniverse: boolean): void {
    // A second call while the window is open must not wipe the answers given so far.
    if (opening) return;
    opening = new AbortController();
    frame.clear();
    const { apiProvider, apiKey } = state.answers; // a skip by mistake costs nobody a second paste
    state = newSetupState(currentLanguage(), isNewUniverse, apiProvider, apiKey);
    render();
    for (const element of [root, frame.dom]) element.classList.add('on');
    focusStep(setup);
    // Not awaited, so the window shows at once. Until the folder is known, universePath is empty
    // in the mode "create" and the universe step can't be left.
    void learnDefaultParent(setup);
  }

  // May be called twice without harm. Aborting comes before the window goes, so steps waiting in
  // way.ts end at their next check of the signal; the element stays in the page for the next
  // opening.
  function close(): void {
    if (!opening) return;
    opening.abort();
    opening = undefined;
    document.documentElement.lang = currentLanguage();
    for (const element of [root, frame.dom]) element.classList.remove('on');
  }

  const opensByItself = () =>
    readStoredString('ONBOARDING_COMPLETED') !== '1' && !getOrvane()?.onboarding;
  // Asked twice, because the setup may be completed or another window may turn up during the
  // delay.
  queueMicrotask(() => {
    if (opensByItself()) setTimeout(() => opensByItself() && open(false), OPENING_MS);
  });

  return {
    open: () => open(false),
    close,
    replay(): void {
      // With the mark gone, a setup that is replayed and left unfinished can open by itself again
      // the next time.
      removeStoredKey('ONBOARDING_COMPLETED');
      open(false);
    },
    openNewUniverse: () => open(true),
  };
}

const STEP_LABELS: Readonly<Record<SetupStep, string>> = {
  welcome: 'onboarding.stepWelcome',
  essentials: 'onboarding.stepEssentials',
  questionnaire: 'onboarding.stepQuestionnaire',
  universe: 'onboarding.stepVault',
  proposition: 'onboarding.stepProposition',
};

/**
 * Only the universe step has another label for one more universe.
 */
function labelKey(step: SetupStep, { isNewUniverse }: SetupState): string {
  return step === 'universe' && isNewUniverse ? 'onboarding.newUniverse.step' : STEP_LABELS[step];
}

/**
 * After a failed hand-off isBusy is false but applied is set, so the way back and the skip stay
 * closed while the button that leads on can be used again.
 */
function waysOn(state: SetupState): Partial<Record<Way, WayOn>> {
  const { answers, applied, isBusy, isNewUniverse } = state;
  const say = (key: string) => translateIn(answers.language, key);
  const isHeld = isBusy || applied !== null;
  const isFirst = neighbourStep(state, -1) === undefined;
  return {
    next: { text: say(nextKey(state)), isDisabled: !canAdvance(state), isWorking: isBusy },
    prev: { text: say('onboarding.prev'), isDisabled: isHeld || isFirst },
    skip: { text: say(isNewUniverse ? 'common.cancel' : 'onboarding.skip'), isDisabled: isHeld },
  };
}

/**
 * The order decides: a failure on the last step asks for a retry in any mode, and only then does
 * the mode choose between linking a vault and creating a universe.
 */
function nextKey({ step, failure, vaultMode, isNewUniverse }: SetupState): string {
  if (step === 'welcome') return 'onboarding.welcomeStart';
  if (step !== 'proposition') return 'onboarding.next';
  if (failure) return 'common.retry';
  if (vaultMode !== 'create') return 'onboarding.ctaLink';
  return isNewUniverse ? 'onboarding.newUniverse.cta' : 'onboarding.ctaCreate';
}
