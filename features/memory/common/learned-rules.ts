// The few rules that the user's corrections taught the assistant, in a file that people can read.

import { normalizeEpisodeText } from './episodes.ts';

export const RULES_MAX = 10;
export const RULE_MAX_CHARS = 200;
export const RULES_REJECTED_MAX = 20;

const HEADER = `# Règles apprises — validées par toi, injectées dans les agents

> Une ligne = une règle. Apprises de tes corrections répétées, proposées
> via le Daily Resurface, jamais écrites sans ta validation.
`;

/** Any other line is a reader's own. Rules that say the same count once. */
export function parseRulesMarkdown(raw: string): string[] {
  const rules = new Map<string, string>();
  for (const line of raw.split('\n')) {
    const text = /^-\s+(\S.*)/.exec(line.trim())?.[1]?.slice(0, RULE_MAX_CHARS);
    const key = normalizeEpisodeText(text);
    if (text && key && !rules.has(key)) rules.set(key, text);
  }
  return [...rules.values()].slice(0, RULES_MAX);
}

export function serializeRulesMarkdown(rules: readonly string[]): string {
  const lines = rules.map((rule) => `- ${rule.replace(/\s*\n\s*/g, ' ')}\n`);
  return lines.length > 0 ? `${HEADER}\n${lines.join('')}` : HEADER;
}
