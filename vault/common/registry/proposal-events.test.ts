import { expect, test } from 'vitest';
import { clampJournalInput, journalToken, type StoredProposalEvent } from './proposal-events.ts';
import { foldProposals } from './proposal-fold.ts';

const input = {
  ts: 1_800_000_000_000,
  event: 'shown',
  proposalId: `p_${'0'.repeat(16)}`,
  kind: 'note',
  tool: 'kivo',
  route: 'chat',
  lang: 'fr',
  targets: [{ role: 'note', value: 'Notes/a.md' }],
  latencyMs: 3.6,
  model: 'qwen',
};
const target = input.targets[0];

test.each([
  ['a latency is rounded', {}, { latencyMs: 4 }],
  ['an unmeasured latency', { latencyMs: -5 }, { latencyMs: -1 }],
  ['an endless latency', { latencyMs: Infinity }, { latencyMs: 2_592_000_000 }],
  ['a key of a later build', { more: 1 }, { model: 'qwen' }],
  ['an edit', { event: 'modified', editDistance: 1e9 }, { editDistance: 10_000_000 }],
])('%s is stored in its bounds', (_case, change, stored) => {
  expect(clampJournalInput({ ...input, ...change })).toMatchObject(stored);
});

test.each([
  ['an unknown kind', { kind: 'poem' }],
  ['no latency', { latencyMs: undefined }],
  ['an edit without its size', { event: 'modified' }],
  ['a decision that is null', { decideId: null }],
  ['too many targets', { targets: Array(33).fill(target) }],
  ['a blank target', { targets: [{ ...target, value: '  ' }] }],
  ['a target too long', { targets: [{ ...target, value: 'a'.repeat(1025) }] }],
  ['a model in capitals', { model: 'Qwen' }],
])('%s refuses the event', (_case, change) => {
  expect(clampJournalInput({ ...input, ...change })).toBeNull();
});

test('an edit distance stays with edits', () => {
  expect(clampJournalInput({ ...input, event: 'accepted', editDistance: 3 })).not.toHaveProperty(
    'editDistance',
  );
});

test.each([
  [' Qwen2.5-7B Instruct ', 'qwen2.5-7b-instruct'],
  ['--- ', 'unknown'],
  [undefined, 'unknown'],
])('the model %j is journalled as %s', (name, token) => {
  expect(journalToken(name)).toBe(token);
});

test.each([
  ['answered twice', ['shown', 'accepted', 'accepted'], 'accepted', 1],
  ['undone after a refusal', ['shown', 'rejected', 'undone'], 'rejected', 1],
  ['undone twice', ['accepted', 'undone', 'undone'], 'accepted', 1],
  ['edited, then taken', ['shown', 'modified', 'accepted', 'undone'], 'accepted', 0],
])('a proposal %s', (_case, names, terminal, anomalies) => {
  const events = names.map((event) => ({ ...input, event }) as unknown as StoredProposalEvent);
  const [fold] = foldProposals(events).values();
  expect(fold).toMatchObject({ terminal: { event: terminal }, anomalies });
});
