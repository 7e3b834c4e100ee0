// The six screens that ask one question, with its answers below.

import { escapeHtml } from '#base/common/escape-html.ts';
import {
  FREE_TEXT_STEPS,
  INTERVIEW_CONTEXTS,
  INTERVIEW_DOMAINS,
  INTERVIEW_GOALS,
  INTERVIEW_PAINS,
  INTERVIEW_SOURCES,
  INTERVIEW_TOPICS,
  type InterviewAnswers,
} from '../answers.ts';
import { choice, heading, type ScreenView } from './parts.ts';

interface Question {
  /** Of its texts: `<key>.q` and `<key>.sub`. */
  key: string;
  /** Of its answers: `interview.<group>.<id>`. */
  group: string;
  ids: readonly string[];
  /** A field of the answers; a list takes several. */
  field: keyof InterviewAnswers;
  columns?: 'two' | 'three';
}

export const QUESTIONS = {
  context: {
    key: 'interview.context',
    group: 'context',
    ids: INTERVIEW_CONTEXTS,
    field: 'context',
  },
  goal: {
    key: 'interview.step1',
    group: 'goal',
    columns: 'two',
    ids: INTERVIEW_GOALS,
    field: 'goal',
  },
  domains: {
    key: 'interview.domains',
    group: 'domain',
    columns: 'three',
    ids: INTERVIEW_DOMAINS,
    field: 'domains',
  },
  sources: {
    key: 'interview.step2',
    group: 'source',
    columns: 'two',
    ids: INTERVIEW_SOURCES,
    field: 'sources',
  },
  topics: {
    key: 'interview.step3',
    group: 'topics',
    ids: INTERVIEW_TOPICS,
    field: 'topics',
  },
  pains: {
    key: 'interview.step4',
    group: 'pain',
    ids: INTERVIEW_PAINS,
    field: 'pains',
  },
} as const satisfies Record<string, Question>;

export function renderChoiceStep(step: keyof typeof QUESTIONS, { state, say }: ScreenView): string {
  const { key, group, ids, field, columns }: Question = QUESTIONS[step];
  const answer = state.answers[field];
  const isMany = Array.isArray(answer);
  const choices = ids.map((id) =>
    choice({
      data: `data-group="${group}" data-id="${id}"`,
      label: say(`interview.${group}.${id}`),
      isChosen: isMany ? (answer as readonly string[]).includes(id) : answer === id,
      isMany,
    }),
  );
  const hasFreeText = (FREE_TEXT_STEPS as readonly string[]).includes(step);
  const hint = say('interview.freeText');
  return `
    ${heading(say(`${key}.q`), say(`${key}.sub`))}
    <div class="osf-opts ${columns ?? ''}" role="${isMany ? 'group' : 'radiogroup'}" aria-labelledby="osf-title">${choices.join('')}</div>
    ${
      hasFreeText
        ? `<input class="ctl-field osf-free" data-field="free" maxlength="300" value="${escapeHtml(state.freeTexts[step] ?? '')}" placeholder="${hint}" aria-label="${hint}">`
        : ''
    }`;
}
