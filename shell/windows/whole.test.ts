import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Connection } from '../browser/connection.ts';
import { loadWhole } from './whole.ts';

const home = 'https://app.invalid/index.html';
const started = ['Page.frameStartedNavigating', { frameId: 'main', url: home }] as const;
const stopped = ['Page.frameStoppedLoading', { frameId: 'main' }] as const;
const shown = ['Page.frameNavigated', { frame: { id: 'main', url: home } }] as const;
const loaded = ['Page.loadEventFired', {}] as const;
type Step = readonly [event: string, payload: object];

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// What the browser tells, as it was heard when Escape was pressed at different moments.
test.each<[string, Step[], number]>([
  ['stopped before anybody listened', [], 1],
  ['stopped on its way', [loaded, stopped, started, stopped], 1],
  ['stopped while the browser’s own page still loaded', [started, loaded, stopped], 1],
  ['stopped half-way', [started, shown, stopped], 1],
  ['never stopped', [started, loaded, shown, loaded, stopped], 0],
  ['not there', Array(50).fill([started, stopped]).flat(), 10],
  ['stopped when it was to leave', [started, shown, loaded, stopped, started, stopped], 0],
])('a page that was %s', (_case, steps, loads) => {
  const listeners = new Map<string, (payload: object, sender: string) => void>();
  const sendTo = vi.fn(async () => ({}));
  const on = (event: string, listener: (payload: object, sender: string) => void) => {
    listeners.set(event, listener);
    return () => listeners.delete(event);
  };
  const connection = { on, sendTo } as unknown as Connection;
  const loading = loadWhole({ connection, sessionId: 's', targetId: 'main' }, home);
  for (const [event, payload] of steps) listeners.get(event)?.(payload, 's');
  vi.advanceTimersByTime(5000);
  expect(sendTo.mock.calls).toEqual(Array(loads).fill(['s', 'Page.navigate', { url: home }]));
  loading.stop();
});
