// What the screens of the interview are made of. A screen is markup drawn from the state; its controls
// say in data attributes what they answer.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { TextValues } from '#contract/texts/lookup.ts';
import { ORGANIZATION_SYSTEMS } from '#vault/common/structure/systems.ts';
import type { InterviewAnswers } from '../answers.ts';
import type { InterviewOptions } from '../interview/options.ts';
import type { InterviewState } from '../interview/state.ts';

export interface ScreenView {
  state: InterviewState;
  options: InterviewOptions;
  say: Say;
}

/** A text in the language of the interview, ready for markup. */
export type Say = (key: string, values?: TextValues) => string;

export function sayIn(language: Language): Say {
  return (key, values) => escapeHtml(translateIn(language, key, values));
}

/** `title` and `description` are ready for markup. */
export function heading(title: string, description = ''): string {
  const more = description && `<p class="fw-sub">${description}</p>`;
  return `<h1 id="osf-title">${title}</h1>${more}`;
}

export interface Choice {
  /** The attributes by which the answer is known, such as `data-group="goal" data-id="learn"`. */
  data: string;
  label: string;
  isChosen: boolean;
  /** Several of its group may be chosen. */
  isMany?: boolean;
  isDisabled?: boolean;
}

export function choice({ data, label, isChosen, isMany, isDisabled }: Choice): string {
  return `<button type="button" class="osf-opt ctl-chip${isChosen ? ' osf-chip-on' : ''}" role="${isMany ? 'checkbox' : 'radio'}" aria-checked="${isChosen}" ${isDisabled ? 'aria-disabled="true"' : ''} ${data}>${mark(isChosen)}${label}</button>`;
}

export function mark(isOn: boolean): string {
  return `<span class="ui-check${isOn ? ' on' : ''}"></span>`;
}

/** An error line; nothing without a text. */
export function alertLine(text: string): string {
  return text && `<p class="ui-hint err" role="alert">${text}</p>`;
}

type MethodAnswer = Pick<InterviewAnswers, 'expertSystem'>;

/** The method that somebody works by, and the way to choose one. */
export function methodChoice(answers: MethodAnswer, say: Say): string {
  return `<p class="osf-method">${methodName(answers, say)}${methodLink(answers, say)}</p>`;
}

/** Nothing as long as no method is known. */
export function methodName({ expertSystem }: MethodAnswer, say: Say): string {
  if (expertSystem === null || !ORGANIZATION_SYSTEMS.includes(expertSystem)) return '';
  return `<span class="ctl-chip">${say('onboarding.expertChosen')}</span><b>${say(`affinity.system.${expertSystem}.name`)}</b>`;
}

export function methodLink(answers: MethodAnswer, say: Say): string {
  const label = methodName(answers, say) ? 'onboarding.expertChange' : 'onboarding.expertLink';
  return `<button type="button" class="fw-link" data-action="expert">${say(label)}</button>`;
}
