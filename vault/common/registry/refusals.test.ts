import { expect, test } from 'vitest';
import { blockCauseOf, registryBlocked } from './refusals.ts';

test.each([
  ['another cause', { code: 'WRITE_REGISTRY_BLOCKED', blockCause: 'moon' }],
  ['another code', { code: 'WRITE_CONFLICT', blockCause: 'key_lost' }],
  ['a text', 'WRITE_REGISTRY_BLOCKED'],
  ['nothing', null],
])('%s is no block', (_case, error) => {
  expect(blockCauseOf(error)).toBeNull();
});

test('a block tells its cause', () => {
  try {
    registryBlocked('journal_missing');
  } catch (error) {
    expect(blockCauseOf(error)).toBe('journal_missing');
  }
  expect.assertions(1);
});
