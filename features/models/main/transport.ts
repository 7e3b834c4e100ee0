// Carries one attempt to its provider and brings back the answer, whole or word by word.

import type { UnknownRecord } from '#base/common/records.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { localModelEndpoint } from '../common/local-endpoint.ts';
import { HOSTED_PROVIDER, LOCAL_PROVIDER } from '../common/profiles.ts';
import type { LlmTarget, THINKING_DISABLED } from '../common/routing.ts';
import type { LlmImage, LlmMessage, LlmModelName } from '../common/types.ts';
import {
  type Answer,
  CUT,
  readAnswer,
  readAnthropicEvent,
  readBrokenAnswer,
  readOpenAIChunk,
  type StreamState,
} from './answers.ts';
import { httpError } from './failures.ts';
import {
  buildAnthropicBody,
  buildOpenAIBody,
  NEUTRAL_TRAITS,
  requestTraits,
  splitSystem,
} from './formats.ts';
import type { HostedAuth, HostedClient } from './hosted.ts';
import { readSse, readWhole, type SendRequest } from './http.ts';
import { withImagesAnthropic, withImagesOpenAI } from './images.ts';
import { createLocalModels, type LocalModels } from './local-models.ts';
import { LlmCallError } from './provider-errors.ts';
import { HOSTED_MAX_OUTPUT, LOCAL_MAX_OUTPUT, type Protocol, type Providers } from './providers.ts';
import { createThoughtFilter, withoutThoughts } from './thoughts.ts';

export interface Attempt {
  target: LlmTarget;
  settings: Settings;
  messages: readonly LlmMessage[];
  temperature?: number | undefined;
  thinking?: typeof THINKING_DISABLED | undefined;
  /** Who asks the hosted AI; its target needs it. */
  auth?: HostedAuth | undefined;
  /** The hosted AI's strong model, in streams only. */
  escalate?: boolean;
  /** One-shot calls only, as are the next two. */
  images?: readonly LlmImage[] | undefined;
  extra?: UnknownRecord | undefined;
  anthropicSystem?: readonly UnknownRecord[] | undefined;
  /** Makes it a stream: gets each piece of text at once, and the answer then holds none. */
  onDelta?: ((delta: string) => void) | undefined;
  /** Ends the request, and with it the model's work. */
  signal?: AbortSignal | undefined;
}

/**
 * What a token may come to, in letters, and the event that brings it: a model that goes on beyond its
 * limit has lost itself, and would fill the memory.
 */
const [LONGEST_TOKEN, LONGEST_EVENT] = [16, 1024];

export type Transport = ReturnType<typeof createTransport>;

export function createTransport(
  providers: Providers,
  hosted: HostedClient,
  send: SendRequest,
  localModels: LocalModels = createLocalModels(() => {}),
) {
  /** The region that last took a provider's key. */
  const regions = new Map<string, string>();

  function protocolOf(provider: string): Protocol {
    return providers[provider]?.protocol ?? 'openai';
  }

  function maxOutputOf(provider: string): number {
    if (provider === LOCAL_PROVIDER) return LOCAL_MAX_OUTPUT;
    return providers[provider]?.maxOutput ?? HOSTED_MAX_OUTPUT;
  }

  async function call(attempt: Attempt): Promise<Answer> {
    assertKeyFitsHeader(attempt.target.key);
    const protocol = protocolOf(attempt.target.provider);
    const isAnthropic = protocol === 'anthropic';
    const response = await (isAnthropic ? askAnthropic(attempt) : askOpenAI(attempt));
    if (!response.ok || !response.body) throw await httpError(response, secretsOf(attempt));
    const { onDelta } = attempt;
    const maxOutput = maxOutputOf(attempt.target.provider);
    const longest = maxOutput * LONGEST_TOKEN;
    if (!onDelta || isOnePiece(response)) {
      const { text: body, isWhole } = await readWhole(response.body);
      const answer = isWhole ? readAnswer(body, protocol) : readBrokenAnswer(body, protocol);
      const all = withoutThoughts(answer.text);
      const text = all.slice(0, longest);
      if (onDelta && text) onDelta(text);
      const stopReason = text === all ? answer.stopReason : CUT;
      return { ...answer, text: onDelta ? '' : text, stopReason };
    }
    const thoughts = createThoughtFilter();
    const state: StreamState = { done: false };
    const read = isAnthropic ? readAnthropicEvent : readOpenAIChunk;
    let left = longest;
    const isSane = await readSse(response.body, maxOutput * LONGEST_EVENT, (payload) => {
      const delta = thoughts.pass(read(payload, state)).slice(0, left);
      if (delta) onDelta(delta);
      left -= delta.length;
      return state.done || left === 0;
    });
    if (!isSane || left === 0) state.stopReason = CUT;
    const rest = thoughts.rest();
    if (rest) onDelta(rest);
    // Some servers say why they stopped, and leave the mark out.
    if (!state.done && !state.stopReason) {
      throw new LlmCallError('stream_without_end', { code: 'provider_error' });
    }
    return { text: '', usage: state.usage, stopReason: state.stopReason };
  }

  async function askOpenAI(attempt: Attempt): Promise<Response> {
    const { target, settings, messages, images, auth, escalate, onDelta, signal } = attempt;
    const isHosted = target.provider === HOSTED_PROVIDER;
    const isPlain = isHosted || target.provider === LOCAL_PROVIDER;
    const bodyFor = (model: string) =>
      buildOpenAIBody(
        {
          ...inputOf(attempt),
          model,
          messages: images?.length ? withImagesOpenAI(messages, images) : messages,
          ...(isHosted && escalate && onDelta && { extra: { escalate } }),
        },
        isPlain ? NEUTRAL_TRAITS : requestTraits(target, settings.models),
      );
    const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${target.key}` };
    const postTo = (model: string) => ({
      method: 'POST',
      headers,
      body: JSON.stringify(bodyFor(model)),
      signal: signal ?? null,
    });
    if (target.provider === LOCAL_PROVIDER) {
      const endpoint = localModelEndpoint(settings.qwenLocal.url);
      return localModels.ask(settings.qwenLocal, target.model, {
        ask: (model) => send(`${endpoint}/chat/completions`, postTo(model)),
        list: () => send(`${endpoint}/models`, { signal: signal ?? null }),
      });
    }
    const post = postTo(target.model);
    if (auth && isHosted) return hosted.request('/chat/completions', post, auth);
    return postToRegions(target.provider, post);
  }

  /** A refused key is tried in the provider's other region, which is then asked first. */
  async function postToRegions(provider: string, post: RequestInit): Promise<Response> {
    const bases = providers[provider]?.bases ?? [];
    const known = regions.get(provider);
    const candidates = known ? [known, ...bases.filter((base) => base !== known)] : [...bases];
    for (const [at, base] of candidates.entries()) {
      const response = await send(`${base}/chat/completions`, post);
      const isRefused = response.status === 401 || response.status === 403;
      if (isRefused && at < candidates.length - 1) {
        void response.body?.cancel();
        continue;
      }
      if (response.ok && candidates.length > 1) regions.set(provider, base);
      return response;
    }
    throw new Error(`unknown provider: ${provider}`);
  }

  async function askAnthropic(attempt: Attempt): Promise<Response> {
    const { target, settings, messages, images, anthropicSystem, signal } = attempt;
    const { system, rest } = splitSystem(messages);
    const body = buildAnthropicBody(
      {
        ...inputOf(attempt),
        system: anthropicSystem ?? system,
        messages: images?.length ? withImagesAnthropic(rest, images) : rest,
      },
      requestTraits(target, settings.models),
    );
    return send(`${providers[target.provider]?.bases[0]}/messages`, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        'x-api-key': target.key,
        'anthropic-version': '2023-06-01',
      },
      body: JSON.stringify(body),
      signal: signal ?? null,
    });
  }

  function inputOf({ target, temperature, thinking, extra, onDelta }: Attempt) {
    const maxTokens = maxOutputOf(target.provider);
    const stream = onDelta !== undefined;
    return { model: target.model, temperature, thinking, extra, maxTokens, stream };
  }

  return {
    call,
    protocolOf,
    /** Who really answers: a local server may have another model than the usual one. */
    nameOf({ provider, model }: LlmModelName, { qwenLocal }: Settings): LlmModelName {
      const isLocal = provider === LOCAL_PROVIDER;
      return { provider, model: isLocal ? localModels.modelOf(qwenLocal, model) : model };
    },
    /** In tokens: what every attempt may use, whatever its caller asked. */
    maxOutputOf,
    isCallable(provider: string): boolean {
      const isPlain = provider === HOSTED_PROVIDER || provider === LOCAL_PROVIDER;
      return isPlain || Object.hasOwn(providers, provider);
    },
  };
}

/** Typed or pasted badly, a key is refused here already: the request would not even leave. */
function assertKeyFitsHeader(key: string): void {
  try {
    new Headers({ key });
  } catch {
    throw new LlmCallError('key_with_odd_character', { code: 'auth_failed' });
  }
}

/** Some answer at once although a stream was asked, others with an error or a web page. */
function isOnePiece({ headers }: Response): boolean {
  return /json|html/.test(headers.get('Content-Type') ?? '');
}

/** What an attempt sends that no page and no log may see. */
export function secretsOf({ target, auth }: Pick<Attempt, 'target' | 'auth'>): string[] {
  return [target.key, auth?.bearer ?? '', auth?.credential ?? ''];
}
