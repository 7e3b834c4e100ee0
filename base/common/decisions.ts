// What the application decided for its user, written so that one can see later whether it was right.

import { recordOf, type UnknownRecord } from './records.ts';

/** By the name of its setting, the task that a record names. */
const DECISION_TASKS = {
  route: 'kivo-router',
  captureDest: 'capture-dest',
  linkAccept: 'link-accept',
  actionRisk: 'action-risk',
  answerCheck: 'answer-check',
  noteScope: 'note-scope',
  effort: 'kivo-effort',
  difficulty: 'kivo-difficulty',
} as const;

export type DecisionTaskName = keyof typeof DECISION_TASKS;
export type DecisionTask = (typeof DECISION_TASKS)[DecisionTaskName];
/** In `shadow` a decision is written down, and nothing is done about it. */
export type DecisionMode = 'auto' | 'shadow';

export interface Decision {
  task: DecisionTask;
  /** Who decided, with its version. */
  engine: string;
  choice: string;
  /** How sure the engine is. */
  p: number;
  /** How sure it has to be. */
  threshold: number;
  /** Choices that may be acted on. Defaults to all. */
  admissible?: readonly string[];
  /** Defaults to `auto`. */
  mode?: DecisionMode;
  meta?: UnknownRecord;
  /** Defaults to a new one. */
  id?: string;
}

export interface DecisionRecord {
  v: 1;
  id: string;
  /** Milliseconds since 1970, as `verdictTs`. */
  ts: number;
  task: DecisionTask;
  engine: string;
  choice: string;
  p: number;
  threshold: number;
  /** True when the choice is acted on. */
  accepted: boolean;
  meta?: UnknownRecord;
  mode?: 'shadow';
  /** In shadow mode: whether the choice would have been accepted. */
  eligible?: boolean;
  /** What was done in the end, by whatever decided. */
  outcome?: string;
  /** What became of it; null until somebody knows. */
  verdict: string | null;
  verdictTs?: number;
}

export function buildDecisionRecord(decision: Decision, now: number): DecisionRecord {
  const { task, engine, choice, p, threshold, admissible, mode, meta, id } = decision;
  const isAdmissible = admissible?.includes(choice) ?? true;
  const eligible = Number.isFinite(p) && p >= threshold && isAdmissible;
  const isShadow = mode === 'shadow';
  return {
    v: 1,
    id: id ?? newDecisionId(),
    ts: now,
    task,
    engine,
    choice,
    p,
    threshold,
    accepted: eligible && !isShadow,
    ...(meta && { meta }),
    ...(isShadow && { mode: 'shadow', eligible }),
    verdict: null,
  };
}

/** From the settings: `kivo.decide.<name>.mode`, where only "auto" is not shadow. */
export function decisionModes(settings: unknown): Record<DecisionTaskName, DecisionMode> {
  const decide = recordOf(recordOf(recordOf(settings).kivo).decide);
  const names = Object.keys(DECISION_TASKS) as DecisionTaskName[];
  const modes = names.map((name) => [
    name,
    recordOf(decide[name]).mode === 'auto' ? 'auto' : 'shadow',
  ]);
  return Object.fromEntries(modes) as Record<DecisionTaskName, DecisionMode>;
}

function newDecisionId(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(8));
  return `d_${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
}
