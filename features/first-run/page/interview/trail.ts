// What was answered so far, in a line.

import { INTERVIEW_STEPS, type InterviewAnswers, type InterviewStep } from '../answers.ts';
import type { Say } from '../screens/parts.ts';
import { type InterviewState, stepOf } from './state.ts';

type Tell = (answers: InterviewAnswers, say: Say) => string;

/**
 * Steps without an entry, such as `welcome` or `universe`, leave nothing in the line.
 */
const ANSWERS: Readonly<Partial<Record<InterviewStep, Tell>>> = {
  context: ({ context }, say) => say(`interview.context.${context}`),
  goal: ({ goal }, say) => say(`interview.goal.${goal}`),
  // With nothing picked this gives an empty text, which the summary drops along with its
  // separator.
  domains: ({ domains }, say) => domains.map((id) => say(`interview.domain.${id}`)).join(', '),
  sources: ({ sources }, say) => sources.map((id) => say(`interview.source.${id}`)).join(', '),
  archetype: ({ archetype, expertSystem }, say) => {
    // A method chosen by name says more than the archetype, so it comes first.
    if (expertSystem) return say(`affinity.system.${expertSystem}.name`);
    return say(archetype === 'flow' ? 'onboarding.archFlowLabel' : 'onboarding.archOrderLabel');
  },
  // Keeps only what stands before a colon that is followed by a space: "Deep : why and how"
  // becomes "Deep", while "10:30" stays whole.
  noteform: ({ noteArchetype }, say) =>
    say(`onboarding.noteForm.${noteArchetype}`).replace(/\s*:\s.*/, ''),
  topics: ({ topics }, say) => say(`interview.topics.${topics}`),
  pains: ({ pains }, say) => pains.map((id) => say(`interview.pain.${id}`)).join(', '),
};

/** Of the steps before the current one; ready for markup. */
export function summarizeAnswers(state: InterviewState, say: Say): string {
  // The current step is not part of it, so the first step gives an empty text. After going back,
  // answers to later steps are left out too, though the state still holds them.
  const passed = INTERVIEW_STEPS.slice(0, INTERVIEW_STEPS.indexOf(stepOf(state)));
  return passed
    .map((step) => ANSWERS[step]?.(state.answers, say))
    .filter(Boolean)
    .join(' · ');
}
