// Asks a model for a text that is worked with, not shown as it comes.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  LLM_BRIDGE_UNAVAILABLE,
  LLM_NO_AI_CHOICE,
  LLM_NO_API_KEY,
  LLM_QUOTA_EXCEEDED,
} from '#features/models/common/results.ts';
import type { LlmCompleteResult, LlmFailure, LlmTier } from '#features/models/common/types.ts';
import { toastQuotaExceeded } from '#features/models/page/quota-message.ts';
import { recordLlmUsage } from '#features/models/page/token-budget.ts';

/** With these answers nobody can be asked any more: the next call would end the same way. */
const GONE_CODES: readonly string[] = [
  ...[LLM_BRIDGE_UNAVAILABLE, LLM_NO_AI_CHOICE, LLM_NO_API_KEY, LLM_QUOTA_EXCEEDED],
  ...['auth_failed', 'model_unavailable'],
];

/** Whether a run still finds somebody to ask. */
export type Reach = ReturnType<typeof createReach>;

export function createReach() {
  let reason: LlmFailure | undefined;
  return {
    isLost: () => reason !== undefined,
    heard(failure: LlmFailure): void {
      if (GONE_CODES.includes(failure.code ?? '')) reason ??= failure;
    },
    /** For a run that goes on without: nothing else would tell. */
    tellLimit(): void {
      if (reason?.code === LLM_QUOTA_EXCEEDED) toastQuotaExceeded(reason);
    },
  };
}

export interface Prompt {
  system: string;
  user: string;
}

/** Rejects only when nobody can be asked at all. */
export async function askModel(
  tier: LlmTier,
  { system, user }: Prompt,
  options: { temperature?: number; maxTokens?: number } = {},
): Promise<LlmCompleteResult> {
  const complete = getOrvane()?.llm?.complete;
  if (!complete) throw new Error('IPC unavailable');
  const result = await complete({
    origin: 'user',
    tier,
    ...options,
    messages: [
      { role: 'system', content: system },
      { role: 'user', content: user },
    ],
  });
  recordLlmUsage(result, tier);
  return result;
}

/** The whole answer; nothing when the model failed or stopped half-way, or nobody can be asked. */
export async function askForText(reach: Reach, prompt: Prompt): Promise<string> {
  if (reach.isLost()) return '';
  const result = await askModel('synthesis', prompt);
  if (!result.ok) reach.heard(result);
  return result.ok && !result.code ? result.text : '';
}
