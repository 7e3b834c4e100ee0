/*
 * Follows proposals from being shown to being settled, through a journal that hands its events
 * over in batches. The clock is moved by hand, which makes latencies exact, and `flush` has to be
 * awaited before the batches are looked at.
 */
import { expect, test } from 'vitest';
import { createProposalJournal, type ProposalFeatures } from './proposal-tracker.ts';

const features: ProposalFeatures = {
  kind: 'reorg',
  tool: 'Inbox Triage',
  route: 'reorg',
  lang: 'English',
  model: 'Qwen2.5-7B-Instruct',
  targets: [{ role: 'from', value: ' a.md ' }],
};

function createJournal() {
  const batches: { event: string; latencyMs: number; [field: string]: unknown }[][] = [];
  // Serves as both wall clock and monotonic clock.
  let clock = 0;
  const journal = createProposalJournal({
    append: (events) => void batches.push(events as never),
    now: () => clock,
    monotonic: () => clock,
  });
  return { journal, batches, pass: (ms: number) => void (clock += ms) };
}

test('a proposal is settled once, and only a yes can be taken back', async () => {
  const { journal, batches, pass } = createJournal();
  const proposal = journal.shown(features, { key: 'one' });
  pass(40);
  expect(proposal.undone()).toBe(false);
  // A modification does not settle the proposal, so it can still be accepted.
  expect([proposal.modified({ editDistance: 2.4 }), proposal.accepted()]).toEqual([true, true]);
  expect([proposal.accepted(), proposal.rejected()]).toEqual([false, false]);
  // The trip through JSON shows that a ticket can be stored as text and resumed later.
  const ticket = JSON.parse(JSON.stringify(journal.of('one')!.ticket()));
  pass(10);
  expect(journal.resume(ticket)!.undone()).toBe(true);
  await journal.flush();
  // Accepted at 40 after being shown at 0; undone at 50, counted from the acceptance, gives 10.
  expect(batches.flat().map(({ event, latencyMs }) => [event, latencyMs])).toEqual([
    ['shown', -1],
    ['modified', -1],
    ['accepted', 40],
    ['undone', 10],
  ]);
  expect(batches[0]![0]).toMatchObject({
    tool: 'inbox-triage',
    lang: 'en',
    model: 'qwen2.5-7b-instruct',
    targets: [{ role: 'from', value: 'a.md' }],
  });
});

test('what one moment brings leaves in few messages, and what stays open was ignored', async () => {
  const { journal, batches } = createJournal();
  // 60 proposals go to `inbox`, the last 5 to `other`.
  for (let at = 0; at < 65; at++) journal.shown(features, { scope: at < 60 ? 'inbox' : 'other' });
  expect(journal.closeScope('inbox')).toBe(60);
  await journal.flush();
  // 65 shown and 60 closed make 125 events: a batch of 64, then the remaining 61.
  expect(batches.map(({ length }) => length)).toEqual([64, 61]);
  expect(journal.stats()).toEqual({ emitted: 125, dropped: 0, open: 5 });
});
