import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { damagedFiles } from '#base/main/damaged-files.ts';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { confirmed, openTestVault } from '#vault/main/registry/testing.ts';
import { initIdentityLayer } from './identity.ts';
import { registerIdentityHandlers } from './identity-channels.ts';
import { initMemoryStore } from './memory.ts';
import { registerMemoryHandlers } from './memory-channels.ts';

const { ask } = openTestPage();
const context = confirmed('.orvane/memory');
const DECISIONS = '.orvane/memory/decisions.jsonl';
const DONE = { ok: true };

registerMemoryHandlers();
registerIdentityHandlers();
beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());

async function open(files: Record<string, string> = {}) {
  const vault = await openTestVault(files);
  vault.start();
  initMemoryStore(vault.root);
  return vault;
}

const eventOf = (text: string) => ({ v: 1, ts: 1000, text, source: 'chat' });
const append = (text: string) =>
  ask('memory:append', { store: 'decisions', event: eventOf(text) }, context);
const read = (limit?: unknown) => ask('memory:read', { store: 'decisions', limit });

test('events of one moment are all kept, in their order', async () => {
  await open();
  const texts = [...Array(12).keys()].map((at) => `n${at}`);
  expect(await Promise.all(texts.map(append))).toEqual(texts.map(() => DONE));
  const events = texts.map(eventOf);
  expect(await read()).toEqual({ ok: true, events });
  expect(await read(5.5)).toEqual({ ok: true, events: events.slice(7) });
  expect(await read(0)).toEqual({ ok: true, events });
  expect(await ask('memory:read', { store: '../x' })).toEqual({ ok: false, events: [] });
});

test('a store that nobody can read is set aside once, whoever meets it first', async () => {
  const vault = await open({ [DECISIONS]: 'oops\n{' });
  const [first, done] = await Promise.all([read(), append('new'), read()]);
  expect([first, done]).toEqual([{ ok: true, events: expect.any(Array) }, DONE]);
  expect(await read()).toEqual({ ok: true, events: [eventOf('new')] });
  const names = await readdir(join(vault.root, '.orvane/memory'));
  expect(names).toEqual(['decisions.jsonl', expect.stringMatching(/^decisions\.jsonl\.bak-\d+$/)]);
  expect(await vault.read(`.orvane/memory/${names[1]}`)).toBe('oops\n{');
});

test('a store of a later version is left as it is', async () => {
  const vault = await open({ [DECISIONS]: '{"v":3}\n' });
  expect(await read()).toEqual({ ok: true, events: [] });
  expect(await append('x')).toEqual({ ok: false, error: 'store_newer_version' });
  expect(await vault.read(DECISIONS)).toBe('{"v":3}\n');
});

test('rules are refused rather than cut, and unreadable ones are not gone', async () => {
  await open();
  const write = (rules: unknown) =>
    ask('memory:rulesWrite', { rules, rejected: ['- Né !', ''] }, context);
  expect(await write('x')).toEqual({ ok: false, error: 'invalid_payload' });
  expect(await write(Array(11).fill('x'))).toEqual({ ok: false, error: 'rules_over_cap' });
  expect(await write(['x'.repeat(201)])).toEqual({ ok: false, error: 'rule_over_cap' });
  expect(await write(['Court', ' ', 5])).toEqual(DONE);
  expect(await ask('memory:rulesRead')).toEqual({ rules: ['Court'], rejected: ['ne'] });
  await open({ '.orvane/memory/rules.md/x': '' });
  await expect(ask('memory:rulesRead')).rejects.toThrow('UNKNOWN');
});

test('what was refused stays refused, and the mark never moves back', async () => {
  await open();
  expect(await ask('memory:rejectedAdd', ['- Né !', 5], context)).toEqual(DONE);
  expect(await ask('memory:rejectedRead')).toEqual(['ne']);
  const mark = (distilledUpTo: unknown) => ask('memory:distillWrite', { distilledUpTo }, context);
  expect(await ask('memory:distillRead')).toEqual({ distilledUpTo: 0 });
  expect(await mark(-1)).toEqual({ ok: false, error: 'invalid_payload' });
  expect([await mark(9), await mark(5)]).toEqual([DONE, DONE]);
  expect(await ask('memory:distillRead')).toEqual({ distilledUpTo: 9 });
});

test.each([
  ['what is not to be remembered', '.orvane/memory/_rejected.json', 'memory:rejectedAdd', ['x']],
  ['a card', '.orvane/cards/tea.json', 'card:write', { card: 'tea', title: 'Tea' }],
  ['a domain', '.orvane/domains/goals.json', 'domain:write', { slug: 'goals', content: 'x' }],
])(
  '%s that was cut off is kept beside what takes its place',
  async (_case, path, channel, value) => {
    const vault = await open({ [path]: '{"half": "of wh' });
    initIdentityLayer(vault.root);
    for (const _time of [1, 2])
      expect(await ask(channel, value, confirmed('.orvane'))).toEqual(DONE);
    expect(JSON.parse(await vault.read(path))).toBeTypeOf('object');
    expect(await vault.read(`${path}.bad`)).toBe('{"half": "of wh');
    expect(damagedFiles()).toContain(path);
  },
);
