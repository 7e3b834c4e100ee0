// The steps of a web research, and how far it is in them.

export type StepStatus = 'pending' | 'active' | 'done' | 'skipped' | 'error';

export const RESEARCH_STEPS = [
  ...(['plan', 'queries', 'explore', 'extract', 'evidence', 'synth', 'verify'] as const),
];
export type ResearchStepName = (typeof RESEARCH_STEPS)[number];
export type StepStatuses = Readonly<Record<ResearchStepName, StepStatus>>;

/** What people see of the steps. */
export const PANEL_PHASES = ['plan', 'queries', 'explore', 'extract', 'synth'] as const;
export type PanelPhase = (typeof PANEL_PHASES)[number];

export const PENDING_STEPS = Object.fromEntries(
  RESEARCH_STEPS.map((step) => [step, 'pending']),
) as StepStatuses;

/** Pages are still being opened while others are taken apart and weighed. */
export function advanceStep(steps: StepStatuses, step: ResearchStepName): StepStatuses {
  if (steps[step] === 'active') return steps;
  const reached = step === 'extract' || step === 'evidence' ? 'explore' : step;
  const next = { ...steps };
  for (const earlier of RESEARCH_STEPS.slice(0, RESEARCH_STEPS.indexOf(reached))) {
    if (next[earlier] === 'active') next[earlier] = 'done';
  }
  if (next[step] === 'pending') next[step] = 'active';
  return next;
}

export function finishSteps(steps: StepStatuses, hasFailed: boolean): StepStatuses {
  const next = { ...steps };
  for (const step of RESEARCH_STEPS) {
    if (next[step] === 'active') next[step] = hasFailed ? 'error' : 'done';
    else if (next[step] === 'pending') next[step] = 'skipped';
  }
  return next;
}

export function panelPhaseStatuses(steps: StepStatuses): Record<PanelPhase, StepStatus> {
  const { plan, queries, explore, extract, evidence, synth, verify } = steps;
  return {
    plan,
    queries,
    explore,
    extract: mergeStepStatus(extract, evidence),
    synth: mergeStepStatus(synth, verify),
  };
}

function mergeStepStatus(...statuses: StepStatus[]): StepStatus {
  const telling = ['active', 'error', 'done', 'skipped'] as const;
  return telling.find((status) => statuses.includes(status)) ?? 'pending';
}
