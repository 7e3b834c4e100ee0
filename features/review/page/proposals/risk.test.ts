import { expect, test } from 'vitest';
import { decideActionTrust } from './risk.ts';

const LEVELS = ['navigate', 'create', 'modify', 'external', 'destructive'] as const;

test.each([
  ['cmdk', undefined, 'run run run deny deny'],
  ['kivo', 'all', 'run confirm confirm confirm confirm'],
  ['voice', undefined, 'run confirm confirm confirm confirm'],
  ['mcp', undefined, 'run confirm confirm confirm confirm'],
  ['mcp', 'create', 'run run confirm confirm confirm'],
  ['mcp', 'all', 'run run run confirm confirm'],
] as const)('%s with %s gets its way as far as it may', (surface, mcpAuto, decisions) => {
  const decided = LEVELS.map((trust) => decideActionTrust(trust, surface, { mcpAuto }));
  expect(decided.join(' ')).toBe(decisions);
});
