import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import { startSemanticIndexBoot, stopSemanticIndexBoot } from './semantic-index.ts';

let change: (paths: string[], removed?: string[]) => void;
let requests: (string[] | undefined)[];
let answer: object;
const hot: string[] = [];

beforeEach(() => {
  vi.useFakeTimers();
  requests = [];
  hot.length = 0;
  answer = { ok: true };
  globalThis.orvane = {
    semantic: {
      index: async (paths?: string[]) => {
        requests.push(paths);
        return answer;
      },
    },
    vault: {
      onChanged(listener: (notice: object) => void) {
        change = (paths, removed = []) => listener({ paths, removed, added: [] });
        return () => {};
      },
      readSafe: async (path: string) => `---\ntitle: x\n---\n${path}  is\n${'long '.repeat(99)}`,
    },
  } as unknown as typeof globalThis.orvane;
  startSemanticIndexBoot({
    isAvailable: async () => true,
    recordHotNote: (title, excerpt) => hot.push(`${title}: ${excerpt}`),
    forgetHot: () => hot.push('forgotten'),
  });
});
afterEach(() => {
  stopSemanticIndexBoot();
  vi.useRealTimers();
  globalThis.orvane = undefined;
});

test('notes that rest are indexed together, and the last two are remembered', async () => {
  change(['a.md']);
  await vi.advanceTimersByTimeAsync(2000);
  change(['B.md', 'c.md']);
  await vi.advanceTimersByTimeAsync(2999);
  expect(requests).toEqual([]);
  await vi.advanceTimersByTimeAsync(1);
  expect(requests).toEqual([['a.md', 'B.md', 'c.md']]);
  expect(hot.map((note) => note.slice(0, 13))).toEqual(['B: B.md is lo', 'c: c.md is lo']);
  expect(hot[0]).toHaveLength(3 + 240);
});

test('with a note that is deleted the day is forgotten, and the note is no news of it', async () => {
  change(['a.md', 'b.md'], ['b.md']);
  await vi.advanceTimersByTimeAsync(3000);
  expect(hot.map((note) => note.slice(0, 9))).toEqual(['forgotten', 'a: a.md i']);
});

test('an import is nobody’s work, and the first pass covers all', async () => {
  change(['1.md', '2.md', '3.md', '4.md', '5.md', '6.md']);
  await vi.advanceTimersByTimeAsync(10_000);
  expect([requests.length, requests[1], hot]).toEqual([2, undefined, []]);
});

test('a first build that waits for the user is told once', async () => {
  const told: unknown[] = [];
  const unsubscribe = eventBus.on('toast:info', ({ message, sub }) => told.push([message, sub]));
  answer = { ok: false, reason: 'needs-confirm', total: 900, estimatedMs: 20_000 };
  await vi.advanceTimersByTimeAsync(31 * 60_000);
  unsubscribe();
  expect(requests).toHaveLength(2);
  expect(told).toEqual([[expect.stringContaining('900'), expect.stringContaining('1 min')]]);
});
