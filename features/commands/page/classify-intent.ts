// What a question in the command bar asks for, in one word of a model.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  LLM_NO_AI_CHOICE,
  LLM_NO_API_KEY,
  llmCodeOfMessage,
} from '#features/models/common/results.ts';
import { recordLlmUsage } from '#features/models/page/token-budget.ts';
import { asksForSynthesis, hasIntentCue, type Intent, NeedsModelError } from './intents.ts';

const INTENTS = ['search', 'synthesize', 'capture', 'schedule', 'decide', 'tension'] as const;

export type IntentName = (typeof INTENTS)[number];

const SYSTEM = `You are a single-word classifier. Read the user query and answer with EXACTLY ONE of these keywords, lowercase, no punctuation, no quotes: ${INTENTS.join(', ')}.`;

/**
 * Null when the text asks for nothing of what is `served`. Without a model only who asks for a synthesis
 * needs to hear of it.
 */
export async function classifyCommandIntent(
  text: string,
  served: readonly IntentName[] = INTENTS,
): Promise<Intent | null> {
  const complete = getOrvane()?.llm?.complete;
  if (!complete || !hasIntentCue(text)) return null;
  const answer = await complete({
    origin: 'user',
    tier: 'quick',
    maxTokens: 50,
    messages: [
      { role: 'system', content: SYSTEM },
      { role: 'user', content: text },
    ],
  }).catch((error) => ({ ok: false as const, code: llmCodeOfMessage(String(error)) }));
  if (!answer.ok) {
    if (answer.code === LLM_NO_API_KEY || answer.code === LLM_NO_AI_CHOICE) {
      if (asksForSynthesis(text)) throw new NeedsModelError();
      return null;
    }
    throw new Error('INTENT_CLASSIFICATION_FAILED');
  }
  recordLlmUsage(answer, 'quick');
  const intent = intentIn(answer.text);
  return intent && served.includes(intent) ? { intent, payload: text } : null;
}

function intentIn(reply: string): IntentName | undefined {
  const word = reply
    .toLowerCase()
    .replace(/```(?:json)?|[`'"{}]/g, '')
    .trim();
  return (
    INTENTS.find((intent) => word === intent) ??
    INTENTS.find((intent) => word.startsWith(intent)) ??
    INTENTS.find((intent) => word.includes(intent))
  );
}
