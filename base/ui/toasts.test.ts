import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { eventBus } from '../page/event-bus.ts';
import { createToastStack } from './toasts.ts';
import { sayingUnderWay } from './under-way.ts';

const stack = createToastStack();
const toasts = () => [...document.querySelectorAll<HTMLElement>('.toast:not(.toast-leaving)')];
const messages = () => toasts().map((toast) => toast.querySelector('.toast-msg')?.textContent);

beforeAll(() => void vi.useFakeTimers());
afterEach(() => {
  getSelection()?.removeAllRanges();
  stack.clear();
  vi.runAllTimers();
});
afterAll(() => void vi.useRealTimers());

test('the oldest makes room, a persistent one never does', () => {
  stack.warn('kept', { persistent: true });
  for (const message of ['1', '2', '3']) eventBus.emit('toast:info', { message });
  expect(messages()).toEqual(['kept', '2', '3']);
  vi.advanceTimersByTime(10_000);
  expect(messages()).toEqual([]);
});

test('a toast holds text, never markup', () => {
  eventBus.emit('toast:error', { message: '<b>x</b>', sub: '<i>y</i>' });
  expect(messages()).toEqual(['<b>x</b>']);
  expect(toasts()[0]?.querySelector('b, i')).toBeNull();
});

test('a click on a toast leaves the caret where one writes', async () => {
  const text = document.createElement('input');
  document.body.append(text);
  text.focus();
  stack.success('Saved', { duration: 0 });
  await userEvent.click(document.querySelector('.toast-msg')!);
  expect([messages(), document.activeElement]).toEqual([[], text]);
  text.remove();
});

test('an action that fails still closes its toast', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const onClick = () => {
    throw new Error('gone');
  };
  stack.success('Moved', { action: { label: 'Undo', onClick }, duration: 0 });
  document.querySelector<HTMLElement>('.toast-action')?.click();
  expect(messages()).toEqual([]);
  expect(error).toHaveBeenCalledWith('[toast] action', expect.any(Error));
  error.mockRestore();
});

test('a double click on an action asks for it once', async () => {
  const onClick = vi.fn();
  stack.success('Moved', { action: { label: 'Undo', onClick }, duration: 0 });
  await userEvent.dblClick(document.querySelector('.toast-action')!);
  expect(onClick).toHaveBeenCalledOnce();
});

test('a click closes a toast, unless text in it is selected or it must stay', () => {
  stack.info('copy me', { duration: 0 });
  stack.info('stay', { duration: 0, persistent: true });
  const [first, second] = toasts();
  getSelection()?.selectAllChildren(first as Node);
  first?.click();
  second?.click();
  expect(messages()).toEqual(['copy me', 'stay']);
  getSelection()?.removeAllRanges();
  first?.click();
  second?.querySelector<HTMLElement>('.toast-close')?.click();
  expect(messages()).toEqual([]);
});

test('a change that takes long says so until it ends', async () => {
  const change = Promise.withResolvers<string>();
  const outcome = sayingUnderWay(() => change.promise)();
  vi.advanceTimersByTime(500);
  expect(messages()).toEqual([]);
  vi.advanceTimersByTime(60_000);
  expect(messages()).toHaveLength(1);
  change.resolve('moved');
  expect(await outcome).toBe('moved');
  expect(messages()).toEqual([]);
});
