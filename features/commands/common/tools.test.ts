/*
 * Checks which tools are offered for a kind of question, and how a model's call is turned into
 * values or refused. The offers are compared as one string of names, so their order counts as much
 * as their presence. Refusals are matched by their beginning or end, since the model reads these
 * texts to correct itself.
 */
import { expect, test } from 'vitest';
import { type OfferContext, selectOfferedTools, validateToolCall } from './tools.ts';

test.each<[string, Partial<OfferContext>, string]>([
  ['a greeting', { route: 'chat' }, ''],
  ['a sum', { route: 'chat', compute: true }, 'calc date'],
  ['general knowledge', { route: 'chat', vaultBridge: true }, 'search_vault'],
  [
    'the notes',
    { route: 'vault' },
    'search_vault vault_map read_note list_recent open_note open_graph open_panel',
  ],
  ['the open note', { route: 'vault', noteFocus: true }, 'open_note open_graph open_panel'],
  [
    'the web, once it is allowed',
    { route: 'vault', noteFocus: true, webAllowed: true, serves: ({ type }) => type === 'web' },
    'web_search web_fetch read_url',
  ],
])('a question about %s gets the tools that it needs', (_case, context, names) => {
  // The case is spread last, so it may replace both defaults; the web case does so with `serves`,
  // to leave only web tools.
  const offered = selectOfferedTools({ route: 'vault', serves: () => true, ...context });
  expect(offered.map(({ name }) => name).join(' ')).toBe(names);
});

test.each([
  ['an unknown tool', 'search_notes', {}, /^unknown_tool:search_notes — outils disponibles : sea/],
  ['a missing text', 'read_note', { path: '' }, /^invalid_params:read_note — « path » manquant/],
  ['a number for a text', 'read_note', { path: 3 }, /« path » doit être du texte$/],
])('%s is told to the model', (_case, tool, params, error) => {
  expect(validateToolCall({ tool, params })).toMatchObject({ error: expect.stringMatching(error) });
});

test('numbers come within their range, and what a tool does not know is dropped', () => {
  const call = { tool: 'date', params: { op: 'add', days: '99999', extra: 'x' } };
  expect(validateToolCall(call)).toMatchObject({ values: { op: 'add', days: 36_600 } });
  // `abc` gives the fallback 0, which is not raised to the range's minimum of 1.
  const search = { tool: 'search_vault', params: { query: 'a', limit: 'abc' } };
  expect(validateToolCall(search)).toMatchObject({ values: { limit: 0 } });
});
