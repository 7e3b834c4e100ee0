import { afterEach, beforeEach, expect, test } from 'vitest';
import type { LlmRetryNotice } from '#features/models/common/types.ts';
import { installLlmRetryToasts } from '#features/models/page/retry-toasts.ts';
import { eventBus } from './event-bus.ts';
import { createFrameGate } from './frame-gate.ts';
import { isPageActive } from './page-activity.ts';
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
