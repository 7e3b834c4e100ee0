// What a page asks of a model, looked at before anything is done with it.

import { isRecord, recordOf, type UnknownRecord } from '#base/common/records.ts';
import type { LlmImage, LlmMessage, ProfileChoice, StructuredRequest } from '../common/types.ts';
import { type CallOrigin, normalizeOrigin } from './consent.ts';
import { parseLlmImages } from './images.ts';

export interface CheckedRequest {
  tier: string;
  messages: LlmMessage[];
  temperature?: number | undefined;
  modelId?: string | undefined;
  origin: CallOrigin;
  escalate: boolean;
  images?: LlmImage[] | undefined;
  structured?: StructuredRequest | undefined;
  allowReasoning: boolean;
  /** The caller wants no thinking. */
  reasoningOff: boolean;
  identity?: boolean | undefined;
  profile?: ProfileChoice | undefined;
}

/** Streams carry neither images nor a fixed shape. */
export function checkRequest(sent: unknown, { stream }: { stream: boolean }): CheckedRequest {
  const { tier, messages, temperature, modelId, identity, profile, images, structured, ...flags } =
    recordOf(sent);
  return {
    tier: typeof tier === 'string' && tier ? tier : 'quick',
    messages: checkMessages(messages),
    temperature: Number.isFinite(temperature) ? (temperature as number) : undefined,
    modelId: modelId ? String(modelId) : undefined,
    origin: normalizeOrigin(flags.origin),
    escalate: Boolean(flags.escalate),
    images: stream || images === undefined ? undefined : parseLlmImages(images),
    structured: stream || !structured ? undefined : checkStructured(structured),
    allowReasoning: flags.allowReasoning === true,
    reasoningOff: flags.reasoning === 'off',
    identity: typeof identity === 'boolean' ? identity : undefined,
    profile: isRecord(profile) ? checkProfile(profile) : undefined,
  };
}

function checkMessages(messages: unknown): LlmMessage[] {
  const isList = Array.isArray(messages) && messages.length > 0 && messages.every(isMessage);
  if (!isList) throw new Error('invalid messages');
  return messages.map(({ role, content }) => ({ role, content }));
}

function isMessage(value: unknown): value is LlmMessage {
  const { role, content } = recordOf(value);
  return ['system', 'user', 'assistant'].includes(role as string) && typeof content === 'string';
}

function checkProfile({ request, domains }: UnknownRecord): ProfileChoice {
  const named = Array.isArray(domains) ? domains.filter((name) => typeof name === 'string') : [];
  return { request: typeof request === 'string' ? request : '', domains: named };
}

function checkStructured(value: unknown): StructuredRequest {
  const { name, schema, fewShot } = recordOf(value);
  if (typeof name !== 'string' || !isRecord(schema)) throw new Error('invalid structured request');
  return typeof fewShot === 'string' ? { name, schema, fewShot } : { name, schema };
}
