// The frame of the first conversation: the dial of its steps, one screen at a time, and the way on.

import './interview.css';
import { iconHtml } from '#base/common/icons.ts';
import { translateIn } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { redrawMarkup } from '#base/ui/redraw.ts';
import { INTERVIEW_STEPS, type InterviewAnswers, STEP_LABEL_KEYS } from '../answers.ts';
import { dialHtml, type Hour, hoursHtml } from '../dial.ts';
import type { InterviewPlan } from '../plan/types.ts';
import { renderCurrentStep, type ScreenName, screenOf } from '../screens/current.ts';
import { type Say, sayIn } from '../screens/parts.ts';
import { goToStep, listenToAnswers } from './handlers.ts';
import { createNavigation } from './navigation.ts';
import type { Interview, InterviewOptions } from './options.ts';
import { answersOf, newInterviewState, planOf, stepOf } from './state.ts';
import { summarizeAnswers } from './trail.ts';

export function createOnboardingInterview(options: InterviewOptions = {}) {
  const dom = createElement(`
    <div id="onboarding-setup" class="osf-root osf-v2">
      <div class="onbw-drag" aria-hidden="true"></div>
      <header class="osf-side"><p class="ui-unseen" data-slot="brand"></p>${dialHtml()}</header>
      <div class="osf-progress" aria-hidden="true"><i data-slot="progress"></i></div>
      <main class="osf-body" data-slot="body"></main>
      <footer class="fw-foot">
        <button type="button" class="btn-secondary" data-action="demo" hidden></button>
        <button type="button" class="btn-icon" data-action="prev">${iconHtml('back')}</button>
        <div class="osf-dots" data-slot="dots" aria-hidden="true"></div>
        <button type="button" class="btn-ghost" data-action="skip"></button>
        <button type="button" class="btn-primary" data-action="next"></button>
      </footer>
    </div>`);
  const slot = (name: string) => dom.querySelector<HTMLElement>(`[data-slot="${name}"]`)!;
  const showNavigation = createNavigation({ dom, options });
  let state = newInterviewState(options.language ?? 'fr');
  let opening: AbortController | undefined;
  let shown: ScreenName | undefined;

  const interview: Interview = {
    options,
    dom,
    get state() {
      return state;
    },
    get signal() {
      return opening?.signal ?? AbortSignal.abort();
    },
    update(changes) {
      state = { ...state, ...changes };
      render();
    },
    close,
  };
  listenToAnswers(interview);

  function render(): void {
    const { language } = state.answers;
    const title = document.querySelector('title[data-i18n="onboarding.window.title"]');
    if (title) {
      title.textContent = translateIn(language, 'onboarding.window.title');
      document.documentElement.lang = language;
    }
    if (!opening) return;
    const say = sayIn(language);
    slot('brand').textContent =
      `${translateIn(language, 'onboarding.brand')} · ${translateIn(language, 'onboarding.brandTag')}`;
    slot('steps').ariaLabel = translateIn(language, 'onboarding.steps');
    showProgress(say);
    showScreen(say);
    showNavigation(state);
  }

  function showProgress(say: Say): void {
    const at = state.phase === 'idle' ? state.step : INTERVIEW_STEPS.length;
    const hours = INTERVIEW_STEPS.map((step, index): Hour => {
      const label = say(STEP_LABEL_KEYS[step]);
      if (index < at) return { state: 'done', label: `✓ ${label}` };
      return { state: index === at ? 'on' : 'pending', label: `${index + 1} ${label}` };
    });
    redrawMarkup(slot('steps'), hoursHtml(hours));
    redrawMarkup(slot('dots'), hours.map((hour) => `<i class="${hour.state}"></i>`).join(''));
    const reached = Math.min(at + 1, INTERVIEW_STEPS.length) / INTERVIEW_STEPS.length;
    slot('progress').style.width = `${Math.round(reached * 100)}%`;
  }

  function showScreen(say: Say): void {
    const screen = screenOf(state);
    dom.dataset.view = screen;
    dom.dataset.phase = state.phase;
    const step = state.phase === 'idle' ? state.step + 1 : INTERVIEW_STEPS.length;
    const trail = summarizeAnswers(state, say);
    const markup = `
      <p class="osf-eyebrow"><b>${say(STEP_LABEL_KEYS[stepOf(state)])}</b> <span>${step} / ${INTERVIEW_STEPS.length}</span></p>
      ${renderCurrentStep({ state, options, say })}
      ${trail && `<p class="osf-trail"><span>${trail}</span></p>`}`;
    if (screen !== shown) {
      const section = createElement(`
        <section class="osf-section osf-anim-in" data-screen="${screen}" aria-labelledby="osf-title"></section>`);
      slot('body').replaceChildren(section);
      shown = screen;
    }
    redrawMarkup(slot('body').firstElementChild!, markup);
  }

  function open(): void {
    if (opening) return;
    opening = new AbortController();
    shown = undefined;
    state = newInterviewState(options.language ?? state.answers.language);
    document.body.append(dom);
    dom.classList.add('on');
    goToStep(interview, 0);
    void readHostedAi(interview.signal);
  }

  async function readHostedAi(signal: AbortSignal): Promise<void> {
    const hostedConsent = await options.readHostedAi?.().catch(() => undefined);
    if (signal.aborted || !hostedConsent || state.hostedWrite === 'running') return;
    interview.update({ hostedConsent });
  }

  function close(): void {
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
