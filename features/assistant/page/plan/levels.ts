// How much a turn may spend, from a reflex to the strongest model.

export type EffortLevel = (typeof EFFORT_LEVELS)[number];

export const EFFORT_LEVELS = ['E0', 'E1', 'E2', 'E3', 'E4', 'E5'] as const;

interface LevelCaps {
  /** Calls of a model, of which one may complete the answer. */
  llmCalls: number;
  /** Calls of tools that the model may choose. */
  toolCalls: number;
  /** How many tools a small model can choose among. */
  toolsOffered: number;
  /** Notes that are read before an answer from the vault. */
  minReads: number;
  timeoutMs: number;
}

const NO_CAP = Number.POSITIVE_INFINITY;

export const EFFORT_LEVEL_CAPS: Readonly<Record<EffortLevel, LevelCaps>> = {
  E0: { llmCalls: 0, toolCalls: 0, toolsOffered: 0, minReads: 0, timeoutMs: 2000 },
  E1: { llmCalls: 1, toolCalls: 0, toolsOffered: 0, minReads: 0, timeoutMs: 20_000 },
  E2: { llmCalls: 2, toolCalls: 1, toolsOffered: 2, minReads: 0, timeoutMs: 25_000 },
  E3: { llmCalls: 4, toolCalls: 3, toolsOffered: 4, minReads: 3, timeoutMs: 45_000 },
  E4: { llmCalls: 8, toolCalls: 6, toolsOffered: NO_CAP, minReads: 3, timeoutMs: 90_000 },
  E5: { llmCalls: 1, toolCalls: 0, toolsOffered: NO_CAP, minReads: 0, timeoutMs: 120_000 },
};

export const DEFAULT_EFFORT_CEILING: EffortLevel = 'E4';

export function effortIndex(level: EffortLevel): number {
  return EFFORT_LEVELS.indexOf(level);
}

/** What a turn does first: `direct` answers at once, `write-one` prepares one change. */
export type TurnPlan = keyof typeof PLAN_EFFORT;

export const PLAN_EFFORT = {
  direct: 'E1',
  lookup: 'E2',
  definition: 'E2',
  summarize: 'E2',
  compare: 'E2',
  recent: 'E2',
  'write-one': 'E2',
  'short-loop': 'E3',
  'full-loop': 'E4',
  'web-research': 'E4',
} as const satisfies Record<string, EffortLevel>;

const LEVEL_PLANS: Readonly<Record<EffortLevel, TurnPlan>> = {
  E0: 'direct',
  E1: 'direct',
  E2: 'lookup',
  E3: 'short-loop',
  E4: 'full-loop',
  E5: 'full-loop',
};

/** For a turn that came to a level without a decision of its own. */
export function planForLevel(level: EffortLevel): TurnPlan {
  return LEVEL_PLANS[level];
}
