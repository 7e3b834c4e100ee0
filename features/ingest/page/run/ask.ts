// Asks a model for a text that is worked with, not shown as it comes.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { LlmCompleteResult, LlmTier } from '#features/models/common/types.ts';
import { recordLlmUsage } from '#features/models/page/token-budget.ts';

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

/** The whole answer; nothing when the model failed or stopped half-way. */
export async function askForText(
  tier: LlmTier,
  prompt: Prompt,
  temperature?: number,
): Promise<string> {
  const options = temperature === undefined ? {} : { temperature };
  const result = await askModel(tier, prompt, options);
  return result.ok && !result.code ? result.text : '';
}
