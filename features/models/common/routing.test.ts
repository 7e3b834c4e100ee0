import { expect, test } from 'vitest';
import { catalogSettingsModels } from './catalog.ts';
import { keyedProviders, pickModelFrom, routingForModel, thinkingFields } from './routing.ts';
import { pickEscalationModel } from './strong-model.ts';

const models = {
  ...catalogSettingsModels('2026-12-01'),
  'qwen-local': { provider: 'qwen-local', model: 'qwen' },
};
const hosted = { provider: 'ulmar-hosted', toggle: true };

function settings(keys: string[], routing: Record<string, string[]> = {}) {
  const apiKeys = Object.fromEntries(keys.map((key) => [key, 'k']));
  return { models, routing, apiKeys: { gemini: ' ', ...apiKeys } }; // blanks are no key
}

test.each([
  ['deepseek', 'deepseek-v4-flash', 'deepseek-v4-flash', 'deepseek-chat'],
  ['anthropic', 'claude-sonnet', 'claude-sonnet', 'claude-opus-4-8'],
  ['openai', 'gpt-4o', 'gpt-4o', 'gpt-4o-mini'],
  ['gemini', 'gemini-flash', 'gemini-flash', undefined],
  ['grok', 'grok-4.6', 'grok-4.6', undefined],
  ['kimi', 'kimi-32k', 'kimi-32k', undefined],
  ['qwen', 'qwen-plus', 'qwen-plus', undefined],
  ['glm', 'glm-4-plus', 'glm-5.2', undefined],
])('with only a key for %s', (provider, usual, artifact, fallback) => {
  const own = settings([provider]);
  const first = pickModelFrom(own, 'synthesis')!;
  expect(first.id).toBe(usual);
  expect(pickModelFrom(own, 'artifact')?.id).toBe(artifact);
  const next = pickModelFrom(own, 'synthesis', { nonReasoning: true, exclude: first });
  expect(next?.id).toBe(fallback);
});

test.each([
  [
    'the first model with a key',
    ['openai'],
    ['gone', 'claude-sonnet', 'gpt-4.1'],
    'quick',
    'gpt-4.1',
  ],
  [
    'the local model, which needs none',
    ['openai'],
    ['qwen-local', 'gpt-4o'],
    'quick',
    'qwen-local',
  ],
  ['no cloud model for a local call', ['openai'], ['gpt-4o'], 'local', undefined],
  ['none, when two providers could answer', ['openai', 'grok'], [], 'quick', undefined],
  ['the only provider with a model', ['openai', 'nobody'], [], 'quick', 'gpt-4o'],
])('a route gives %s', (_case, keys, chain, tier, id) => {
  expect(pickModelFrom(settings(keys, { [tier]: chain }), tier)?.id).toBe(id);
});

test.each([
  ['quick', 'deepseek-v4-flash', {}, true],
  ['quick', 'deepseek-v4-flash', { allowReasoning: true }, false],
  ['quick', 'gemini-flash', {}, false],
  ['artifact', 'claude-sonnet', { allowReasoning: true }, true],
  ['synthesis', 'claude-sonnet', {}, false],
  ['synthesis', 'claude-sonnet', { off: true }, true],
])('a %s call to %s with %o is spared the thinking: %s', (tier, id, asked, isOff) => {
  const { provider, model } = models[id as 'qwen-local'];
  const fields = thinkingFields(
    settings([]),
    tier,
    { provider, model, key: '', id },
    hosted,
    asked,
  );
  expect(fields).toEqual(isOff ? { thinking: { type: 'disabled' } } : {});
});

test.each([
  ['a cloud model', 'gpt-4o', 'claude-opus-5-5'],
  ['the local model, whose questions stay on the machine', 'qwen-local', undefined],
])('who helps out %s', (_case, usual, strong) => {
  const routing = { synthesis: [usual], reasoning: ['claude-opus-5-5'] };
  const own = { ...settings(['openai', 'anthropic'], routing), qwenLocal: { url: 'x' } };
  expect(pickEscalationModel(own, null)?.id).toBe(strong);
});

test('choosing one provider routes every tier to what it can do', () => {
  const current = { quick: ['gpt-4o'], local: ['qwen-local'] };
  expect(routingForModel(models, 'deepseek', current)).toEqual({
    quick: ['deepseek-v4-flash', 'deepseek-v4-pro', 'deepseek-chat'],
    synthesis: ['deepseek-v4-flash', 'deepseek-v4-pro', 'deepseek-chat'],
    artifact: ['deepseek-v4-flash', 'deepseek-v4-pro', 'deepseek-chat'],
    reasoning: ['deepseek-v4-flash', 'deepseek-v4-pro', 'deepseek-chat'],
    vision: [],
    local: ['qwen-local'],
  });
  expect(routingForModel(models, 'qwen-local', { ...current, mine: [] })).toMatchObject({
    quick: ['qwen-local'],
    vision: ['qwen-local'],
    local: ['qwen-local'],
  });
  expect(keyedProviders(settings(['deepseek', 'qwen-local']))).toEqual(['deepseek']);
});
