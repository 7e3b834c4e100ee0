import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { LlmRetryNotice } from '#features/models/common/types.ts';
import { installLlmRetryToasts } from '#features/models/page/retry-toasts.ts';
import { eventBus } from './event-bus.ts';
import { createFrameGate } from './frame-gate.ts';
import { finishIdleRunNow, idleRunnerStats, kickIdleRunner, runWhenIdle } from './idle-runner.ts';
import { isPageActive } from './page-activity.ts';
import { tellPage } from './page-events.ts';
import { isTypingTarget } from './typing.ts';

const frames = async (count = 3) => {
  for (let at = 0; at < count; at++) await new Promise(requestAnimationFrame);
};

beforeEach(() => {
  isPageActive(); // it watches from the first question on
  window.dispatchEvent(new Event('focus'));
});
afterEach(() => document.body.replaceChildren());

test('frames stop while nobody looks and go on by themselves', async () => {
  let drawn = 0;
  const steps: string[] = [];
  const gate = createFrameGate(() => void drawn++, {
    onWake: () => void steps.push('wake'),
    onSleep: () => void steps.push('sleep'),
  });
  gate.start();
  await frames();
  expect(drawn).toBeGreaterThan(0);
  window.dispatchEvent(new Event('blur'));
  const before = drawn;
  await frames();
  expect([drawn, gate.isStarted(), gate.isRunning()]).toEqual([before, true, false]);
  window.dispatchEvent(new Event('focus'));
  await frames();
  expect(drawn).toBeGreaterThan(before);
  expect(steps).toEqual(['sleep', 'wake']);
  gate.dispose();
  window.dispatchEvent(new Event('blur'));
  expect(steps).toEqual(['sleep', 'wake']);
});

test('a frame that answers false is the last', async () => {
  let drawn = 0;
  const gate = createFrameGate(() => ++drawn < 2);
  gate.start();
  await frames(5);
  expect([drawn, gate.isStarted()]).toEqual([2, false]);
  gate.dispose();
});

test('a long job runs in slices, and at once when the universe opens', async () => {
  const job = {
    left: 3,
    get done() {
      return this.left === 0;
    },
    advance() {
      return --this.left === 0;
    },
    finish() {
      this.left = 0;
    },
  };
  const settled = vi.fn();
  runWhenIdle(job, settled);
  kickIdleRunner();
  await vi.waitFor(() => expect(settled).toHaveBeenCalledOnce(), { timeout: 20_000 });
  job.left = 9;
  const giveUp = runWhenIdle(job, settled);
  tellPage('orvane:mode-change', { mode: 'hub' });
  expect(idleRunnerStats().pending).toBe(true);
  tellPage('orvane:mode-change', { mode: 'map' });
  expect([job.left, settled.mock.calls.length]).toEqual([0, 2]);
  job.left = 9;
  runWhenIdle(job, settled);
  giveUp(); // that one was over
  expect(idleRunnerStats().pending).toBe(true);
  runWhenIdle(job, settled)();
  finishIdleRunNow();
  expect([job.left, settled.mock.calls.length]).toEqual([9, 2]);
});

test.each([
  ['<input>', true],
  ['<div contenteditable><button>x</button></div>', true],
  ['<button>x</button>', false],
])('focus in %s counts as typing: %s', (markup, typing) => {
  document.body.innerHTML = markup;
  document.querySelector<HTMLElement>('button, input')?.focus();
  expect(isTypingTarget()).toBe(typing);
});

test('a stand-in model is announced once, not for every call of a batch', () => {
  let retry: (notice: LlmRetryNotice) => void = () => {};
  const onRetry = (listener: typeof retry) => {
    retry = listener;
    return () => {};
  };
  globalThis.orvane = { llm: { onRetry } };
  const seen: string[] = [];
  const unsubscribe = eventBus.on('toast:info', ({ message }) => void seen.push(message));
  installLlmRetryToasts();
  const notice: LlmRetryNotice = {
    from: { provider: 'a', model: 'big' },
    to: { provider: 'b', model: 'small' },
    code: 'reasoning_exhausted',
    tier: 'quick',
  };
  retry(notice);
  retry(notice);
  expect(seen).toEqual(['Réponse produite par small']);
  unsubscribe();
  globalThis.orvane = undefined;
});
