import { expect, test, vi } from 'vitest';
import {
  type BootOperations,
  bootVaultRoot,
  resolveUniverseState,
  type UniverseFacts,
} from './decision.ts';

const nothing: UniverseFacts = { materialized: false, onboardingDone: false, fact: () => 'absent' };
const lost = { path: '/v', reason: 'absent' };

test.each<[string, Partial<UniverseFacts>, object]>([
  [
    'the environment wins, without a look at the disk',
    { envPath: '/e', userPath: '/v' },
    { kind: 'ok', path: '/e', source: 'env' },
  ],
  [
    'a refused choice is never replaced in silence',
    { refused: { path: '/u', reason: 'universes-root' } },
    { kind: 'missing', path: '/u', reason: 'universes-root' },
  ],
  ['no choice', {}, { kind: 'fallback' }],
  [
    'an existing folder, even an empty one',
    { userPath: '/v', fact: () => 'dir' },
    { kind: 'ok', path: '/v', source: 'settings' },
  ],
  [
    'a folder that cannot be read now',
    { userPath: '/v', fact: () => 'unreadable' },
    { kind: 'missing', path: '/v', reason: 'unreadable' },
  ],
  ['deleted after use', { userPath: '/v', materialized: true }, { kind: 'missing', ...lost }],
  [
    'lost after the first run',
    { userPath: '/v', onboardingDone: true },
    { kind: 'missing', ...lost },
  ],
  ['still to be created', { userPath: '/v' }, { kind: 'pending', path: '/v' }],
])('which vault a run opens: %s', (_case, facts, resolution) => {
  expect(resolveUniverseState({ ...nothing, ...facts })).toEqual(resolution);
});

function lend(operations: Partial<BootOperations> = {}) {
  return {
    ensureStandalone: vi.fn(async (path = '/standalone') => path),
    recordOpened: vi.fn(),
    isHealthy: async () => false,
    iCloudCandidates: async () => [],
    cacheDir: '/cache',
    defaultStandalone: '/default',
    missingSentinel: '/sentinel',
    warn: vi.fn(),
    ...operations,
  };
}

test('a lost universe is named as the root, and nothing is created', async () => {
  const operations = lend();
  const boot = await bootVaultRoot({ kind: 'missing', path: '/v', reason: 'absent' }, operations);
  expect(boot).toEqual({ root: '/v', missing: lost });
  expect(operations.ensureStandalone).not.toHaveBeenCalled();
  expect(operations.recordOpened).not.toHaveBeenCalled();
});

test('no work goes to a folder that is no vault at the moment, such as one that cannot be read', async () => {
  const missing = { path: '/v', reason: 'unreadable' } as const;
  const boot = await bootVaultRoot({ kind: 'missing', ...missing }, lend());
  expect(boot).toEqual({ root: '/sentinel', missing });
});

test('the chosen universe counts as opened, so that it is missed once it is gone', async () => {
  const recordOpened = vi.fn();
  const operations = lend({ recordOpened });
  await bootVaultRoot({ kind: 'ok', path: '/e', source: 'env' }, operations);
  await bootVaultRoot({ kind: 'ok', path: '/v', source: 'settings' }, operations);
  expect(recordOpened.mock.calls).toEqual([['/v']]);
});

test('a universe that cannot be created leads nowhere else', async () => {
  const ensureStandalone = () => Promise.reject(new Error('full'));
  const boot = await bootVaultRoot({ kind: 'pending', path: '/v' }, lend({ ensureStandalone }));
  expect(boot).toEqual({ root: '/sentinel', missing: { path: '/v', reason: 'unreadable' } });
});

test('without a choice, the first vault that can be read wins', async () => {
  const iCloudCandidates = async () => ['/evicted', '/cloud'];
  const isHealthy = async (folder: string) => folder === '/cloud';
  const found = await bootVaultRoot({ kind: 'fallback' }, lend({ iCloudCandidates, isHealthy }));
  expect(found).toEqual({ root: '/cloud' });

  const operations = lend();
  expect(await bootVaultRoot({ kind: 'fallback' }, operations)).toEqual({ root: '/standalone' });
  expect(operations.recordOpened).not.toHaveBeenCalled();
});
