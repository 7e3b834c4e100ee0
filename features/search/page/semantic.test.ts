import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import * as semantic from './semantic.ts';

let changeSettings: () => void;
const read = vi.fn();
const search = vi.fn();
const record = vi.fn();

beforeEach(() => {
  vi.resetAllMocks();
  const onChanged = (listener: () => void) => {
    changeSettings = listener;
    return () => {};
  };
  const bridge = { settings: { read, onChanged }, semantic: { search }, hot: { record } };
  globalThis.orvane = bridge as unknown as typeof globalThis.orvane;
});
afterEach(() => {
  globalThis.orvane = undefined;
});

test('the settings are asked once, and again only after a change', async () => {
  const bridge = globalThis.orvane;
  globalThis.orvane = undefined;
  expect(await semantic.semanticAvailable()).toBe(false);
  globalThis.orvane = bridge;
  read.mockRejectedValue(new Error());
  expect(await semantic.semanticAvailable()).toBe(false);
  expect(await semantic.semanticSearchNotes('tea')).toBeNull();
  changeSettings();
  search.mockResolvedValue([]);
  expect(await semantic.semanticSearchNotes('tea')).toEqual([]);
  search.mockRejectedValue(new Error());
  expect(await semantic.semanticSearchNotes('tea')).toBeNull();
  expect(read).toHaveBeenCalledTimes(1);
});

test('what was said is remembered, and an empty memory is none', async () => {
  read.mockResolvedValue({});
  record.mockResolvedValue({ ok: true });
  expect(await semantic.recordHotExchange(' ')).toBe(false);
  expect(record).not.toHaveBeenCalled();
  expect(await semantic.recordHotExchange('Why?')).toBe(true);
  const context = { actor: 'system', tool: 'hot-memory', approvedPaths: ['.orvane'] };
  expect(record).toHaveBeenCalledWith(
    { kind: 'exchange', fields: { question: 'Why?', answer: '' } },
    { ...context, confirmed: true },
  );
  record.mockResolvedValue({ ok: false, reason: 'disabled' });
  expect(await semantic.recordHotNote('Tea')).toBe(false);
});
