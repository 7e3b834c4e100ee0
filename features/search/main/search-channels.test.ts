import { expect, test } from 'vitest';
import { normalizeSearchRequest } from './search-channels.ts';

test.each([
  ['a bare text', ' budget 2025 ', { query: 'budget 2025' }],
  ['nothing', undefined, undefined],
  ['blanks', { query: ' ' }, undefined],
  ['a number as text', { query: 'a', topK: '7' }, { query: 'a', topK: 7 }],
  ['halves', { query: 'a', topK: 2.5 }, { query: 'a', topK: 3 }],
  ['no number', { query: 'a', topK: 'abc' }, { query: 'a' }],
  ['a negative number', { query: 'a', topK: -2 }, { query: 'a' }],
  ['a path', { query: 'a', contextPath: ' a..b.md ' }, { query: 'a', contextPath: 'a..b.md' }],
  ['a way out', { query: 'a', contextPath: '../x.md' }, { query: 'a' }],
  ['a hidden way out', { query: 'a', contextPath: 'a\\..\\b.md' }, { query: 'a' }],
  ['another disk', { query: 'a', contextPath: 'C:\\x.md' }, { query: 'a' }],
  ['the root', { query: 'a', contextPath: '/abs/x.md' }, { query: 'a' }],
])('a question may be sent as %s', (_case, sent, request) => {
  expect(normalizeSearchRequest(sent)).toEqual(request);
});
