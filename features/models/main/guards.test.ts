import { expect, test } from 'vitest';
import { localModelEndpoint } from '../common/local-endpoint.ts';
import { modelProfile } from '../common/profiles.ts';
import type { LlmMessage } from '../common/types.ts';
import { parseLlmImages, withImagesAnthropic, withImagesOpenAI } from './images.ts';
import { formatIngestDiag } from './ingest-line.ts';
import { shapeStructured } from './structured.ts';

test.each([
  ['http://localhost:11434', 'http://127.0.0.1:11434/v1'],
  ['HTTP://LOCALHOST:1/a/', 'http://127.0.0.1:1/a/v1'],
  ['http://[::1]:1/v1', 'http://[::1]:1/v1/v1'],
])('the local model at %s answers at %s', (url, base) => {
  expect(localModelEndpoint(url)).toBe(base);
});

test.each([
  '',
  'http://me:pw@localhost:1',
  'http://localhost:1/?x',
  'http://localhost:1/#',
  'ws://localhost:1',
  'http://192.168.1.5:1',
  'http://localhost.example.org',
])('“%s” is no address on this machine', (url) => {
  expect(() => localModelEndpoint(url)).toThrow('No data was sent.');
});

const image = { mediaType: 'image/png', data: 'AAAA' } as const;

test.each([
  ['no list', {}, 'liste attendue'],
  ['five images', Array(5).fill(image), '4 au maximum'],
  ['another format', [{ ...image, mediaType: 'image/webp' }], 'PNG ou JPEG'],
  ['a line break', [{ ...image, data: 'AA\nAA' }], 'base64 invalide'],
  ['nothing in it', [{ ...image, data: '' }], 'base64 invalide'],
])('%s is refused as images', (_case, raw, message) => {
  expect(() => parseLlmImages(raw)).toThrow(message);
});

test('images join the last question, in the order that each protocol wants', () => {
  const messages = [
    { role: 'user', content: 'Read' },
    { role: 'assistant', content: 'Yes?' },
  ];
  const text = { type: 'text', text: 'Read' };
  expect(withImagesOpenAI(messages, [image])[0]?.content).toEqual([
    text,
    { type: 'image_url', image_url: { url: 'data:image/png;base64,AAAA' } },
  ]);
  expect(withImagesAnthropic(messages, [image])[0]?.content).toEqual([
    { type: 'image', source: { type: 'base64', media_type: 'image/png', data: 'AAAA' } },
    text,
  ]);
  expect(() => withImagesOpenAI([], [image])).toThrow('aucun message utilisateur');
});

const prompt: LlmMessage[] = [
  { role: 'system', content: 'rules' },
  { role: 'user', content: 'Ping' },
  { role: 'system', content: 'map' },
];
const nullable = { type: ['string', 'null'], maxLength: 80, 'x-orvane': 1 };
const named = { format: { enum: [{ default: 1 }] }, default: { type: 'string' } }; // no keywords here
const request = {
  name: 'decide',
  schema: { properties: { a: nullable, ...named }, default: {} },
  fewShot: 'examples',
};

function shapeFor(provider: string, model: string, rejected = false) {
  const protocol = provider === 'anthropic' ? 'anthropic' : 'openai';
  const profile = modelProfile(provider, model);
  return shapeStructured(prompt, request, { protocol, provider, profile, rejected });
}

test('a small model gets examples behind the rules, a larger one does not', () => {
  const contents = ({ messages }: ReturnType<typeof shapeFor>) =>
    messages.map(({ content }) => content);
  expect(contents(shapeFor('deepseek', 'deepseek-flash'))).toEqual([
    'rules\n\nexamples\n\nmap',
    'Ping',
  ]);
  const sonnet = shapeFor('anthropic', 'claude-sonnet-5-5');
  expect(contents(sonnet)).toEqual(['Ping']);
  expect(sonnet.anthropicSystem?.map(({ text }) => text)).toEqual(['rules', 'map']);
});

test.each([
  ['anthropic', 'claude-sonnet-5-5', { anyOf: [{ type: 'string' }, { type: 'null' }] }],
  ['openai', 'gpt-4o', { type: ['string', 'null'] }],
  ['qwen-local', 'qwen', { type: ['string', 'null'], maxLength: 80 }],
])('%s gets the schema that it accepts', (provider, model, a) => {
  const sent = JSON.stringify(shapeFor(provider, model).extra);
  expect(sent).toContain(JSON.stringify({ properties: { a, ...named } }).slice(0, -1));
  expect(shapeFor(provider, model, true).extra).toBeUndefined();
});

test('the line about a source holds counts and codes, and no words', () => {
  expect(formatIngestDiag({ chunks: 0, answered: 0, notes: 5 })).toBeNull();
  expect(
    formatIngestDiag({
      chunks: 2.5,
      answered: 3,
      outcome: 'ok',
      model: 'a/b',
      failed: { timeout: 2, 'My secret title': 1 },
      rejected: [1],
    }),
  ).toBe(
    'INGEST outcome=ok provider=- model=- chunks=0 answered=3 empty=0 unreadable=0 failed=timeout:2 ' +
      'providerTypes=- parsed=0 kept=0 rejected=- refine=0 refineUnreadable=0 refineFailed=0 notes=0',
  );
});
