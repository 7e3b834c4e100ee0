import { expect, test } from 'vitest';
import { isHardLlmFailure, normalizeLlmFailure } from './results.ts';
import type { LlmCompleteResult } from './types.ts';

const call = { provider: 'openai', model: 'x', latencyMs: 1 };
const refused = (error: string, more = {}) => ({ ...call, ok: false as const, error, ...more });

test.each([
  ['no result', null, 'llm_failed', 'llm failed'],
  [
    'a refusal in words',
    refused("Error invoking remote method 'llm:complete': Error: No AI chosen yet"),
    'no_ai_choice',
    'No AI chosen yet',
  ],
  ['a refusal with its code', refused('slow', { code: 'timeout' }), 'timeout', 'slow'],
  [
    'an answer of spaces',
    { ...call, ok: true as const, text: '  ' },
    'empty_response',
    'llm empty response',
  ],
  [
    'half an answer',
    { ...call, ok: true as const, text: 'Bon', code: 'truncated' as const },
    'truncated',
    'truncated',
  ],
])('%s is a failure', (_case, result, code, error) => {
  expect(normalizeLlmFailure(result as LlmCompleteResult)).toEqual({ code, error });
});

test('a text is no failure, and silence is worth another try', () => {
  expect(normalizeLlmFailure({ ...call, ok: true, text: 'Bonjour' })).toBeUndefined();
  const codes = ['timeout', 'empty_response', 'reasoning_exhausted', undefined];
  const hard = codes.map((code) => isHardLlmFailure(code ? { code } : {}));
  expect(hard).toEqual([true, false, false, false]);
});
