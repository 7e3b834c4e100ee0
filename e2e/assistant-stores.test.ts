import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import {
  openAIAnswer,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { launchOrvane } from './launch.ts';

const MEMORY = {
  actor: 'user',
  tool: 'episodes',
  approvedPaths: ['.orvane/memory'],
  confirmed: true,
};

test('the assistant remembers events of one moment, and tells models who they work for', async () => {
  const provider = await startStandInProvider((_request, response) =>
    sendJson(response, openAIAnswer('Oui')),
  );
  onTestFinished(provider.close);
  const app = await launchOrvane({
    files: { '.orvane/identity.json': '{"user":"- Je dirige un atelier."}' },
    settings: { qwenLocal: { url: provider.url }, routing: { synthesis: ['qwen-local'] } },
  });
  onTestFinished(app.close);

  const event = {
    v: 1,
    ts: 1000,
    text: '  Passer à Linux ',
    source: 'chat',
    confidence: 'medium',
    alternatives: ['a', 'b', 'c', 'd'],
    supersedes: '- Je passe à Linux !',
  };
  await app.ask(
    (orvane, [event, context]) =>
      orvane.memory.append({ store: 'decisions', event: event as never }, context),
    [event, MEMORY] as const,
  );
  expect(await readFile(join(app.folders.vault, '.orvane/memory/decisions.jsonl'), 'utf8')).toBe(
    '{"v":2,"ts":1000,"text":"Passer à Linux","source":"chat","alternatives":["a","b","c"],"supersedes":"je passe a linux"}\n',
  );
  const texts = await app.ask(async (orvane, context) => {
    const names = [...Array(40).keys()].map((at) => `n${at + 1}`);
    const event = { v: 1, ts: 1000, source: 'chat' } as const;
    await Promise.all(
      names.map((text) =>
        orvane.memory.append({ store: 'decisions', event: { ...event, text } }, context),
      ),
    );
    const { events } = await orvane.memory.read({ store: 'decisions' });
    return events.map(({ text }) => text);
  }, MEMORY);
  expect([texts.length, texts[0], texts.at(-1)]).toEqual([41, 'Passer à Linux', 'n40']);

  await app.ask((orvane) =>
    orvane.llm.complete({
      tier: 'synthesis',
      messages: [{ role: 'user', content: 'Qui suis-je ?' }],
    }),
  );
  expect(JSON.stringify(provider.requests[0]?.body)).toContain('Je dirige un atelier.');
});
