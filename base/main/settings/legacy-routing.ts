// The first version chose models for everyone. Whoever never changed that choice is freed of it.

import { recordOf } from '../../common/records.ts';

const LEGACY_IMPOSED_ROUTING: Readonly<Record<string, readonly string[]>> = {
  quick: ['deepseek-v4-flash'],
  synthesis: ['deepseek-v4-flash', 'claude-sonnet'],
  reasoning: ['deepseek-v4-pro', 'claude-sonnet'],
  vision: ['claude-sonnet', 'gemini-flash'],
  local: ['qwen-local'],
  artifact: ['deepseek-chat', 'claude-sonnet', 'gpt-4o'],
};

/** `version` and `routing` as the file has them. A chain that differs in one id is the user's own. */
export function migrateLegacyRouting(version: unknown, routing: unknown) {
  const chains: Record<string, unknown> = { ...recordOf(routing) };
  if (typeof version === 'number' && version >= 2) return { routing: chains, changed: false };
  const imposed = Object.entries(LEGACY_IMPOSED_ROUTING)
    .filter(([tier, legacy]) => isSameChain(chains[tier], legacy))
    .map(([tier]) => tier);
  for (const tier of imposed) chains[tier] = [];
  return { routing: chains, changed: imposed.length > 0 };
}

function isSameChain(chain: unknown, legacy: readonly string[]): boolean {
  return (
    Array.isArray(chain) &&
    chain.length === legacy.length &&
    legacy.every((id, at) => chain[at] === id)
  );
}
