import { expect, test } from 'vitest';
import { dictionaryIn } from '#contract/texts/dictionary.ts';
import { fillPlaces } from '#contract/texts/lookup.ts';
import { firstModelForProvider, modelOptionLabel, providerOfKey } from './labels.ts';

const settings = {
  models: {
    slow: {
      provider: 'openai',
      model: 'slow',
      label: 'Slow',
      priceInPer1M: 0.12345,
      priceOutPer1M: 2,
    },
    fast: { provider: 'openai', model: 'fast', retiresOn: '2026-12-31' },
    gone: { provider: 'kimi', model: 'gone', label: 'Gone', status: 'retired' },
  },
  routing: { vision: ['slow'], quick: ['fast'] },
};

test('a key is tried on the model that answers fastest', () => {
  const providers = ['openai', 'kimi', 'grok'];
  const models = providers.map((provider) => firstModelForProvider(settings, provider));
  expect(models).toEqual(['fast', 'gone', undefined]);
});

test.each([
  ['slow', 'Slow · 0.123 $ / 2 $ par M jetons'],
  ['fast', 'fast · retrait le 2026-12-31'],
  ['gone', 'Gone · retrait le '],
])('the menu entry of %s', (id, label) => {
  const translate = (key: string, values = {}) =>
    fillPlaces(dictionaryIn('fr')[key] ?? key, values);
  expect(modelOptionLabel(settings, id, '2026-12-01', translate)).toBe(label);
});

test.each([
  ['sk-ant-api03-a', 'anthropic'],
  ['sk-svcacct-a', 'openai'],
  ['sk-oldT3BlbkFJkey', 'openai'],
  ['sk-0123456789abcdef', undefined], // several write theirs so
])('the key %s belongs to %s', (key, provider) => {
  expect(providerOfKey(key)).toBe(provider);
});
