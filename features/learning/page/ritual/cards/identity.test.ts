import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { writeStoredJson } from '#base/page/storage/index.ts';
import { buildIdentityCorpus } from '#features/memory/page/identity/corpus.ts';
import { collectObjectiveSignals } from '../../objectives/signals.ts';
import { identityCardPass } from './identity.ts';

const SHIPPED = [
  '00 Inbox/Bienvenue.md',
  ...['10 Projets/_Modèle — Projets.md', '30 Décisions/_Modèle — Décisions.md'],
  ...Array.from({ length: 7 }, (_, at) => `Orvane — Guide/${at + 1} Relire.md`),
];
const OWN = ['10 Projets/Four.md', 'Idées/Pain.md'];

beforeEach(() => {
  const notes = [...SHIPPED, ...OWN].map((path) => ({ path, mtime: Date.now(), size: 9 }));
  vi.stubGlobal('orvane', {
    identity: { read: async () => ({ exists: false, file: null }) },
    vault: {
      recentMtimes: async () => notes,
      readSafe: async () => 'Une idée.',
      domainActivity: async () => ({
        domains: ['Orvane — Guide/1 Relire.md', 'Idées/Pain.md'].map((entryPath) => {
          return { domain: entryPath.split('/')[0], lastTouchedAt: 1, total: 7, entryPath };
        }),
      }),
    },
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  localStorage.clear();
});

test('what came with Orvane tells nothing about its user', async () => {
  const { entries } = (await buildIdentityCorpus())!;
  expect(entries.map(({ path }) => path)).toEqual(OWN);
  const signals = await collectObjectiveSignals(async () => 0);
  expect(signals).toMatchObject({ recent7Count: 2, topRecentPaths: OWN });
  expect(signals.blindspotClusters.map(({ cluster }) => cluster)).toEqual(['Idées']);
});

test('who has written little yet is shown what they said at the beginning', async () => {
  const quiz = { goal: 'projects', activeProjects: '0-1' };
  writeStoredJson('ONBOARDING_PROFILE', { quiz, goalId: 'build', domains: '' });
  expect(await identityCardPass()).toMatchObject({
    coldStart: true,
    proposal: { user: { added: ['- Construit des projets.', '- Mène un projet à la fois.'] } },
  });
});
