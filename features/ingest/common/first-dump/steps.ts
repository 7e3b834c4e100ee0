// How far a first text has come, in the five steps that newcomers see.

import type { IngestPhase, IngestProgress } from '../progress.ts';

export const DUMP_STEPS = ['read', 'notes', 'questions', 'links', 'diagram'] as const;
export type DumpStep = (typeof DUMP_STEPS)[number];

export interface StepState {
  status: 'pending' | 'active' | 'done' | 'skipped' | 'failed';
  current?: number | undefined;
  total?: number | undefined;
}

export type StepStates = Readonly<Record<DumpStep, StepState>>;

const STEP_OF_PHASE: Partial<Record<IngestPhase, DumpStep>> = {
  parsing: 'read',
  chunking: 'read',
  atomizing: 'notes',
  writing: 'notes',
  'generating-cards': 'questions',
  'linking-notes': 'links',
  'detecting-tensions': 'links',
};

export const FIRST_STEPS: StepStates = {
  read: { status: 'active' },
  notes: { status: 'pending' },
  questions: { status: 'pending' },
  links: { status: 'pending' },
  diagram: { status: 'pending' },
};

/** What is over does not begin again, and nothing waits behind a later step. */
export function withStep(steps: StepStates, step: DumpStep, state: StepState): StepStates {
  const isOver = !['pending', 'active'].includes(steps[step].status);
  if (isOver && state.status === 'active') return steps;
  const next = { ...steps, [step]: state };
  if (state.status !== 'active' && state.status !== 'done') return next;
  for (const earlier of DUMP_STEPS.slice(0, DUMP_STEPS.indexOf(step))) {
    if (['pending', 'active'].includes(next[earlier].status)) next[earlier] = { status: 'done' };
  }
  return next;
}

/** A run goes back and forth between its phases; the steps only go on. */
export function followIngest(steps: StepStates, progress: IngestProgress): StepStates {
  const step = STEP_OF_PHASE[progress.phase];
  if (!step) return steps;
  const { current, total } = progress;
  return withStep(steps, step, { status: 'active', current, total });
}
