// What may be started as a server of tools: how a launch is told from every other, so that a yes holds
// for exactly that one, and what no launch may carry.

import { createHash } from 'node:crypto';
import { isRecord, recordOf } from '#base/common/records.ts';
import type { McpServer } from '#contract/channels/settings.ts';

/** A question must be able to show all of it. */
const MCP_LIMITS = {
  name: 80,
  command: 1024,
  args: 64,
  arg: 2048,
  envKeys: 64,
  envKey: 128,
  envValue: 8192,
} as const;

/** They change what a command really runs, which nobody could read from the question. */
const FORBIDDEN_ENV_EXACT = new Set(
  `NODE_OPTIONS NODE_PATH NODE_EXTRA_CA_CERTS NODE_TLS_REJECT_UNAUTHORIZED PATH PATHEXT HOME
  USERPROFILE APPDATA LOCALAPPDATA XDG_CONFIG_HOME XDG_DATA_HOME ZDOTDIR BASH_ENV ENV PROMPT_COMMAND
  SHELLOPTS PS4 COMSPEC PERL5LIB PERL5OPT PERLLIB RUBYOPT RUBYLIB JAVA_TOOL_OPTIONS _JAVA_OPTIONS
  JDK_JAVA_OPTIONS CLASSPATH SSL_CERT_FILE SSL_CERT_DIR REQUESTS_CA_BUNDLE CURL_CA_BUNDLE`.split(
    /\s+/,
  ),
);
const FORBIDDEN_ENV_PREFIXES =
  `DYLD_ LD_ NPM_CONFIG_ YARN_ PNPM_ BUN_ COREPACK_ PYTHON PIP_ PIPX_ UV_ GEM_ BUNDLE_ DOTNET_ CORECLR_
  COR_ GIT_ SSH_ASKPASS ORVANE_SHELL_`.split(/\s+/);

type Launch = Pick<McpServer, 'transport' | 'command' | 'args' | 'env'>;

/** The same for the same program, arguments and variables, in every version of Orvane. */
export function mcpFingerprint({ transport, command, args, env }: Launch): string {
  const variables = Object.entries(env ?? {}).map(([name, value]) => [name, String(value ?? '')]);
  const launch = { v: 1, transport, command, args: args ?? [], env: sortedByName(variables) };
  return createHash('sha256').update(JSON.stringify(launch)).digest('hex');
}

/** In plain code-unit order. */
export function sortedByName<Member extends readonly string[]>(members: Member[]): Member[] {
  return members.sort(([a = ''], [b = '']) => (a < b ? -1 : a > b ? 1 : 0));
}

export function forbiddenMcpEnvKeys(env: object | undefined): string[] {
  return Object.keys(env ?? {}).filter((key) => {
    const name = key.toUpperCase();
    return (
      FORBIDDEN_ENV_EXACT.has(name) ||
      FORBIDDEN_ENV_PREFIXES.some((prefix) => name.startsWith(prefix))
    );
  });
}

export type McpDraft = Pick<McpServer, 'name' | 'command' | 'args' | 'env'>;

export function validateMcpDraft(
  raw: unknown,
): { ok: true; draft: McpDraft } | { ok: false; reason: string } {
  const { name, command, transport, args, env } = recordOf(raw);
  const refuse = (reason: string) => ({ ok: false as const, reason });
  if (!isText(name) || !name.trim()) return refuse('name required');
  if (!isText(command) || !command.trim()) return refuse('command required');
  if (transport !== 'stdio') return refuse(`unsupported transport: ${transport}`);
  const draft = { name: name.trim(), command: command.trim() };
  if (draft.name.length > MCP_LIMITS.name || draft.command.length > MCP_LIMITS.command) {
    return refuse('too long');
  }
  const list = args ?? [];
  if (!isArguments(list)) return refuse('invalid args');
  if (env === undefined || env === null) return { ok: true, draft: { ...draft, args: [...list] } };
  if (!isEnvironment(env)) return refuse('invalid env');
  const forbidden = forbiddenMcpEnvKeys(env);
  if (forbidden.length > 0) return refuse(`env not allowed: ${forbidden.join(', ')}`);
  return { ok: true, draft: { ...draft, args: [...list], env } };
}

function isArguments(value: unknown): value is string[] {
  return (
    Array.isArray(value) &&
    value.length <= MCP_LIMITS.args &&
    value.every((argument) => isText(argument) && argument.length <= MCP_LIMITS.arg)
  );
}

function isEnvironment(value: unknown): value is Record<string, string> {
  if (!isRecord(value)) return false;
  const variables = Object.entries(value);
  return (
    variables.length <= MCP_LIMITS.envKeys &&
    variables.every(
      ([name, text]) =>
        /^[A-Za-z_]\w*$/.test(name) &&
        name.length <= MCP_LIMITS.envKey &&
        isText(text) &&
        text.length <= MCP_LIMITS.envValue,
    )
  );
}

function isText(value: unknown): value is string {
  return typeof value === 'string';
}
