/*
 * Pins down the rules for sessions with plain values and made-up times, without bus or timers. The
 * first tests cover how long a yes lasts, which sessions survive pruning and how a revoked one
 * returns. The others combine the level the user chose, the kind of proposal and the calls since
 * the last web page, which together decide whether something is written unasked.
 */
import { expect, test } from 'vitest';
import {
  autoAcceptDecision,
  grantMcpSession,
  mcpSessionState,
  newMcpSession,
  normalizeMcpScopes,
  pruneMcpSessions,
  revokeMcpSession,
  webReadCooldown,
} from './sessions.ts';

const MINUTE = 60_000;

// No lifetime means an hour; what is given is held between 1 and 720 minutes, so a whole day, 1440
// minutes, becomes 720.
test.each([
  ['none', undefined, 60],
  ['half a minute', MINUTE / 2, 1],
  ['a whole day', 24 * 60 * MINUTE, 720],
  ['a negative one', -5, 1],
])('with a lifetime of %s a yes holds for minutes', (_case, lifetime, minutes) => {
  // The unknown scope 'x' is dropped, and the others come out in a fixed order, not in the given
  // one.
  const session = grantMcpSession(newMcpSession('a', 'A', 0), ['web', 'read', 'x'], lifetime, 0);
  expect(session).toMatchObject({ expiresAt: minutes * MINUTE, scopes: ['read', 'web'] });
  // The end itself no longer belongs to the permission: at exactly expiresAt it is over.
  expect(mcpSessionState(session, session.expiresAt)).toBe('expired');
});

test('the newest live sessions stay, and a revoked one comes back by a yes only', () => {
  const sessions = [1, 2, 3, 4, 5, 6].map((time) => newMcpSession(String(time), 'A', time));
  const revoked = revokeMcpSession(newMcpSession('7', 'A', 7), 8);
  // Of seven sessions the revoked one goes although it is the newest, and of the six others the
  // last four stay, in their old order.
  expect(
    pruneMcpSessions([...sessions, revoked], 9)
      .map(({ id }) => id)
      .join(''),
  ).toBe('3456');
  expect(mcpSessionState(revokeMcpSession(revoked, 9), 9)).toBe('revoked');
  expect(grantMcpSession(revoked, ['read'], MINUTE, 9)).not.toHaveProperty('revokedAt');
  // A bare string is not taken for a list of one scope.
  expect(normalizeMcpScopes('read')).toEqual([]);
});

const vault = { kind: 'vault', path: 'A.md' } as const;
/**
 * A baseHash of null stands for a note that does not exist yet; edit differs from it by nothing
 * but having one.
 */
const newNote = { kind: 'note', target: vault, baseHash: null } as const;
const edit = { ...newNote, baseHash: 'x' } as const;
const links = { ...newNote, kind: 'links' } as const;
const deck = { kind: 'flashcards', target: { kind: 'deck', deckId: 'd', deckTitle: 'D' } } as const;
const profile = {
  kind: 'identity',
  target: { kind: 'identity', domain: 'style', line: '' },
} as const;

// The three words are the answers at the levels off, create and all, in this order. "held" means
// not accepted, with a reason to hold; "ask" means not accepted, without one.
test.each([
  ['a new note', newNote, 'ask yes yes'],
  ['a deck', deck, 'ask yes yes'],
  ['a note that is there', edit, 'ask ask held'],
  ['links', links, 'ask ask held'],
  ['the profile', profile, 'ask ask ask'],
] as const)(
  'right after a web page, %s is written unasked as far as allowed',
  (_case, proposal, answers) => {
    const cooldown = webReadCooldown(0, 'web_fetch');
    const decided = (['off', 'create', 'all'] as const).map((level) => {
      const { auto, holdReason } = autoAcceptDecision(level, proposal, cooldown);
      return auto ? 'yes' : holdReason ? 'held' : 'ask';
    });
    expect(decided.join(' ')).toBe(answers);
  },
);

test('an edit waits during three calls after a web page', () => {
  let cooldown = webReadCooldown(0, 'web_fetch');
  // The decision is taken before the call is counted, so the first three find the wait still
  // running and the fourth is free.
  const held = [1, 2, 3, 4].map(() => {
    const { auto } = autoAcceptDecision('all', edit, cooldown);
    cooldown = webReadCooldown(cooldown, 'propose_note');
    return !auto;
  });
  expect(held).toEqual([true, true, true, false]);
});
