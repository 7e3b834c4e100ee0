import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createStatusLine } from './status-line.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('a long refusal stays until it can have been read', () => {
  const dom = document.createElement('p');
  const line = createStatusLine(dom);
  line.say('Disk full.', 'err');
  vi.advanceTimersByTime(4000);
  expect(dom.textContent).toBe('');
  line.say('Nothing is saved while your keys are locked. '.repeat(3), 'err');
  vi.advanceTimersByTime(7000);
  expect(dom.textContent).toMatch(/^✗ Nothing/);
  vi.advanceTimersByTime(2000);
  expect(dom.textContent).toBe('');
});
