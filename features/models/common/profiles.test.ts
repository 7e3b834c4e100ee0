import { expect, test } from 'vitest';
import { modelProfile } from './profiles.ts';

test.each([
  ['deepseek', 'deepseek-flash', 'json_object', false, 'small', 1_000_000, true],
  ['anthropic', 'claude-sonnet-5-5', 'anthropic_format', true, 'standard', 1_000_000, true],
  ['anthropic', 'claude-opus-4-8', 'anthropic_format', true, 'strong', 1_000_000, false],
  ['openai', 'gpt-5.6-terra', 'json_schema', true, 'standard', null, true],
  ['openai', 'something-nano', 'json_schema', true, 'small', null, false],
  ['kimi', 'kimi-k3.1-pro', 'json_schema', false, 'standard', 1_000_000, true],
  ['qwen', 'qwen-plus', 'json_object', false, 'standard', null, false],
  ['gemini', 'gemini-3.8-flash', 'json_schema', false, 'small', null, true],
  ['ulmar-hosted', 'deepseek-v4-pro', 'none', false, 'small', 1_000_000, false],
  ['qwen-local', 'some-opus', 'json_schema', false, 'small', null, false],
  ['somebody', 'some-model', 'none', false, 'small', null, false],
])('%s/%s', (provider, model, structured, strict, size, contextWindow, reasoning) => {
  expect(modelProfile(provider, model)).toEqual({
    structured,
    strict,
    size,
    contextWindow,
    reasoning,
  });
});
