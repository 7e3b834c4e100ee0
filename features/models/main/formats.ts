// The two protocols that providers speak: what a request says, and what an answer means.

import { recordOf, type UnknownRecord } from '#base/common/records.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { entryOfTarget, type LlmTarget, THINKING_DISABLED } from '../common/routing.ts';
import type { EmptyReason } from '../common/types.ts';
import { codeForProviderError, LlmCallError, providerErrorOf } from './provider-errors.ts';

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

/** What a whole answer says. */
export interface Answer {
  text: string;
  usage?: UnknownRecord | undefined;
  stopReason?: string | undefined;
}

export function readOpenAIAnswer(body: unknown): Answer {
  const { choices, usage } = recordOf(body);
  const { message, finish_reason } = firstChoice(choices);
  return {
    text: textOr(recordOf(message).content, ''),
    usage: recordOrNone(usage),
    stopReason: textOr(finish_reason, undefined),
  };
}

export function readAnthropicAnswer(body: unknown): Answer {
  const { content, usage, stop_reason } = recordOf(body);
  const blocks = Array.isArray(content) ? content.map(recordOf) : [];
  return {
    text: blocks.map(({ type, text }) => (type === 'text' ? textOr(text, '') : '')).join(''),
    usage: recordOrNone(usage),
    stopReason: textOr(stop_reason, undefined),
  };
}

/** What a stream has said of itself so far. */
export interface StreamState {
  done: boolean;
  usage?: UnknownRecord | undefined;
  stopReason?: string | undefined;
}

/** The text that one `data:` payload adds, and what it tells of the stream, kept in `state`. */
export type ReadChunk = (payload: string, state: StreamState) => string;

export const readOpenAIChunk: ReadChunk = (payload, state) => {
  if (payload === '[DONE]') {
    state.done = true;
    return '';
  }
  const { error, usage, choices } = parsed(payload);
  if (error) throw streamError({ error });
  state.usage = recordOrNone(usage) ?? state.usage;
  const { delta, finish_reason } = firstChoice(choices);
  state.stopReason = textOr(finish_reason, undefined) ?? state.stopReason;
  if (finish_reason === 'network_error') {
    throw new LlmCallError('network_error: le fournisseur a interrompu la génération', {
      code: 'provider_error',
      providerType: 'network_error',
    });
  }
  return textOr(recordOf(delta).content, '');
};

export const readAnthropicEvent: ReadChunk = (payload, state) => {
  const event = parsed(payload);
  const { delta, message, usage } = event;
  switch (event.type) {
    case 'error':
      throw streamError(event);
    case 'message_start':
      state.usage = recordOrNone(recordOf(message).usage);
      return '';
    case 'content_block_delta':
      return recordOf(delta).type === 'text_delta' ? textOr(recordOf(delta).text, '') : '';
    case 'message_delta':
      // Cumulative, but some fields stand only in the first event.
      if (recordOrNone(usage)) state.usage = { ...state.usage, ...recordOf(usage) };
      state.stopReason = textOr(recordOf(delta).stop_reason, undefined) ?? state.stopReason;
      return '';
    case 'message_stop':
      state.done = true;
      return '';
    default:
      return '';
  }
};

function streamError(body: UnknownRecord): LlmCallError {
  const { type, message = 'erreur du fournisseur en cours de flux' } = providerErrorOf(body) ?? {};
  const code = codeForProviderError(type);
  return new LlmCallError(
    `${type ?? 'error'}: ${message}`,
    type ? { code, providerType: type } : { code },
  );
}

/** Tokens that went into thinking, as either protocol counts them. */
export function reasoningTokens(usage: UnknownRecord | undefined): number {
  const { completion_tokens_details, output_tokens_details } = recordOf(usage);
  return numberOr(
    recordOf(completion_tokens_details).reasoning_tokens,
    numberOr(recordOf(output_tokens_details).thinking_tokens, 0),
  );
}

/** Why an answer holds no text. */
export function emptyReason(
  usage: UnknownRecord | undefined,
  stopReason: string | undefined,
  maxTokens: number,
): EmptyReason {
  if (['refusal', 'content_filter', 'sensitive'].includes(stopReason ?? '')) return 'refused';
  const { completion_tokens, output_tokens } = recordOf(usage);
  const written = numberOr(completion_tokens, numberOr(output_tokens, 0));
  const isSpent = written >= maxTokens || stopReason === 'max_tokens';
  return reasoningTokens(usage) > 0 && isSpent ? 'reasoning_exhausted' : 'empty_response';
}

/** A line that is no JSON says nothing. */
function parsed(payload: string): UnknownRecord {
  try {
    return recordOf(JSON.parse(payload));
  } catch {
    return {};
  }
}

function firstChoice(choices: unknown): UnknownRecord {
  return recordOf(Array.isArray(choices) ? choices[0] : undefined);
}

function recordOrNone(value: unknown): UnknownRecord | undefined {
  return typeof value === 'object' && value !== null ? recordOf(value) : undefined;
}

function textOr<Other>(value: unknown, other: Other): string | Other {
  return typeof value === 'string' && value ? value : other;
}

function numberOr(value: unknown, other: number): number {
  return typeof value === 'number' ? value : other;
}
