import { mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { readStorageCanary, storeVerdict, writeStorageCanary } from './canary.ts';
import {
  appendPersistenceJournal,
  formatPersistenceJournalLine,
  parsePersistenceJournalEntry,
} from './journal.ts';

const TOKEN = '3f2c1a8e-1b2c';
const detail = { local: 4, mirror: null, decision: 'local', same: null };
const report = {
  universeId: 'u_a1',
  backup: 'ok',
  local: ['WORK_TYPE'],
  restored: [],
  absent: ['HIDDEN_PATHS'],
  canary: { seen: null, next: TOKEN },
  keys: { WORK_TYPE: { ...detail, value: 'design' } },
  note: 'private',
};

test('a line holds names and sizes, and nothing else that a page sent', () => {
  const entry = parsePersistenceJournalEntry(report)!;
  const stamp = {
    at: '2026-12-01T00:00:00.000Z',
    version: '1',
    platform: 'linux/x64',
    channel: '',
  };
  expect(formatPersistenceJournalLine(entry, { ...stamp, store: 'first' })).toBe(
    '{"at":"2026-12-01T00:00:00.000Z","version":"1","platform":"linux/x64","universe":"u_a1",' +
      '"store":"first","backup":"ok","local":["WORK_TYPE"],"restored":[],"absent":["HIDDEN_PATHS"],' +
      '"keys":{"WORK_TYPE":{"local":4,"mirror":null,"decision":"local","same":null}}}\n',
  );
});

test.each([
  ['no report', null],
  ['another vault id', { ...report, universeId: 'a' }],
  ['a key that is not copied', { ...report, local: ['THEME'] }],
  ['too many keys', { ...report, local: Array(65).fill('WORK_TYPE') }],
  ['half a canary', { ...report, canary: { next: TOKEN } }],
  ['a canary that could be anything', { ...report, canary: { seen: null, next: 'a b c d e' } }],
  ['a null canary', { ...report, canary: null }],
  ['half a byte', { ...report, keys: { WORK_TYPE: { ...detail, local: 1.5 } } }],
  ['no comparison', { ...report, keys: { WORK_TYPE: { ...detail, same: undefined } } }],
])('%s is refused whole', (_case, sent) => {
  expect(parsePersistenceJournalEntry(sent)).toBeNull();
});

test.each([
  [null, TOKEN, 'first'],
  [TOKEN, TOKEN, 'same'],
  [TOKEN, null, 'missing'],
  [TOKEN, 'older-one', 'stale'],
])('left %s, found %s: %s', (stored, seen, verdict) => {
  expect(storeVerdict(stored, seen)).toBe(verdict);
});

let folder: string;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'orvane-journal-'));
});
afterEach(() => rm(folder, { recursive: true }));

test('the journal keeps two generations', async () => {
  const path = join(folder, 'persistence.log');
  await writeFile(`${path}.old`, 'oldest');
  await writeFile(path, 'x'.repeat(262_143));
  appendPersistenceJournal(path, 'y');
  appendPersistenceJournal(path, 'z');
  expect(await readFile(path, 'utf8')).toBe('z');
  expect((await readFile(`${path}.old`, 'utf8')).endsWith('xy')).toBe(true);
});

test('the canary outlives the run; a bad token does not replace it', async () => {
  const path = join(folder, 'storage-canary.json');
  expect(readStorageCanary(path)).toBeNull();
  expect(writeStorageCanary(path, TOKEN)).toEqual({ ok: true });
  expect(writeStorageCanary(path, 'short')).toEqual({ ok: false });
  expect(readStorageCanary(path)).toBe(TOKEN);
  expect(await readdir(folder)).toEqual(['storage-canary.json']);
});
