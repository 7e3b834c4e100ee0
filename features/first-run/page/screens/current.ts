// Which screen stands for what the interview is at.

import { type InterviewState, stepOf } from '../interview/state.ts';
import { renderArchetypeStep } from './archetype.ts';
import { renderBuildStep } from './build.ts';
import { renderEssentials } from './essentials.ts';
import { renderNoteFormStep } from './note-form.ts';
import type { ScreenView } from './parts.ts';
import { renderProposalStep } from './proposal.ts';
import { renderChoiceStep } from './question.ts';
import { renderUniverseStep } from './universe.ts';
import { renderWelcome } from './welcome.ts';

const SCREENS = {
  welcome: renderWelcome,
  essentials: renderEssentials,
  context: (view: ScreenView) => renderChoiceStep('context', view),
  goal: (view: ScreenView) => renderChoiceStep('goal', view),
  domains: (view: ScreenView) => renderChoiceStep('domains', view),
  sources: (view: ScreenView) => renderChoiceStep('sources', view),
  archetype: renderArchetypeStep,
  noteform: renderNoteFormStep,
  topics: (view: ScreenView) => renderChoiceStep('topics', view),
  pains: (view: ScreenView) => renderChoiceStep('pains', view),
  universe: renderUniverseStep,
  proposition: renderProposalStep,
  build: renderBuildStep,
};

export type ScreenName = keyof typeof SCREENS;

export function screenOf(state: InterviewState): ScreenName {
  if (state.phase !== 'idle') return 'build';
  const step = stepOf(state);
  return step === 'proposal' ? 'proposition' : step;
}

export function renderCurrentStep(view: ScreenView): string {
  return SCREENS[screenOf(view.state)](view);
}
