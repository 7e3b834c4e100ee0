import { expect, test } from 'vitest';
import { orderJournalFiles, validateWriteJournalEvent, writeTrust } from './write-event.ts';

const event = {
  v: 2,
  id: '01MCCKJA00ABCDEFGHJKMNPQRS',
  actionId: '01MCCKJA00ABCDEFGHJKMNPQRT',
  ts: 1_500_000_000_000,
  device: '0123456789abcdef',
  actor: 'user',
  action: 'note_created',
  target: `target:${'a'.repeat(64)}`,
  hash_before: null,
  hash_after: 'b'.repeat(64),
  source: 'editor',
  reason: 'note_created',
  phase: 'committed',
  trust: 'Stage',
};
const { hash_before: _, ...withoutHash } = event;

test.each([
  ['a whole event', event, true],
  ['an undo', { ...event, undoOf: event.id }, true],
  ['a path in clear', { ...event, target: 'Notes/a.md' }, false],
  ['an unknown key', { ...event, path: 'a.md' }, false],
  ['a missing hash', withoutHash, false],
  ['an optional key that is null', { ...event, proposalId: null }, false],
  ['a time before the journal', { ...event, ts: event.ts - 1 }, false],
  ['a phase in a list', { ...event, phase: ['committed'] }, false],
  ['an inherited name', { ...event, constructor: 1 }, false],
  ['a newer version', { ...event, v: 3 }, false],
  ['a list', [event], false],
])('the journal judges %s', (_case, value, valid) => {
  expect(validateWriteJournalEvent(value)).toBe(valid);
});

test('journal files are read device by device, sealed segments first', () => {
  const [a, b] = ['a'.repeat(16), 'b'.repeat(16)];
  const files = [
    `${a}.1700000000000-00ff.jsonl`,
    `${a}.1700000000001-0000.jsonl`,
    `${a}.jsonl`,
    `${b}.jsonl`,
  ];
  const others = ['key.json', `${a}.jsonl.bak`, `${'A'.repeat(16)}.jsonl`, `${a}.17-00ff.jsonl`];
  expect(orderJournalFiles([...files, ...others].reverse())).toEqual(files);
});

test.each([
  ['note_deleted', 'editor', 'Suggest'],
  ['folder_created', 'merge', 'Suggest'],
  ['note_created', 'editor', 'Stage'],
  ['cache_written', 'vault-index', 'Auto'],
] as const)('%s by %s has trust %s', (action, tool, trust) => {
  expect(writeTrust(action, { tool })).toBe(trust);
});
