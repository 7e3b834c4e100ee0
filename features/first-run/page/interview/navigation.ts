// The buttons that lead on and back: what they say, and when they can be pressed.

import { translateIn } from '#base/page/i18n.ts';
import type { Way, WayOn } from '../frame.ts';
import type { InterviewOptions } from './options.ts';
import { type InterviewState, nameErrorOf, stepOf } from './state.ts';

/**
 * Works everything out from the state at each call and keeps nothing itself, so the shell calls it
 * again at each render. Only the next button stays usable once the phase is `done`, where it opens
 * the universe. At step 0 of a fresh interview, for example, back is disabled, and the demo shows
 * if `onExploreDemo` was given.
 */
export function waysOn(state: InterviewState, options: InterviewOptions): Record<Way, WayOn> {
  const { isBusy, phase, step, answers, isDemoOpening } = state;
  const say = (key: string) => translateIn(answers.language, key);
  const at = stepOf(state);
  // Going back or skipping belongs to the questions alone. In the `done` phase both stay disabled
  // even though `isBusy` may be false by then.
  const isAnswering = phase === 'idle';
  return {
    next: {
      text: say(nextKey(state)),
      isWorking: phase === 'run',
      isDisabled: isBusy || (at === 'universe' && nameErrorOf(state) !== null),
    },
    prev: { text: say('onboarding.prev'), isDisabled: isBusy || !isAnswering || step === 0 },
    skip: {
      text: say(options.onCancel ? 'common.cancel' : 'onboarding.skip'),
      isHidden: at === 'proposal' && !options.onCancel,
      isDisabled: isBusy || !isAnswering,
    },
    demo: {
      text: say(isDemoOpening ? 'onboarding.exploreDemoBusy' : 'onboarding.exploreDemo'),
      isWorking: isDemoOpening,
      isHidden: !options.onExploreDemo || at !== 'welcome',
      isDisabled: isBusy,
    },
  };
}

/**
 * The phase is asked before the step, because the step is still set while a universe is made and
 * would otherwise give the button the label of a question.
 */
function nextKey(state: InterviewState): string {
  if (state.phase === 'run') return 'onboarding.building';
  if (state.phase === 'done') return 'onboarding.buildOpen';
  const step = stepOf(state);
  if (step === 'welcome') return 'onboarding.welcomeStart';
  return step === 'proposal' ? 'interview.create' : 'onboarding.next';
}
