// The rules that the user has agreed to, as every model that speaks to them is told.

import { RULE_MAX_CHARS, RULES_MAX } from '../common/learned-rules.ts';
import { readLearnedRules } from './client.ts';

const HEADER = 'RÈGLES apprises de tes corrections (validées par cette personne) :';
const BLOCK_MAX_CHARS = 2400;
const CACHE_MS = 30_000;

let cached: { block: Promise<string | null>; at: number } | undefined;

/** Null without rules. Never rejects. */
export function userRulesBlock(): Promise<string | null> {
  const now = Date.now();
  if (!cached || now - cached.at >= CACHE_MS) {
    cached = {
      block: readLearnedRules().then(({ rules }) => renderLearnedRulesBlock(rules)),
      at: now,
    };
  }
  return cached.block;
}

/** After a rule was accepted or refused. */
export function resetUserRulesCache(): void {
  cached = undefined;
}

export function renderLearnedRulesBlock(rules: readonly string[]): string | null {
  let block = HEADER;
  const lines = rules.map((rule) => rule.trim()).filter(Boolean);
  for (const rule of lines.slice(0, RULES_MAX)) {
    const line = `\n- ${rule.slice(0, RULE_MAX_CHARS)}`;
    if (block.length + line.length > BLOCK_MAX_CHARS) break;
    block += line;
  }
  return block === HEADER ? null : block;
}
