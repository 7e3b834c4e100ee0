// What the interview asks of the window it stands in, and what its own parts share.

import type { UniverseCandidate } from '#contract/channels/universe.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { HostedAiState } from '#features/models/common/types.ts';
import type { InterviewAnswers, InterviewStep } from '../answers.ts';
import type { Loss } from '../build.ts';
import type { InterviewPlan, PlanSuggestion } from '../plan/types.ts';
import type { Changes } from './flow.ts';
import type { ImportReport, InterviewState } from './state.ts';

/** What is left out is not offered. Those that make or open a universe reject with an `InterviewError`. */
export interface InterviewOptions {
  /** To begin with. Defaults to French. */
  language?: Language;
  /** The steps before it are known already; one can go back to them. Defaults to the first. */
  beginAt?: InterviewStep;
  onCreate?(
    plan: InterviewPlan,
    answers: InterviewAnswers,
  ): Promise<{ root: string; name: string; loss?: Loss }>;
  onOpen?(root: string): Promise<void>;
  onExploreDemo?(language: Language): Promise<void>;
  suggest?(
    text: string,
    plan: InterviewPlan,
    answers: InterviewAnswers,
  ): Promise<PlanSuggestion[] | null>;
  /** The same name, or one like it that no universe has yet. */
  freeName?(wanted: string): Promise<string>;
  checkName?(name: string): Promise<UniverseCandidate | null>;
  /** Where universes are made; empty while that is unknown. */
  universesDir?: string;
  pickImportFolder?(language: Language): Promise<{ path: string; name: string } | null>;
  /** Tells the share of notes that are copied, from 0 to 1. Answers what unsubscribes. */
  onCopied?(listener: (share: number) => void): () => void;
  inspectImportFolder?(path: string): Promise<Omit<ImportReport, 'name'>>;
  /** Takes the place of skipping. */
  onCancel?(): void;
  setHostedAi?(consent: 'granted' | 'denied'): Promise<void>;
  readHostedAi?(): Promise<HostedAiState['consent']>;
}

export interface Interview {
  readonly options: InterviewOptions;
  readonly dom: HTMLElement;
  readonly state: InterviewState;
  /** Ends when this opening does: an answer that comes later belongs to nobody. */
  readonly signal: AbortSignal;
  /** Shows what has changed. */
  update(changes: Changes): void;
  close(): void;
}
