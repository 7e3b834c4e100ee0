// Holds a model to a JSON shape, in the way that its provider accepts.

import { isRecord, type UnknownRecord } from '#base/common/records.ts';
import type { ModelProfile } from '../common/profiles.ts';
import { LOCAL_PROVIDER } from '../common/profiles.ts';
import type { LlmMessage, StructuredRequest } from '../common/types.ts';

/** Most providers refuse these. */
const BOUND_KEYWORDS = new Set([
  'maxLength',
  'minLength',
  'maxItems',
  'minItems',
  'minimum',
  'maximum',
  'exclusiveMinimum',
  'exclusiveMaximum',
  'multipleOf',
  'pattern',
  'format',
  'default',
  '$schema',
]);

/** These hold schemas by names that are the caller's own, whatever they are. */
const NAMED_SCHEMAS = new Set(['properties', 'patternProperties', '$defs', 'definitions']);

/** These hold values that an answer may have: no schemas. */
const VALUES = new Set(['enum', 'const', 'required']);

/** A request may mark at most this many texts for the provider's cache. */
const CACHE_POINTS = 4;

export interface ShapedRequest {
  messages: LlmMessage[];
  /** Fields that the request's body also carries; undefined: the prompt alone asks for the shape. */
  extra?: UnknownRecord | undefined;
  /** The system's texts in the Anthropic protocol; `messages` then holds none. */
  anthropicSystem?: UnknownRecord[] | undefined;
}

export interface StructuredTarget {
  protocol: 'openai' | 'anthropic';
  provider: string;
  profile: ModelProfile;
  /** This model refused the format before. */
  rejected: boolean;
}

export function shapeStructured(
  messages: readonly LlmMessage[],
  request: StructuredRequest,
  { protocol, provider, profile, rejected }: StructuredTarget,
): ShapedRequest {
  const parts = systemPartsFor(messages, request, profile);
  const rest = messages.filter(({ role }) => role !== 'system');
  const extra = rejected ? undefined : structuredFields(profile, request, provider);
  if (protocol === 'anthropic') {
    return {
      messages: rest,
      extra,
      anthropicSystem: parts.length ? systemBlocks(parts) : undefined,
    };
  }
  const system = { role: 'system', content: parts.join('\n\n') } as const;
  return { messages: parts.length ? [system, ...rest] : rest, extra };
}

/** True when the provider refused the format, and might take the request without it. */
export function isStructuredRejection(status: number | undefined, message: string): boolean {
  return (
    (status === 400 || status === 422) &&
    /response_format|json_schema|json_object|output_config|schema|structured/i.test(message)
  );
}

/** Examples stand behind the rules and before the rest, so that both sides stay cached. */
function systemPartsFor(
  messages: readonly LlmMessage[],
  { fewShot }: StructuredRequest,
  { size }: ModelProfile,
): string[] {
  const [rules, ...others] = messages
    .filter(({ role, content }) => role === 'system' && content.trim() !== '')
    .map(({ content }) => content);
  if (rules === undefined) return [];
  return fewShot && size === 'small' ? [rules, fewShot, ...others] : [rules, ...others];
}

function systemBlocks(parts: readonly string[]): UnknownRecord[] {
  return parts.map((text, at) => ({
    type: 'text',
    text,
    ...(at < CACHE_POINTS && { cache_control: { type: 'ephemeral' } }),
  }));
}

function structuredFields(
  profile: ModelProfile,
  { name, schema }: StructuredRequest,
  provider: string,
): UnknownRecord | undefined {
  const { structured, strict } = profile;
  switch (structured) {
    case 'json_schema': {
      const json_schema = { name, strict, schema: wireSchema(schema, profile, provider) };
      return { response_format: { type: 'json_schema', json_schema } };
    }
    case 'json_object':
      return { response_format: { type: 'json_object' } };
    case 'anthropic_format': {
      const format = { type: 'json_schema', schema: wireSchema(schema, profile, provider) };
      return { output_config: { format } };
    }
    case 'none':
      return undefined;
  }
}

/** The schema as the provider accepts it, without Orvane's own `x-` keywords. */
function wireSchema(schema: unknown, profile: ModelProfile, provider: string): unknown {
  if (Array.isArray(schema)) return schema.map((part) => wireSchema(part, profile, provider));
  if (!isRecord(schema)) return schema;
  const wire = (part: unknown) => wireSchema(part, profile, provider);
  const kept = Object.entries(schema)
    .filter(([key]) => !key.startsWith('x-'))
    .filter(([key]) => provider === LOCAL_PROVIDER || !BOUND_KEYWORDS.has(key))
    .map(([key, value]) => {
      if (VALUES.has(key)) return [key, value];
      if (!NAMED_SCHEMAS.has(key) || !isRecord(value)) return [key, wire(value)];
      return [key, mapRecord(value, wire)];
    });
  const { type, ...others } = Object.fromEntries(kept);
  if (profile.structured !== 'anthropic_format' || !Array.isArray(type)) {
    return Object.fromEntries(kept);
  }
  return { anyOf: type.map((one) => (one === 'null' ? { type: one } : { ...others, type: one })) };
}

function mapRecord(record: UnknownRecord, change: (value: unknown) => unknown): UnknownRecord {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]));
}
