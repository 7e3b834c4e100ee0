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
    const rule = ruleIn(line);
    const key = normalizeEpisodeText(rule);
    if (rule && key && !rules.has(key)) rules.set(key, rule);
  }
  return [...rules.values()].slice(0, RULES_MAX);
}

/** The file with these rules in the place of those that it had. All else that people wrote there stays. */
export function withRules(raw: string, rules: readonly string[]): string {
  const known = new Set(parseRulesMarkdown(raw).map(normalizeEpisodeText));
  const wanted = new Set(rules.map(normalizeEpisodeText));
  const isGone = (line: string) => {
    const key = normalizeEpisodeText(ruleIn(line));
    return known.has(key) && !wanted.has(key);
  };
  const kept = (raw || HEADER)
    .trimEnd()
    .split('\n')
    .filter((line) => !isGone(line));
  const added = rules
    .filter((rule) => !known.has(normalizeEpisodeText(rule)))
    .map((rule) => `- ${rule.replace(/\s*\n\s*/g, ' ')}`);
  const last = kept.findLastIndex((line) => ruleIn(line) !== undefined);
  if (last !== -1) kept.splice(last + 1, 0, ...added);
  else if (added.length > 0) kept.push('', ...added);
  return `${kept.join('\n')}\n`;
}

function ruleIn(line: string): string | undefined {
  return /^-\s+(\S.*)/.exec(line.trim())?.[1]?.slice(0, RULE_MAX_CHARS);
}
