/*
 * Checks the bridge that pages call, built from its description `BRIDGE` over a fake channel.
 * `openBridge` gives each test its own bridge, a list of what was sent and a `push` that plays the
 * other side. Requests are judged by the exact channel and arguments that went out, events by what
 * the page's callbacks heard. Counts of members guard the description itself.
 */
import { expect, test, vi } from 'vitest';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { BRIDGE, type OrvaneBridge } from './bridge.ts';
import { buildBridge, listMembers } from './build-bridge.ts';

const context: WriteContext = { actor: 'user', tool: 'editor' };
const bytes = new Uint8Array(1);
const PAGE = { slug: 's', html: 'h', vaultId: '/v' };

/** The bridge of a page, and what reaches the other end of its channel. */
function openBridge() {
  const sent: unknown[][] = [];
  const listeners = new Map<string, Set<(payload: unknown) => void>>();
  const bridge = buildBridge(
    BRIDGE,
    {
      // The request is noted and answered with undefined, so these tests say nothing about
      // results.
      async invoke(channel, args) {
        sent.push([channel, ...args]);
      },
      subscribe(event, listener) {
        // A set holds the same function once. A callback handed straight through twice would be
        // called once, so hearing twice means that the bridge made a listener for each
        // subscription.
        const known = listeners.get(event) ?? new Set();
        listeners.set(event, known.add(listener));
        return () => known.delete(listener);
      },
    },
    { platform: 'linux', setZoomFactor: () => {} },
  );
  const push = (event: string, payload?: unknown) => {
    for (const listener of listeners.get(event) ?? []) listener(payload);
  };
  return { bridge, sent, push };
}

test('pages find every member they were promised', () => {
  // Members that carry `unlisted` stay out of the counts below, which have to be changed along
  // with `BRIDGE`.
  const members = listMembers(BRIDGE).filter((member) => !('unlisted' in member));
  expect(Object.keys(BRIDGE)).toHaveLength(40);
  expect(members).toHaveLength(263);
  const { vault } = openBridge().bridge;
  // `keepDraft` can be called but does not show among the own properties of `vault`.
  expect(Object.getOwnPropertyNames(vault)).not.toContain('keepDraft');
  expect(vault.keepDraft).toBeTypeOf('function');
  expect(members.filter((member) => 'writes' in member && member.writes)).toHaveLength(47);
});

// Each row gives a call and the message it must become: the channel, then its arguments in order.
// The casts slip in what the types forbid, such as `more` or `exclusive: false`, to show that it
// is dropped or overruled. Omitted options take no place in a write, so the context moves up,
// while null keeps its place. For defaults, null counts as absent and 0 does not: `queryContext`
// sends 5, `recentMtimes` sends 0.
test.each<[string, (orvane: OrvaneBridge) => unknown, unknown[]]>([
  [
    'a new note never replaces one, and names its vault only',
    ({ vault }) =>
      vault.createNote('a.md', 'x', context, { vaultId: '/v', more: 1 } as { vaultId: string }),
    ['vault:write', 'a.md', 'x', { exclusive: true, vaultId: '/v' }, context],
  ],
  [
    'a new note without options',
    ({ vault }) => vault.createNote('a.md', 'x', context),
    ['vault:write', 'a.md', 'x', { exclusive: true }, context],
  ],
  [
    'a write without options',
    ({ vault }) => vault.writeNote('a.md', 'x', context),
    ['vault:write', 'a.md', 'x', context],
  ],
  [
    'a write with null as options',
    ({ vault }) => vault.writeNote('a.md', 'x', context, null),
    ['vault:write', 'a.md', 'x', null, context],
  ],
  [
    'a new page never replaces one',
    ({ kivoPages }) => kivoPages.create({ ...PAGE, exclusive: false } as typeof PAGE, context),
    ['kivoPages:save', { ...PAGE, exclusive: true }, context],
  ],
  ['a default', ({ vault }) => vault.recentMtimes(7), ['vault:recentMtimes', 7, 200]],
  ['a zero', ({ vault }) => vault.recentMtimes(7, 0), ['vault:recentMtimes', 7, 0]],
  ['null', ({ vault }) => vault.queryContext('tea', null), ['vault:queryContext', 'tea', 5]],
  ['no argument', ({ vault }) => vault.domainActivity(), ['vault:domainActivity', 30]],
  [
    'only true counts as true',
    ({ fiche }) => fiche.put('a.md', {} as never, 1, 1 as never),
    ['fiche:put', 'a.md', {}, 1, false],
  ],
  [
    'an object',
    ({ app }) => app.readLegalDoc('cgu', 'fr'),
    ['app:readLegalDoc', { id: 'cgu', lang: 'fr' }],
  ],
  [
    'a connector',
    ({ connectors }) => connectors.eventkit.postponeReminder('r', '2030-01-01'),
    ['connectors:eventkitPostponeReminder', 'r', '2030-01-01'],
  ],
  ['a theme', ({ kivoThemes }) => kivoThemes.exportFile(bytes, 'n'), ['themes:export', bytes, 'n']],
])('a request goes out as its channel expects it: %s', (_case, call, expected) => {
  const { bridge, sent } = openBridge();
  call(bridge);
  // The outer list also proves that one call sends one request.
  expect(sent).toEqual([expected]);
});

test('news of an update waits for those who subscribe late', () => {
  const { bridge, push } = openBridge();
  // Both events come before anyone listens, and just the last, version 2, is kept for later.
  push('update:ready', { version: '1' });
  push('update:ready', { version: '2' });
  const heard = vi.fn();
  const unsubscribe = bridge.app.onUpdateReady(heard);
  bridge.app.onUpdateReady(heard); // the same callback still hears each event once
  // Each of the two subscriptions is given the kept event at once, hence two calls.
  expect(heard.mock.calls).toEqual([[{ version: '2' }], [{ version: '2' }]]);
  push('update:ready', { version: '3' });
  // Version 3 adds a single call, 2 + 1, although the callback subscribed twice.
  expect(heard).toHaveBeenCalledTimes(3);
  // The two subscriptions share one callback, so ending the first ends both and version 4 is not
  // heard.
  unsubscribe();
  push('update:ready', { version: '4' });
  expect(heard).toHaveBeenCalledTimes(3);
});

test('each subscription hears of a change until it ends', () => {
  // Keeps the bridge's log line out of the test output and lets it be checked; `mockRestore` gives
  // the console back.
  const logged = vi.spyOn(console, 'info').mockImplementation(() => {});
  const { bridge, push } = openBridge();
  const heard = vi.fn();
  const unsubscribe = bridge.vault.onChanged(heard);
  bridge.vault.onChanged(heard);
  const change = { paths: ['a.md', 'b.md'], titles: {}, ts: 1 };
  push('vault:changed', change);
  // Unlike news of an update, the same callback subscribed twice hears a change twice.
  expect(heard.mock.calls).toEqual([[change], [change]]);
  expect(logged).toHaveBeenCalledWith('[vault] 2 changed path(s)');
  unsubscribe();
  // Ending a subscription again must not end the other one: the next change brings the calls from
  // 2 to 3, not to 4 and not left at 2.
  unsubscribe();
  push('vault:changed', change);
  expect(heard).toHaveBeenCalledTimes(3);
  logged.mockRestore();
});

test('an order to the page carries no argument', () => {
  const { bridge, push } = openBridge();
  const heard = vi.fn();
  bridge.settings.onOpen(heard);
  push('settings:open', { surprise: true });
  // Without arguments this demands a call that had none, so a payload passed on to the page would
  // fail here.
  expect(heard).toHaveBeenCalledWith();
});
