// Refuses files of the reader that could reach a model, a key, the vault or the network, or that tell about
// the machine on which they were made.

import type { FileContent } from './types.ts';

export interface TechnicalFinding {
  file: string;
  kind: string;
  /** The text around it. */
  excerpt: string;
}

const HOSTS = [
  'api.openai.com',
  'api.anthropic.com',
  'generativelanguage.googleapis.com',
  'api.deepseek.com',
  'openrouter.ai',
  'api.mistral.ai',
  'api.groq.com',
  'api.together.xyz',
  'api.together.ai',
  'api.x.ai',
  'api.perplexity.ai',
  'api.cohere.ai',
  'api.cohere.com',
  'dashscope.aliyuncs.com',
  'dashscope-intl.aliyuncs.com',
  'workers.dev',
  'localhost:11434',
];

const KEYS = [
  'sk-[\\w-]{20,}', // two makers' keys start like this
  'AIza[\\w-]{35}',
  'ghp_[A-Za-z\\d]{36}',
  'xox[baps]-[A-Za-z\\d-]{10,}',
  'sb_secret_[\\w-]{10,}',
  'AKIA[A-Z\\d]{16}\\b',
  'eyJ[\\w-]{10,}\\.[\\w-]{10,}\\.[\\w-]{10,}',
];

const WRITING_CHANNELS = [
  'vault:write',
  'vault:writeProperties',
  'vault:writeBinary',
  'vault:delete',
  'vault:rename',
  'vault:createFolder',
  'llm:complete',
  'llm:streamStart',
  'settings:write',
  'publish:prepare',
];

const QUOTE = '["\'`]';

/** Each is reported once for a file. */
export const TECHNICAL_PATTERNS: readonly { kind: string; pattern: RegExp }[] = [
  { kind: 'llm-endpoint', pattern: new RegExp(HOSTS.map(RegExp.escape).join('|'), 'i') },
  {
    kind: 'secret',
    pattern: new RegExp(`\\b(?:${KEYS.join('|')})|-----BEGIN (?:[A-Z\\d]+ )*PRIVATE KEY-----`),
  },
  {
    kind: 'write-ipc',
    pattern: new RegExp(
      `${QUOTE}(?:${WRITING_CHANNELS.join('|')})${QUOTE}|\\b(?:shell\\.invoke|buildBridge)\\b`,
    ),
  },
  { kind: 'ai-call', pattern: /(?<=[\w$)\]])\.llm\.(?:complete|streamStart)\b/ },
  {
    kind: 'network',
    pattern: new RegExp(
      `\\b(?:XMLHttpRequest|new\\s+WebSocket|EventSource|sendBeacon)\\b|\\bmethod\\s*:\\s*${QUOTE}(?:POST|PUT|PATCH|DELETE)${QUOTE}`,
    ),
  },
];

/** `extraForbidden` are folders of this machine. */
export function scanTechnical(
  files: ReadonlyMap<string, FileContent>,
  extraForbidden: readonly string[] = [],
): TechnicalFinding[] {
  const patterns = [
    ...TECHNICAL_PATTERNS,
    // `/app` is not named by `/apple`.
    ...extraForbidden
      .filter((path) => path !== '')
      .map((path) => ({
        kind: 'build-path',
        pattern: new RegExp(`${RegExp.escape(path)}(?![\\p{L}\\p{N}_-])`, 'u'),
      })),
  ];
  return Array.from(files).flatMap(([file, content]) => {
    if (!/\.(?:m?js|css|html)$/i.test(file)) return [];
    const text = typeof content === 'string' ? content : new TextDecoder().decode(content);
    return patterns.flatMap(({ kind, pattern }) => {
      const at = text.search(pattern);
      return at === -1 ? [] : [{ file, kind, excerpt: text.slice(Math.max(0, at - 40), at + 60) }];
    });
  });
}
