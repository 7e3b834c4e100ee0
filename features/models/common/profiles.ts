// What a model accepts and how large it is, so that a request can be shaped for it.

import { MODEL_CATALOG } from './catalog.ts';

/** The provider's name for models that come with an account. */
export const HOSTED_PROVIDER = 'ulmar-hosted';

/** That of the user's own model, which runs on this computer. */
export const LOCAL_PROVIDER = 'qwen-local';

export interface ModelProfile {
  /** The form in which the model can be held to a JSON shape. */
  readonly structured: 'json_schema' | 'json_object' | 'anthropic_format' | 'none';
  /** The provider may enforce the schema strictly. */
  readonly strict: boolean;
  /** In tokens; null where nobody documents it. */
  readonly contextWindow: number | null;
  /** Small models also get worked examples. */
  readonly size: 'small' | 'standard' | 'strong';
  /** Thinks by default. */
  readonly reasoning: boolean;
}

type Facts = Omit<ModelProfile, 'reasoning'>;

const STANDARD = { strict: false, contextWindow: null, size: 'standard' } as const;
const UNKNOWN: Facts = { ...STANDARD, structured: 'none', size: 'small' };
const MILLION = 1_000_000;

const BY_PROVIDER: ReadonlyMap<string, Facts> = new Map<string, Facts>([
  ['openai', { ...STANDARD, structured: 'json_schema', strict: true }],
  ['grok', { ...STANDARD, structured: 'json_schema', strict: true }],
  ['gemini', { ...STANDARD, structured: 'json_schema' }],
  ['anthropic', { ...STANDARD, structured: 'anthropic_format', strict: true }],
  ['deepseek', { ...STANDARD, structured: 'json_object' }],
  ['kimi', { ...STANDARD, structured: 'json_object' }],
  ['qwen', { ...STANDARD, structured: 'json_object' }],
  ['glm', { ...STANDARD, structured: 'json_object' }],
  [LOCAL_PROVIDER, { ...STANDARD, structured: 'json_schema', size: 'small' }],
  [HOSTED_PROVIDER, { ...UNKNOWN, contextWindow: MILLION }],
]);

/** Where a model differs from its provider's others, by `provider/model`. */
const BY_MODEL: ReadonlyMap<string, Partial<Facts>> = new Map<string, Partial<Facts>>([
  ['deepseek/deepseek-flash', { size: 'small', contextWindow: MILLION }],
  ['deepseek/deepseek-v4-pro', { size: 'strong', contextWindow: MILLION }],
  ['anthropic/claude-haiku-5-5', { size: 'small', contextWindow: MILLION }],
  ['anthropic/claude-haiku-4-5', { size: 'small', contextWindow: 200_000 }],
  ['anthropic/claude-opus-5-5', { size: 'strong', contextWindow: MILLION }],
  ['anthropic/claude-fable-5-2', { size: 'strong', contextWindow: MILLION }],
  ['anthropic/claude-opus-4-8', { size: 'strong', contextWindow: MILLION }],
  ['anthropic/claude-sonnet-5-5', { contextWindow: MILLION }],
  ['anthropic/claude-sonnet-4-6', { contextWindow: MILLION }],
  ['openai/gpt-4o-mini', { size: 'small', contextWindow: 128_000 }],
  ['openai/gpt-4o', { contextWindow: 128_000 }],
  ['openai/gpt-4.1', { contextWindow: 1_047_576 }],
  ['openai/gpt-6.1-sol', { size: 'strong' }],
  ['openai/gpt-6-luna', { size: 'small' }],
  ['openai/gpt-5.6-luna', { size: 'small' }],
  ['kimi/kimi-k3.1-pro', { size: 'standard', contextWindow: MILLION, structured: 'json_schema' }],
  ['kimi/kimi-k3', { structured: 'json_schema' }],
  ['glm/glm-5.3-flash', { size: 'small' }],
]);

const SMALL_RE = /flash|lite|mini|haiku|nano|small|air|luna|8b|7b|4b|3b/i;
const STRONG_RE = /(opus|fable|mythos|pro\b|max\b|-sol\b)/i;

export function modelProfile(provider: string, model: string): ModelProfile {
  const usual = BY_PROVIDER.get(provider) ?? UNKNOWN;
  const isNamed = provider !== HOSTED_PROVIDER && provider !== LOCAL_PROVIDER;
  return {
    ...usual,
    size: (isNamed ? sizeByName(model) : undefined) ?? usual.size,
    ...BY_MODEL.get(`${provider}/${model}`),
    reasoning: Object.values(MODEL_CATALOG).some(
      (entry) => entry.provider === provider && entry.model === model && entry.reasoning,
    ),
  };
}

function sizeByName(model: string): ModelProfile['size'] | undefined {
  if (SMALL_RE.test(model)) return 'small';
  return STRONG_RE.test(model) ? 'strong' : undefined;
}
