// What an open interview knows, and what follows from it.

import type { Language } from '#contract/texts/languages.ts';
import { API_KEY_PROVIDERS } from '#features/models/common/labels.ts';
import type { HostedAiState } from '#features/models/common/types.ts';
import {
  FREE_TEXT_STEPS,
  INTERVIEW_STEPS,
  type InterviewAnswers,
  type InterviewStep,
  newInterviewAnswers,
} from '../answers.ts';
import type { Loss } from '../build.ts';
import { universeNameInUse } from '../plan/names.ts';
import { buildInterviewPlan } from '../plan/plan.ts';
import { applyAcceptedSuggestion, NOTHING_ACCEPTED } from '../plan/suggestion.ts';
import type { AcceptedSuggestion, InterviewPlan, PlanSuggestion } from '../plan/types.ts';

export interface ImportReport {
  /** Of the folder that was picked. */
  name: string;
  count: number;
  /** There are more notes than one import takes. */
  truncated: boolean;
}

export interface InterviewState {
  /** All but `freeText`, which `answersOf` puts together. */
  answers: InterviewAnswers;
  freeTexts: Readonly<Partial<Record<InterviewStep, string>>>;
  /** Its place in `INTERVIEW_STEPS`. */
  step: number;
  /** Until then the context proposes one. */
  isGoalPicked: boolean;
  phase: 'idle' | 'run' | 'done';
  /** A universe is being made or opened: nothing else may begin. */
  isBusy: boolean;
  isDemoOpening: boolean;
  /** The universe that was made. */
  createdRoot: string;
  loss: Loss | null;
  /** Lines of the tree that are drawn while it is made. */
  drawnLines: number;
  /** Of the notes that are copied into it, from 0 to 1. */
  copied: number;
  /** Text keys, as the two below. */
  createError: string | null;
  openError: string | null;
  demoError: string | null;
  importReport: ImportReport | null;
  /** The universe's name as long as nobody types one; empty for that of the goal. */
  proposedName: string;
  /** A name that cannot be had, with the key of the reason: it says nothing about any other name. */
  refusedName: { name: string; reason: string } | null;
  suggestions: readonly PlanSuggestion[];
  /** They are asked for once. */
  suggestionState: 'idle' | 'loading' | 'done';
  accepted: AcceptedSuggestion;
  /** Keys of the suggestions that were accepted or declined. */
  answered: readonly string[];
  hostedConsent: HostedAiState['consent'];
  hostedWrite: 'none' | 'running' | 'failed';
}

/** Whose keys one can type: the providers that are not on this computer. */
export const KEY_PROVIDERS = API_KEY_PROVIDERS.filter(({ local }) => !local);

const UNIVERSE_STEP = INTERVIEW_STEPS.indexOf('universe');
export const PROPOSAL_STEP = INTERVIEW_STEPS.indexOf('proposal');

export function newInterviewState(language: Language): InterviewState {
  return {
    answers: { ...newInterviewAnswers(language), apiProvider: KEY_PROVIDERS[0]!.id },
    freeTexts: {},
    step: 0,
    isGoalPicked: false,
    phase: 'idle',
    isBusy: false,
    isDemoOpening: false,
    createdRoot: '',
    loss: null,
    drawnLines: 0,
    copied: 0,
    createError: null,
    openError: null,
    demoError: null,
    importReport: null,
    proposedName: '',
    refusedName: null,
    suggestions: [],
    suggestionState: 'idle',
    accepted: NOTHING_ACCEPTED,
    answered: [],
    hostedConsent: 'unset',
    hostedWrite: 'none',
  };
}

/** From here on the universe's name is shown. */
export function showsName({ step }: InterviewState): boolean {
  return step >= UNIVERSE_STEP;
}

export function stepOf({ step }: InterviewState): InterviewStep {
  return INTERVIEW_STEPS[step]!;
}

export function answersOf({ answers, freeTexts }: InterviewState): InterviewAnswers {
  const texts = FREE_TEXT_STEPS.map((step) => freeTexts[step] ?? '');
  return { ...answers, freeText: texts.filter((text) => text.trim() !== '').join('\n') };
}

/** The universe that the answers come to now. */
export function planOf(state: InterviewState): InterviewPlan {
  return applyAcceptedSuggestion(buildInterviewPlan(answersOf(state)), state.accepted);
}

/** The key of what speaks against the name in use, if anything does. */
export function nameErrorOf({ answers, refusedName }: InterviewState): string | null {
  return refusedName?.name === universeNameInUse(answers) ? refusedName.reason : null;
}

export function suggestionKey(suggestion: PlanSuggestion): string {
  return suggestion.kind === 'folder' ? `folder:${suggestion.name}` : `module:${suggestion.id}`;
}

export function openSuggestions({ suggestions, answered }: InterviewState): PlanSuggestion[] {
  return suggestions.filter((suggestion) => !answered.includes(suggestionKey(suggestion)));
}
