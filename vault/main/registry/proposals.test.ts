import { appendFile, readdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import type { StoredProposalEvent } from '../../common/registry/proposal-events.ts';
import { initProposalJournal } from './journal.ts';
import { appendJournalEvents, clearJournal, journalStats, readJournal } from './proposals.ts';
import { confirmed, openTestVault } from './testing.ts';

const NOW = 1_800_000_000_000;
const deviceId = async () => 'this computer';

function proposal(number: number, event = 'shown', value = 'Notes/été.md') {
  return {
    ts: NOW + number,
    event,
    proposalId: `p_${String(number).padStart(16, '0')}`,
    kind: 'note',
    tool: 'kivo',
    route: 'chat',
    lang: 'fr',
    targets: [{ role: 'note', value }],
    latencyMs: 10,
    model: 'qwen',
  };
}

async function openJournal(now = () => NOW + 1000) {
  const vault = await openTestVault();
  const folder = join(vault.root, '.orvane/journal');
  const start = () => initProposalJournal(vault.root, { now, deviceId });
  start();
  const text = async () => {
    const name = (await readdir(folder)).find((file) => file.endsWith('.jsonl'));
    return readFile(join(folder, name!), 'utf8');
  };
  return { ...vault, folder, start, text };
}

test('what is reported can be read again, but no path is told', async () => {
  const { text } = await openJournal();
  const events = [
    proposal(1),
    { ...proposal(2), kind: 'poem' },
    proposal(3, 'shown', 'Notes/e\u0301te\u0301.md'),
  ];
  expect(await appendJournalEvents(events)).toEqual({ ok: true, written: 2, refused: 1 });
  expect(await text()).not.toContain('Notes');
  const read = await readJournal();
  expect(read).toMatchObject({ ok: true, badLines: 0, events: [{ kind: 'note' }, {}] });
  const [composed, decomposed] = read.events.map((event) => event.targetsHash);
  expect(decomposed).toEqual(composed);
});

test.each([
  ['nothing', [], 'invalid_payload'],
  ['no list', {}, 'invalid_payload'],
  ['too many events', Array(65).fill(proposal(1)), 'batch_too_large'],
  ['only invalid events', [{}], 'invalid_event'],
])('%s is refused', async (_case, events, error) => {
  const { folder } = await openJournal();
  expect(await appendJournalEvents(events)).toMatchObject({ ok: false, error });
  await expect(readdir(folder)).rejects.toThrow('ENOENT');
});

test('a proposal without an answer was ignored, says the next run', async () => {
  const { start } = await openJournal();
  await appendJournalEvents([proposal(1), proposal(2), proposal(2, 'accepted')]);
  start();
  const read = await readJournal();
  expect(read.events).toHaveLength(4);
  expect(read.events.at(-1)).toMatchObject({
    event: 'ignored',
    proposalId: proposal(1).proposalId,
    latencyMs: -1,
    targetsHash: (read.events[0] as StoredProposalEvent).targetsHash,
  });
});

test('damaged and newer lines are counted and left alone', async () => {
  const { folder, text } = await openJournal();
  await appendJournalEvents([proposal(1)]);
  const [name] = (await readdir(folder)).filter((file) => file.endsWith('.jsonl'));
  await appendFile(join(folder, name!), '{"v":3}\n{"v":1,"ts":18');
  await appendJournalEvents([proposal(2)]);
  expect(await readJournal()).toMatchObject({ events: [{}, {}], badLines: 1, newerLines: 1 });
  expect(await text()).toContain('{"v":1,"ts":18\n');
});

test('after a reset only later feedback counts, on every device', async () => {
  let now = NOW + 10;
  const { folder, root } = await openJournal(() => now);
  await appendJournalEvents([proposal(1, 'accepted'), proposal(10, 'accepted')]);
  expect(await clearJournal(confirmed('.orvane/journal'))).toEqual({ ok: true, removed: 0 });
  await appendJournalEvents([{ ...proposal(11, 'accepted'), ts: NOW + 10 }]);
  const [name] = (await readdir(folder)).filter((file) => file.endsWith('.jsonl'));
  const other = (await readFile(join(folder, name!), 'utf8')).split('\n').slice(0, 2).join('\n');
  await appendFile(join(folder, `${'f'.repeat(16)}.jsonl`), other);
  now += 1;
  initProposalJournal(root, { now: () => now, deviceId });
  expect((await readJournal()).events).toMatchObject([{ proposalId: proposal(11).proposalId }]);
  expect(await journalStats()).toMatchObject({ ok: true, events: 1, proposals: 1, devices: 2 });
});

test('only the user, having confirmed, can have feedback forgotten', async () => {
  await openJournal();
  const allowed = confirmed('.orvane/journal');
  expect(await clearJournal({ ...allowed, actor: 'system' })).toMatchObject({
    error: 'WRITE_CONFIRMATION_REQUIRED',
  });
  expect(await clearJournal(confirmed('Notes'))).toMatchObject({ error: 'WRITE_NOT_APPROVED' });
});

test('a vault that is gone is not made again', async () => {
  const { root } = await openJournal();
  await rm(root, { recursive: true });
  expect(await appendJournalEvents([proposal(1)])).toMatchObject({ code: 'VAULT_ROOT_MISSING' });
  expect(await readJournal()).toMatchObject({ ok: true, events: [] });
});
