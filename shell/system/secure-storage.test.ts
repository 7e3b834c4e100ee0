import { randomBytes } from 'node:crypto';
import { expect, test, vi } from 'vitest';
import { createSecureStorage } from './secure-storage.ts';

async function openWith(key: string, unpackaged = true) {
  vi.stubEnv('ORVANE_E2E', '1');
  vi.stubEnv('ORVANE_E2E_KEY', key);
  vi.spyOn(console, 'warn').mockReturnValue();
  return createSecureStorage({ service: 'orvane-test', unpackaged })();
}

test('a secret opens with its own key only, and only unchanged', async () => {
  const storage = (await openWith(randomBytes(32).toString('base64')))!;
  const sealed = storage.encrypt('clé secrète');
  expect(storage.decrypt(sealed)).toBe('clé secrète');
  expect(storage.encrypt('clé secrète')).not.toEqual(sealed);
  const changed = sealed.map((byte, at) => (at === 13 ? byte ^ 1 : byte));
  expect(() => storage.decrypt(changed)).toThrow();
  const other = (await openWith(randomBytes(32).toString('base64')))!;
  expect(() => other.decrypt(sealed)).toThrow();
});

test('a key that is too short opens nothing', async () => {
  expect(await openWith('c2hvcnQ=')).toBeUndefined();
});
