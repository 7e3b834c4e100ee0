// The buttons that lead on and back: what they say, and when they can be pressed.

import { translateIn } from '#base/page/i18n.ts';
import type { Interview } from './options.ts';
import { type InterviewState, nameErrorOf, stepOf } from './state.ts';

/** Answers what shows them anew. */
export function createNavigation({ dom, options }: Pick<Interview, 'dom' | 'options'>) {
  const button = (action: string) =>
    dom.querySelector<HTMLButtonElement>(`[data-action="${action}"]`)!;
  const [demo, back, skip, next] = ['demo', 'prev', 'skip', 'next'].map(button) as Buttons;
  const body = dom.querySelector<HTMLElement>('[data-slot="body"]')!;
  /** It had the focus when it could no longer be pressed, and gets it back. */
  let paused: HTMLButtonElement | undefined;

  return (state: InterviewState): void => {
    const { isBusy, phase, step, answers, isDemoOpening } = state;
    const say = (key: string) => translateIn(answers.language, key);
    const at = stepOf(state);
    const isAnswering = phase === 'idle';
    const left = [back, skip].find((button) => button === document.activeElement);

    next.textContent = say(nextKey(state));
    next.ariaBusy = String(phase === 'run');
    setDisabled(next, isBusy || (at === 'universe' && nameErrorOf(state) !== null));

    back.title = back.ariaLabel = say('onboarding.prev');
    setDisabled(back, isBusy || !isAnswering || step === 0);

    skip.textContent = say(options.onCancel ? 'common.cancel' : 'onboarding.skip');
    skip.hidden = at === 'proposal' && !options.onCancel;
    setDisabled(skip, isBusy || !isAnswering);

    demo.textContent = say(isDemoOpening ? 'onboarding.exploreDemoBusy' : 'onboarding.exploreDemo');
    demo.ariaBusy = String(isDemoOpening);
    demo.hidden = !options.onExploreDemo || at !== 'welcome';
    setDisabled(demo, isBusy);

    body.inert = isBusy && isAnswering;

    if (left && (left.disabled || left.hidden) && !isBusy) next.focus();
  };

  function setDisabled(button: HTMLButtonElement, isDisabled: boolean): void {
    if (isDisabled && document.activeElement === button) paused = button;
    button.disabled = isDisabled;
    if (isDisabled || paused !== button) return;
    paused = undefined;
    if (document.activeElement === document.body) button.focus();
  }
}

type Buttons = [HTMLButtonElement, HTMLButtonElement, HTMLButtonElement, HTMLButtonElement];

function nextKey(state: InterviewState): string {
  if (state.phase === 'run') return 'onboarding.building';
  if (state.phase === 'done') return 'onboarding.buildOpen';
  const step = stepOf(state);
  if (step === 'welcome') return 'onboarding.welcomeStart';
  return step === 'proposal' ? 'interview.create' : 'onboarding.next';
}
