import { afterEach, expect, test, vi } from 'vitest';
import { EventBus } from './event-bus.ts';
import { getOrvane } from './orvane-bridge.ts';

afterEach(() => vi.restoreAllMocks());

test('one listener that fails keeps no other from hearing', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const bus = new EventBus();
  const heard: string[] = [];
  bus.on('note:opened', () => {
    throw new Error('broken panel');
  });
  bus.on('note:opened', ({ id }) => void heard.push(`${id}`));
  bus.emit('note:opened', { id: 'a.md' });
  expect(heard).toEqual(['a.md']);
  expect(warn.mock.calls[0]?.[0]).toBe('[event-bus] listener for "note:opened" threw');
});

test('a listener joins and leaves in the middle of an event', () => {
  const bus = new EventBus();
  const heard: string[] = [];
  const late = () => void heard.push('late');
  const leaving = () => void heard.push('leaving');
  bus.on('feedback:open', () => {
    stop();
    bus.on('feedback:open', late);
    bus.on('feedback:open', late);
  });
  const stop = bus.on('feedback:open', leaving);
  bus.emit('feedback:open', {});
  expect(heard).toEqual(['late']);
});

test('the bridge is found when it comes after the page', () => {
  expect(getOrvane()).toBeNull();
  globalThis.orvane = {};
  expect(getOrvane()).toBe(globalThis.orvane);
  globalThis.orvane = undefined;
});
