// What an answer means in each of the two protocols that providers speak, and whether it is whole.

import { parseJson } from '#base/common/parse-json.ts';
import { isRecord, recordOf, type UnknownRecord } from '#base/common/records.ts';
import type { Shortfall } from '../common/types.ts';
import {
  codeForProviderError,
  httpErrorDetail,
  LlmCallError,
  providerErrorOf,
} from './provider-errors.ts';
import type { Protocol } from './providers.ts';

export interface Answer {
  text: string;
  usage?: UnknownRecord | undefined;
  stopReason?: string | undefined;
}

/** Reads an answer that came in one piece; throws when it is none. */
export function readAnswer(text: string, protocol: Protocol): Answer {
  const body = parseJson(text);
  const { error } = recordOf(Array.isArray(body) ? body[0] : body);
  if (error) throw reportedError(body);
  // The parser's own words would quote the answer, in the log as well.
  if (!isRecord(body)) throw new LlmCallError('unreadable', { code: 'not_an_answer' });
  return protocol === 'anthropic' ? readAnthropicAnswer(body) : readOpenAIAnswer(body);
}

/** The stop reason of an answer that we cut ourselves. */
export const CUT = 'length';

/** The text at the start of an answer that was left before its end. */
export function readBrokenAnswer(body: string, protocol: Protocol): Answer {
  const key = protocol === 'anthropic' ? 'text' : 'content';
  const from = new RegExp(`"${key}"\\s*:\\s*"`).exec(body);
  const [begun = ''] = from ? body.slice(from.index + from[0].length).split(/(?<!\\)"/, 1) : [];
  const text = parseJson(`"${begun.replace(/\\(?:u[\da-f]{0,3})?$/i, '')}"`);
  return { text: textOr(text, ''), stopReason: CUT };
}

function readOpenAIAnswer({ choices, usage }: UnknownRecord): Answer {
  const { message, finish_reason } = firstChoice(choices);
  return {
    text: textOr(recordOf(message).content, ''),
    usage: recordOrNone(usage),
    stopReason: stopReasonOf(finish_reason),
  };
}

function readAnthropicAnswer({ content, usage, stop_reason }: UnknownRecord): Answer {
  const blocks = Array.isArray(content) ? content.map(recordOf) : [];
  return {
    text: blocks.map(({ type, text }) => (type === 'text' ? textOr(text, '') : '')).join(''),
    usage: recordOrNone(usage),
    stopReason: stopReasonOf(stop_reason),
  };
}

/** What a stream has said of itself so far. */
export interface StreamState {
  /** Its end mark came. Without one, and without a stop reason, the answer was cut off. */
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
  const { error, usage, choices, ...others } = recordOf(parseJson(payload));
  if (error) throw reportedError({ error, ...others });
  state.usage = recordOrNone(usage) ?? state.usage;
  const { delta, finish_reason } = firstChoice(choices);
  state.stopReason = stopReasonOf(finish_reason) ?? state.stopReason;
  return textOr(recordOf(delta).content, '');
};

export const readAnthropicEvent: ReadChunk = (payload, state) => {
  const event = recordOf(parseJson(payload));
  const { delta, message, usage } = event;
  switch (event.type) {
    case 'error':
      throw reportedError(event);
    case 'message_start':
      state.usage = recordOrNone(recordOf(message).usage);
      return '';
    case 'content_block_delta':
      return recordOf(delta).type === 'text_delta' ? textOr(recordOf(delta).text, '') : '';
    case 'message_delta':
      // Cumulative, but some fields stand only in the first event.
      if (recordOrNone(usage)) state.usage = { ...state.usage, ...recordOf(usage) };
      state.stopReason = stopReasonOf(recordOf(delta).stop_reason) ?? state.stopReason;
      return '';
    case 'message_stop':
      state.done = true;
      return '';
    default:
      return '';
  }
};

/** An error that came where an answer should have been, or in the middle of one. */
function reportedError(body: unknown): LlmCallError {
  const { type, message = 'erreur du fournisseur en cours de flux' } = providerErrorOf(body) ?? {};
  const failure = { code: codeForProviderError(type), ...httpErrorDetail(0, body) };
  return new LlmCallError(`${type ?? 'error'}: ${message}`, failure);
}

const INTERRUPTED = ['network_error', 'insufficient_system_resource'];
const WITHHELD = ['refusal', 'content_filter', 'sensitive'];
const AT_THE_CAP = ['length', 'max_tokens', 'model_context_window_exceeded'];

/** Throws when the provider itself broke the answer off. */
function stopReasonOf(reason: unknown): string | undefined {
  if (typeof reason !== 'string' || reason === '') return undefined;
  if (!INTERRUPTED.includes(reason)) return reason;
  throw new LlmCallError(`${reason}: le fournisseur a interrompu la génération`, {
    code: 'provider_error',
    providerType: reason,
  });
}

/** Why an answer with text is not the whole one; undefined when it is. */
export function cutReason(stopReason = ''): Shortfall | undefined {
  if (WITHHELD.includes(stopReason)) return 'refused';
  return AT_THE_CAP.includes(stopReason) ? 'truncated' : undefined;
}

/** Why an answer holds no text. */
export function emptyReason(
  usage: UnknownRecord | undefined,
  stopReason: string | undefined,
  maxTokens: number,
): Shortfall {
  const cut = cutReason(stopReason);
  if (cut === 'refused') return cut;
  const { completion_tokens, output_tokens } = recordOf(usage);
  const written = numberOr(completion_tokens, numberOr(output_tokens, 0));
  const isSpent = written >= maxTokens || cut === 'truncated';
  if (reasoningTokens(usage) > 0 && isSpent) return 'reasoning_exhausted';
  return 'empty_response';
}

/** Tokens that went into thinking, as either protocol counts them. */
export function reasoningTokens(usage: UnknownRecord | undefined): number {
  const { completion_tokens_details, output_tokens_details } = recordOf(usage);
  return numberOr(
    recordOf(completion_tokens_details).reasoning_tokens,
    numberOr(recordOf(output_tokens_details).thinking_tokens, 0),
  );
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
