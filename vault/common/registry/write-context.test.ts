import { expect, test } from 'vitest';
import { requireWriteContext } from './write-context.ts';

const context = { actor: 'user', tool: 'editor' };

test.each([
  ['the least one', context],
  ['a job', { ...context, actor: `job:${'a'.repeat(48)}` }],
  ['the longest tool', { ...context, tool: 'a'.repeat(64) }],
  ['a field of a later version', { ...context, note: 'kept' }],
  ['everything', { ...context, role: 'work', origin: 'ai', proposalId: `p_${'0'.repeat(16)}` }],
])('a change may carry %s', (_case, value) => {
  expect(() => requireWriteContext(value)).not.toThrow();
});

test.each([
  ['no context', undefined],
  ['a text in its place', 'Notes/a.md'],
  ['a nameless job', { ...context, actor: 'job:' }],
  ['a job name too long', { ...context, actor: `job:${'a'.repeat(49)}` }],
  ['an actor in capitals', { ...context, actor: 'User' }],
  ['a tool in capitals', { ...context, tool: 'Editor' }],
  ['a tool too long', { ...context, tool: 'a'.repeat(65) }],
  ['a line break after the tool', { ...context, tool: 'editor\n' }],
  ['an unknown role', { ...context, role: 'boss' }],
  ['a proposal in capitals', { ...context, proposalId: `p_${'A'.repeat(16)}` }],
  ['a confirmation in words', { ...context, confirmed: 'true' }],
  ['an approval that is no path', { ...context, approvedPaths: ['a.md', 5] }],
])('a change is refused with %s', (_case, value) => {
  expect(() => requireWriteContext(value)).toThrow('WRITE_CONTEXT_REQUIRED');
});
