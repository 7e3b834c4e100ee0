// Where each provider answers, in which protocol, and how much it writes at most.

export type Protocol = 'openai' | 'anthropic';

export interface Provider {
  readonly protocol: Protocol;
  /** A key belongs to one region: the other addresses are tried when the first refuses it. */
  readonly bases: readonly [string, ...string[]];
  /** In tokens: what each of its models accepts. */
  readonly maxOutput: number;
}

export type Providers = Readonly<Record<string, Provider>>;

/** The providers that people reach with a key of their own. */
export const PROVIDER_ENDPOINTS: Providers = {
  openai: { protocol: 'openai', bases: ['https://api.openai.com/v1'], maxOutput: 16_384 },
  deepseek: { protocol: 'openai', bases: ['https://api.deepseek.com/v1'], maxOutput: 65_536 },
  kimi: {
    protocol: 'openai',
    bases: ['https://api.moonshot.cn/v1', 'https://api.moonshot.ai/v1'],
    maxOutput: 131_072,
  },
  qwen: {
    protocol: 'openai',
    bases: [
      'https://dashscope.aliyuncs.com/compatible-mode/v1',
      'https://dashscope-intl.aliyuncs.com/compatible-mode/v1',
    ],
    maxOutput: 32_768,
  },
  glm: {
    protocol: 'openai',
    bases: ['https://open.bigmodel.cn/api/paas/v4', 'https://api.z.ai/api/paas/v4'],
    maxOutput: 131_072,
  },
  gemini: {
    protocol: 'openai',
    bases: ['https://generativelanguage.googleapis.com/v1beta/openai'],
    maxOutput: 65_536,
  },
  grok: { protocol: 'openai', bases: ['https://api.x.ai/v1'], maxOutput: 128_000 },
  anthropic: { protocol: 'anthropic', bases: ['https://api.anthropic.com/v1'], maxOutput: 64_000 },
};

export const LOCAL_MAX_OUTPUT = 4096;
export const HOSTED_MAX_OUTPUT = 8192;
