import { afterEach, expect, test, vi } from 'vitest';
import { activityLabel, mountActivityIndicator } from './indicator.ts';
import { type ActivityEvent, idleActivityState, reduceActivity } from './state.ts';
import { appActivity, createActivityHandle, createActivityStore } from './store.ts';

afterEach(() => {
  vi.useRealTimers();
});

test('work that says nothing for 12 seconds counts as stalled, until it is heard again', () => {
  let now = 0;
  const store = createActivityStore(() => now);
  const heard = vi.fn();
  store.send({ type: 'think' });
  store.subscribe(heard);
  for (now = 1000; now < 15_000; now += 1000) store.send({ type: 'tick' });
  expect(heard.mock.calls.map(([state]) => state.stalled)).toEqual([false, true]);
  store.send({ type: 'act' });
  expect(store.get()).toMatchObject({ phase: 'acting', stalled: false });
});

test.each<ActivityEvent['type']>(['listen', 'done', 'error'])(
  'after "%s" nothing stalls',
  (type) => {
    const quiet = reduceActivity(idleActivityState(), { type }, 0);
    expect(reduceActivity(quiet, { type: 'tick' }, 60_000)).toBe(quiet);
  },
);

test('the page shows whoever claimed it last, and then the one before', () => {
  const [chat, graph] = [createActivityHandle(), createActivityHandle()];
  const cancel = vi.fn();
  chat.onCancel(cancel);
  chat.claim();
  chat.send({ type: 'think' });
  graph.claim();
  chat.send({ type: 'act', action: 'writing' });
  expect(appActivity.get().phase).toBe('idle');
  graph.release();
  expect(appActivity.get()).toMatchObject({ phase: 'acting', action: 'writing' });
  appActivity.requestCancel();
  expect(cancel).toHaveBeenCalledOnce();
  chat.release();
  expect(appActivity.get().phase).toBe('idle');
});

test.each([
  ['reading', 0, 'Lit les notes…'],
  ['reading', 3, 'Lit 3 notes…'],
  ['dreaming', 3, 'Kivo agit…'],
])('%s %i notes reads "%s"', (action, count, label) => {
  expect(activityLabel({ phase: 'acting', changedAt: 0, stalled: false, action, count })).toBe(
    label,
  );
});

test('only stalled work offers to be ended', () => {
  vi.useFakeTimers();
  const store = createActivityStore();
  store.send({ type: 'process' });
  const cancel = vi.fn();
  const { el, destroy } = mountActivityIndicator(store, { cancel });
  const button = el.querySelector('button')!;
  vi.advanceTimersByTime(11_000);
  expect(button.hidden).toBe(true);
  vi.advanceTimersByTime(2_000);
  expect(button.hidden).toBe(false);
  button.click();
  expect(cancel).toHaveBeenCalledOnce();
  store.send({ type: 'done' });
  expect(button.hidden).toBe(true);
  destroy();
  expect(vi.getTimerCount()).toBe(0);
});
