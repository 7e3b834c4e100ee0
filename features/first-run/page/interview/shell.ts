// The first conversation: what it has heard so far, shown in the frame.

import { translateIn } from '#base/page/i18n.ts';
import { INTERVIEW_STEPS, type InterviewAnswers, STEP_LABEL_KEYS } from '../answers.ts';
import { createFrame, eyebrow } from '../frame.ts';
import type { InterviewPlan } from '../plan/types.ts';
import { renderCurrentStep, screenOf } from '../screens/current.ts';
import { type Say, sayIn } from '../screens/parts.ts';
import { goToStep, listenToAnswers } from './handlers.ts';
import { waysOn } from './navigation.ts';
import type { Interview, InterviewOptions } from './options.ts';
import { answersOf, newInterviewState, planOf, stepOf } from './state.ts';
import { summarizeAnswers } from './trail.ts';

/**
 * The frame is built once and put back into the page at each opening, while the state is replaced.
 * The returned object is for the owner of the window; `interview` is the handle that the handlers
 * and screens work through.
 */
export function createOnboardingInterview(options: InterviewOptions = {}) {
  const frame = createFrame();
  const { dom, slot } = frame;
  let state = newInterviewState(options.language ?? 'fr');
  // Defined exactly while the interview is open: `isOpen`, `signal` and `render` all go by it.
  let opening: AbortController | undefined;

  const interview: Interview = {
    options,
    dom,
    // A getter, because each update puts a new object in place of the old one. A plain property
    // would hold on to the first state for good.
    get state() {
      return state;
    },
    get signal() {
      // While closed, the signal is one that has already ended, so work that begins then finds
      // itself called off.
      return opening?.signal ?? AbortSignal.abort();
    },
    update(changes) {
      // A shallow merge: whoever changes one answer has to pass the whole `answers` object, or the
      // others are lost.
      state = { ...state, ...changes };
      render();
    },
    close,
  };
  // Done here and not in `open`, since the same `dom` serves all openings.
  listenToAnswers(interview);

  function render(): void {
    const { language } = state.answers;
    // Only a page that has this title takes on the language of the interview. This happens before
    // the check below, so it also works while the interview is closed.
    const title = document.querySelector('title[data-i18n="onboarding.window.title"]');
    if (title) {
      title.textContent = translateIn(language, 'onboarding.window.title');
      document.documentElement.lang = language;
    }
    if (!opening) return;
    const say = sayIn(language);
    frame.nameIn(language);
    // One past the last index when the questions are over, so that no step is the current one any
    // more.
    const at = state.phase === 'idle' ? state.step : INTERVIEW_STEPS.length;
    frame.showSteps(
      INTERVIEW_STEPS.map((step) => say(STEP_LABEL_KEYS[step])),
      at,
    );
    showScreen(say);
    // Only the questions are locked while something is under way. In the other phases the body
    // stays within reach even when `isBusy` is set.
    slot('body').inert = state.isBusy && state.phase === 'idle';
    frame.showWays(waysOn(state, options));
  }

  function showScreen(say: Say): void {
    dom.dataset.phase = state.phase;
    // Counted from 1 here, unlike `state.step`. With ten steps, index 2 would show as step 3 and
    // fill 30% of the bar; after the questions the bar is full.
    const step = state.phase === 'idle' ? state.step + 1 : INTERVIEW_STEPS.length;
    slot('progress').style.width = `${Math.round((step / INTERVIEW_STEPS.length) * 100)}%`;
    // Empty at the first step, and then the paragraph around it is left out as well.
    const trail = summarizeAnswers(state, say);
    frame.showScreen(
      screenOf(state),
      `${eyebrow(say(STEP_LABEL_KEYS[stepOf(state)]), step, INTERVIEW_STEPS.length)}
      ${renderCurrentStep({ state, options, say })}
      ${trail && `<p class="osf-trail"><span>${trail}</span></p>`}`,
    );
  }

  function open(): void {
    if (opening) return;
    // Has to come before the first update: without it `render` stops early and `signal` has
    // already ended.
    opening = new AbortController();
    frame.clear();
    // Starts over with fresh answers, but keeps the language last used when the options name none.
    state = newInterviewState(options.language ?? state.answers.language);
    document.body.append(dom);
    dom.classList.add('on');
    goToStep(interview, INTERVIEW_STEPS.indexOf(options.beginAt ?? 'welcome'));
    // Not waited for, so the first screen does not depend on it. The signal is handed over now,
    // because `interview.signal` would later give that of another opening.
    void readHostedAi(interview.signal);
  }

  async function readHostedAi(signal: AbortSignal): Promise<void> {
    // A missing option and a failed read both come to undefined, which leaves the consent as it
    // is.
    const hostedConsent = await options.readHostedAi?.().catch(() => undefined);
    // While a choice is being written, the value read may be older than that choice and must not
    // replace it.
    if (signal.aborted || !hostedConsent || state.hostedWrite === 'running') return;
    interview.update({ hostedConsent });
  }

  function close(): void {
    // The signal is ended before it is let go, so that whatever holds it is told. A second call
    // does nothing. The state stays, so `answers` and `plan` can still be read until the next
    // opening.
    opening?.abort();
    opening = undefined;
    dom.classList.remove('on');
    dom.remove();
  }

  return {
    open,
    close,
    get isOpen(): boolean {
      return opening !== undefined;
    },
    get answers(): InterviewAnswers {
      return answersOf(state);
    },
    get plan(): InterviewPlan {
      return planOf(state);
    },
  };
}
