// What a turn tells while it goes on.

import type { ToolCall, ToolOutcome } from '#features/commands/common/tool-records.ts';

/** `index` pairs a call with its outcome: each call of a turn has its own. */
export type TurnEvent =
  | { type: 'tool-call'; index: number; call: ToolCall }
  | { type: 'tool-outcome'; index: number; call: ToolCall; outcome: ToolOutcome }
  | { type: 'answer-start' }
  /** An answer is being completed; `rewrite` begins it anew. */
  | { type: 'answer-complete'; mode: string; items: readonly string[]; fixes?: readonly string[] };

/** How hard a turn thinks. What was streamed before `escalate` or `reanswer` is superseded. */
export type EffortEvent =
  /** `eta` in seconds. */
  | { type: 'level'; announce: boolean; eta?: number }
  | { type: 'strong' }
  | { type: 'escalate' }
  | { type: 'reanswer' };
