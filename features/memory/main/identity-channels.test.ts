import { mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { openTestPage } from '#base/main/ipc/test-page.ts';
import { confirmed, openTestVault } from '#vault/main/registry/testing.ts';
import { IDENTITY_PATH } from '../common/identity.ts';
import { SOUL_TEXT } from '../common/soul.ts';
import { initIdentityLayer } from './identity.ts';
import { registerIdentityHandlers } from './identity-channels.ts';

const { ask } = openTestPage();
const context = confirmed('.orvane');
const NEWER = '{"version":3,"user":"keep"}';

registerIdentityHandlers();
beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());

async function open(files: Record<string, string> = {}) {
  const vault = await openTestVault(files);
  vault.start();
  initIdentityLayer(vault.root);
  return vault;
}

test('a new vault knows nothing, and nothing is created by looking', async () => {
  const vault = await open();
  expect(await ask('identity:read')).toEqual({ file: null, exists: false });
  expect(await ask('card:read')).toEqual({ cards: [], rejected: [] });
  expect(await ask('domain:read')).toHaveLength(8);
  await expect(vault.read(IDENTITY_PATH)).rejects.toThrow('ENOENT');
});

test('an old profile takes its new form once', async () => {
  const vault = await open({ [IDENTITY_PATH]: '{"soul":"x","user":7,"memory":"- m"}' });
  const { file } = (await ask('identity:read')) as { file: object };
  expect(file).toMatchObject({ version: 2, soul: 'x', user: '', memory: '- m' });
  expect(await vault.read(IDENTITY_PATH)).toBe(`${JSON.stringify(file, null, 2)}\n`);
  const events = await vault.events();
  await ask('identity:read');
  expect(await vault.events()).toEqual(events);
});

test('a profile is written whole or not at all', async () => {
  const vault = await open();
  const write = (payload: object) => ask('identity:write', payload, context);
  const long = { user: 'x'.repeat(1376), memory: '' };
  expect(await write(long)).toEqual({ ok: false, error: 'user_over_cap' });
  expect(await write({ user: '' })).toEqual({ ok: false, error: 'invalid_payload' });
  const rejected = [...Array(50).keys()].map(String);
  const sent = { soul: 'mine', user: '- u', memory: '', meta: { rejected } };
  expect(await write(sent)).toEqual({ ok: true });
  expect(JSON.parse(await vault.read(IDENTITY_PATH))).toMatchObject({
    soul: SOUL_TEXT,
    user: '- u',
    meta: { rejected: rejected.slice(10) },
  });
  await expect(ask('identity:write', sent)).rejects.toThrow('WRITE_CONTEXT_REQUIRED');
  expect(await ask('identity:write', sent, confirmed('Autre'))).toMatchObject({
    ok: false,
    error: 'WRITE_NOT_APPROVED',
  });
});

test('what this version cannot read is not empty, and never written over', async () => {
  const vault = await open({ [IDENTITY_PATH]: NEWER });
  const write = () => ask('identity:write', { user: '', memory: '' }, context);
  const refused = { ok: false, error: 'identity_unreadable' };
  expect(await ask('identity:read')).toEqual({ file: null, exists: true });
  expect(await write()).toEqual(refused);
  expect(await vault.read(IDENTITY_PATH)).toBe(NEWER);

  const { root } = await open();
  await mkdir(join(root, IDENTITY_PATH), { recursive: true }); // there, and no reader gets through
  expect(await ask('identity:read')).toEqual({ file: null, exists: true });
  expect(await write()).toEqual(refused);
  await mkdir(join(root, '.orvane/domains/style.json'), { recursive: true });
  await expect(ask('domain:read')).rejects.toThrow('UNKNOWN');
});

test('a domain text is cut where a profile is refused', async () => {
  await open();
  const write = (slug: string) =>
    ask('domain:write', { slug, content: 'x'.repeat(900), meta: { confidence: 3 } }, context);
  expect(await write('work')).toEqual({ ok: false, error: 'invalid_slug' });
  expect(await write('style')).toEqual({ ok: true });
  expect(await ask('domain:read')).toMatchObject([
    { domain: 'style', title: 'Style', content: 'x'.repeat(800), meta: { confidence: 1 } },
    ...Array(7).fill({ content: '' }),
  ]);
});

test('two routines refused at once are both remembered', async () => {
  const { root } = await open();
  const reject = (...slugs: unknown[]) => ask('card:reject', slugs, context);
  expect(await reject()).toEqual({ ok: true });
  expect(await Promise.all([reject('a'), reject('b', 'No', 5)])).toEqual([
    { ok: true },
    { ok: true },
  ]);
  const card = { card: 'revue', title: 'Revue', steps: ['- trier'] };
  expect(await ask('card:write', card, context)).toEqual({ ok: true });
  expect(await ask('card:write', { card: 'Revue_1' }, context)).toMatchObject({ ok: false });
  await writeFile(join(root, '.orvane/cards/broken.json'), '{');
  expect(await ask('card:read')).toMatchObject({ cards: [card], rejected: ['a', 'b'] });
});
