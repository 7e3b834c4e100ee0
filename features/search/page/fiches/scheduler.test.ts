import { expect, test } from 'vitest';
import type { FicheEntry } from '../../common/fiche.ts';
import { createFicheScheduler, type FicheSnapshot, type FicheWork } from './scheduler.ts';

/** Runs one pass on a clock that only waits move, and tells what it did. */
async function runPass(count: number, changes: Partial<FicheWork> = {}) {
  const states: string[] = [];
  const waits: number[] = [];
  const built: string[] = [];
  const entries = new Map<string, FicheEntry>();
  let hostedToday = 0;
  let last: FicheSnapshot | undefined;
  const scheduler = createFicheScheduler({
    isEnabled: () => true,
    ai: async () => 'byok',
    notes: async () => Array.from({ length: count }, (_, at) => ({ path: `${at}.md`, mtime: at })),
    entries: async () => [...entries.values()],
    budget: async () => ({ concurrency: 4, started: false, hostedToday }),
    lang: () => 'fr',
    async build({ path, mtime }) {
      built.push(path);
      hostedToday++;
      entries.set(path, { path, mtime, hash: 'x', lang: 'fr', source: 'llm' });
      return 'written';
    },
    msSinceActivity: () => 60_000,
    async sleep(milliseconds) {
      waits.push(milliseconds);
      if (waits.length > 200) scheduler.stop();
    },
    onSnapshot(snapshot) {
      last = snapshot;
      if (snapshot.state !== states.at(-1)) states.push(snapshot.state);
    },
    log() {},
    ...changes,
  });
  await scheduler.run();
  return { states, waits, built, last, scheduler };
}

test('every note gets its card, the newest first', async () => {
  const { states, built, last } = await runPass(6);
  expect(built).toEqual(['5.md', '4.md', '3.md', '2.md', '1.md', '0.md']);
  expect(states).toEqual(['idle', 'running', 'done']);
  expect(last).toEqual({ state: 'done', done: 6, total: 6, pending: 0, ai: 'byok' });
});

test('a large vault waits for a yes', async () => {
  expect((await runPass(501)).states.at(-1)).toBe('awaiting-start');
  expect((await runPass(500)).states.at(-1)).toBe('done');
  const budget = async () => ({ concurrency: 4, started: true, hostedToday: 0 });
  expect((await runPass(501, { budget })).states.at(-1)).toBe('done');
});

test('the hosted AI makes 40 cards a day, and not one more', async () => {
  const { built, states } = await runPass(50, { ai: async () => 'hosted' });
  expect(built).toHaveLength(40);
  expect(states.at(-1)).toBe('paused-quota');
});

test('a model that fails is asked less and less, and a note three times', async () => {
  const { waits, built, states } = await runPass(1, { build: async () => 'failed' });
  expect(waits).toEqual([15_000, 30_000, 60_000]);
  expect([built.length, states.at(-1)]).toEqual([0, 'done']);
  const failing = await runPass(100, { build: () => Promise.reject(new Error('no')) });
  expect(Math.max(...failing.waits)).toBe(15 * 60_000);
});

test('nobody who works is disturbed', async () => {
  const { built, waits, states } = await runPass(1, { msSinceActivity: () => 7000 });
  expect([built.length, waits[0], states.at(-1)]).toEqual([0, 1000, 'waiting-idle']);
});

test('what else a model reads waits for the same rest, and never runs a battery down', async () => {
  let rest = 0;
  let concurrency = 4;
  const { scheduler } = await runPass(0, {
    budget: async () => ({ concurrency, started: true, hostedToday: 0 }),
    msSinceActivity: () => rest,
    sleep: async (milliseconds) => void (rest += milliseconds),
  });
  expect(await scheduler.mayReadMore()).toBe(true);
  expect(rest).toBe(8000);
  concurrency = 0;
  expect(await scheduler.mayReadMore()).toBe(false);
});

test('without a model, or in the demo, nothing is made', async () => {
  expect((await runPass(1, { ai: async () => 'none' })).states).toEqual(['no-ai']);
  expect((await runPass(1, { isEnabled: () => false })).states).toEqual(['off']);
});

test('a run during a pass gives exactly one more', async () => {
  let passes = 0;
  const scheduler = createFicheScheduler({
    isEnabled: () => true,
    ai: async () => 'byok',
    async notes() {
      passes++;
      if (passes === 1) for (let again = 0; again < 3; again++) void scheduler.run();
      return [];
    },
    entries: async () => [],
    budget: async () => ({ concurrency: 1, started: false, hostedToday: 0 }),
    lang: () => 'fr',
    build: async () => 'written',
    msSinceActivity: () => 60_000,
    sleep: async () => {},
    onSnapshot() {},
    log() {},
  });
  await scheduler.run();
  expect(passes).toBe(2);
});
