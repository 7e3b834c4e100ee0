// What a request says in each of the two protocols that providers speak.

import type { UnknownRecord } from '#base/common/records.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { entryOfTarget, type LlmTarget, THINKING_DISABLED } from '../common/routing.ts';

/** What a request to one model must respect. */
export interface RequestTraits {
  /** The provider refuses a temperature. */
  fixedSampling: boolean;
  tokenParam: 'max_tokens' | 'max_completion_tokens';
  /** A stream reports its usage only when asked. */
  includeUsage: boolean;
  maxOutput: number;
  /** What switches thinking off in the Anthropic protocol; absent: nothing does. */
  thinkingOff?: UnknownRecord | undefined;
  thinkingAlwaysOff: boolean;
}

/** The plain request, which the hosted AI and local servers get. */
export const NEUTRAL_TRAITS: RequestTraits = {
  fixedSampling: false,
  tokenParam: 'max_tokens',
  includeUsage: false,
  maxOutput: Number.POSITIVE_INFINITY,
  thinkingAlwaysOff: false,
};

const MAX_COMPLETION_TOKENS = new Set(['openai', 'kimi', 'grok']);
const INCLUDE_USAGE = new Set(['openai', 'qwen', 'grok', 'kimi', 'gemini']);

/** For models that people typed by hand. */
const FIXED_SAMPLING_RE = new Map([
  ['anthropic', /^claude-(opus-4-[78]|opus-5|sonnet-5|haiku-5|fable|mythos)/],
  ['openai', /^(gpt-5|gpt-6|o\d)/],
  ['kimi', /^kimi-k3/],
]);

export function requestTraits(target: LlmTarget, models: Settings['models']): RequestTraits {
  const { provider, model } = target;
  const entry = entryOfTarget(models, target);
  return {
    fixedSampling: entry?.fixedSampling ?? FIXED_SAMPLING_RE.get(provider)?.test(model) ?? false,
    tokenParam: MAX_COMPLETION_TOKENS.has(provider) ? 'max_completion_tokens' : 'max_tokens',
    includeUsage: INCLUDE_USAGE.has(provider),
    maxOutput: entry?.maxOutput ?? Number.POSITIVE_INFINITY,
    thinkingOff: entry?.thinkingOff,
    thinkingAlwaysOff: entry?.thinkingAlwaysOff === true,
  };
}

/** A message on the wire: plain text, or parts when images go along. */
export interface WireMessage {
  role: string;
  content: string | readonly UnknownRecord[];
}

export interface BodyInput {
  model: string;
  messages: readonly WireMessage[];
  temperature?: number | undefined;
  maxTokens: number;
  stream: boolean;
  /** Asks the model not to think. */
  thinking?: typeof THINKING_DISABLED | undefined;
  /** Written last: they replace fields of the same name. */
  extra?: UnknownRecord | undefined;
}

export function buildOpenAIBody(input: BodyInput, traits: RequestTraits): UnknownRecord {
  const { model, messages, maxTokens, stream, extra } = input;
  const thinking = input.thinking ?? (traits.thinkingAlwaysOff ? THINKING_DISABLED : undefined);
  return {
    model,
    messages,
    ...samplingOf(input, traits),
    [traits.tokenParam]: Math.min(maxTokens, traits.maxOutput),
    stream,
    ...(stream && traits.includeUsage && { stream_options: { include_usage: true } }),
    ...(thinking && { thinking }),
    ...extra,
  };
}

/** `messages` without the system's, whose texts are `system`. */
export function buildAnthropicBody(
  input: BodyInput & { system?: string | readonly UnknownRecord[] | undefined },
  traits: RequestTraits,
): UnknownRecord {
  const { model, system, messages, maxTokens, stream, thinking, extra } = input;
  const isSpared = thinking !== undefined || traits.thinkingAlwaysOff;
  return {
    model,
    ...(system && { system }),
    messages,
    ...samplingOf(input, traits),
    max_tokens: Math.min(maxTokens, traits.maxOutput),
    ...(isSpared && traits.thinkingOff && { thinking: traits.thinkingOff }),
    ...(stream && { stream }),
    ...extra,
  };
}

function samplingOf({ temperature = 0.7 }: BodyInput, { fixedSampling }: RequestTraits) {
  return fixedSampling ? {} : { temperature };
}

/** The system's texts as one, and the conversation without them. */
export function splitSystem<Message extends WireMessage>(messages: readonly Message[]) {
  const system = messages
    .filter(({ role }) => role === 'system')
    .map(({ content }) => (typeof content === 'string' ? content : ''))
    .filter(Boolean)
    .join('\n\n');
  return { system: system || undefined, rest: messages.filter(({ role }) => role !== 'system') };
}
