// The history of the assistant's proposals, in the journal files of the vault beside its changes.

import { createHash, createHmac } from 'node:crypto';
import { ulid } from '#base/common/ulid.ts';
import { answering, isMissingPath, toIpcError } from '#base/main/ipc/errors.ts';
import type {
  ProposalStats,
  ProposalsAppended,
  ProposalsCleared,
  ProposalsRead,
} from '#contract/channels/proposal-journal.ts';
import { approvesWrite } from '../../common/registry/permissions.ts';
import {
  clampJournalEvent,
  clampJournalInput,
  JOURNAL_BATCH_MAX,
  JOURNAL_LATENCY_UNKNOWN,
  type StoredProposalEvent,
  toJournalEvent,
} from '../../common/registry/proposal-events.ts';
import { openProposals, type ProposalFold } from '../../common/registry/proposal-fold.ts';
import {
  createJournalParser,
  type ParsedJournal,
  serializeJournalEvent,
} from '../../common/registry/proposal-lines.ts';
import type { WriteContext } from '../../common/registry/write-context.ts';
import {
  activeJournalName,
  JOURNAL_DIR,
  parseJournalFileName,
  validateWriteJournalEvent,
  type WriteJournalEvent,
} from '../../common/registry/write-event.ts';
import { safeVaultPath } from '../safe-path.ts';
import { disk } from './disk.ts';
import {
  appendLines,
  enqueue,
  JOURNAL_HASH_HEX,
  journalDeviceToken,
  journalRun,
  listJournal,
  loadKey,
} from './journal.ts';

const SCOPE = 'proposal-journal';

/** Journals what pages report. An invalid event is refused whole and counted. */
export async function appendJournalEvents(inputs: unknown): Promise<ProposalsAppended> {
  const { root } = journalRun;
  if (!Array.isArray(inputs) || inputs.length === 0) return { ok: false, error: 'invalid_payload' };
  if (inputs.length > JOURNAL_BATCH_MAX) return { ok: false, error: 'batch_too_large' };
  if (!root) return { ok: false, error: 'no_vault_root' };
  const valid = inputs.map(clampJournalInput).filter((input) => input !== null);
  if (valid.length === 0) return { ok: false, error: 'invalid_event', refused: inputs.length };

  return answerInTurn(async () => {
    safeVaultPath(root, JOURNAL_DIR); // a vault that is gone is never made again by its journal
    await closeOpenProposals(root);
    const device = await journalDeviceToken();
    const key = await loadKey(true, root);
    const digest = (value: string) =>
      createHmac('sha256', key!)
        .update(value.normalize('NFC'))
        .digest('hex')
        .slice(0, JOURNAL_HASH_HEX);
    const events = valid.map((input) => toJournalEvent(input, device, digest));
    const lines = toLines(events);
    const refused = inputs.length - lines.length;
    if (lines.length === 0) return { ok: false, error: 'invalid_event', refused };
    await appendLines(journalPath(root, activeJournalName(device)), lines, false);
    return { ok: true, written: lines.length, refused };
  });
}

export async function readJournal(): Promise<ProposalsRead> {
  const { root } = journalRun;
  if (!root) return { ok: true, events: [], badLines: 0, newerLines: 0 };
  try {
    await enqueue(() => closeOpenProposals(root));
    const { events, badLines, newerLines } = await readFiles(root, await listJournal(root));
    return { ok: true, events, badLines, newerLines };
  } catch (error) {
    const { code } = toIpcError(error, SCOPE);
    return { ok: false, events: [], badLines: 0, newerLines: 0, error: code };
  }
}

/** For the settings: changes nothing and waits for nobody. */
export async function journalStats(): Promise<ProposalStats> {
  const { root } = journalRun;
  const none = { events: 0, proposals: 0, bytes: 0, devices: 0 };
  if (!root) return { ok: true, ...none };
  try {
    const names = await listJournal(root);
    const { events, bytes } = await readFiles(root, names);
    const proposals = new Set(events.map(({ proposalId }) => proposalId)).size;
    const devices = new Set(names.map((name) => parseJournalFileName(name)?.device)).size;
    return { ok: true, events: events.length, proposals, bytes, devices };
  } catch {
    return { ok: false, ...none };
  }
}

/** Has every reader forget the feedback so far. No line is removed. */
export async function clearJournal(context: WriteContext): Promise<ProposalsCleared> {
  const { root } = journalRun;
  if (!root) return { ok: false, error: 'no_vault_root' };
  if (context.actor !== 'user' || context.confirmed !== true) {
    return { ok: false, error: 'WRITE_CONFIRMATION_REQUIRED' };
  }
  if (!approvesWrite(context.approvedPaths, JOURNAL_DIR, root)) {
    return { ok: false, error: 'WRITE_NOT_APPROVED' };
  }
  return answerInTurn(async () => {
    await closeOpenProposals(root);
    const device = await journalDeviceToken();
    const event = resetEvent(device, journalRun.now());
    if (!validateWriteJournalEvent(event)) throw new Error('invalid feedback reset');
    await appendLines(journalPath(root, activeJournalName(device)), [JSON.stringify(event)], true);
    return { ok: true, removed: 0 };
  });
}

function resetEvent(device: string, now: number): WriteJournalEvent {
  const id = ulid(now);
  return {
    v: 2,
    id,
    actionId: id,
    ts: now,
    device,
    actor: 'user',
    action: 'feedback_reset',
    target: `target:${createHash('sha256').update('feedback').digest('hex')}`,
    hash_before: null,
    hash_after: null,
    source: 'feedback',
    reason: 'user-reset',
    phase: 'committed',
    trust: 'Suggest',
  };
}

/**
 * Proposals that an earlier run of this device left without an answer were ignored: says so once a
 * run. Only from within the queue.
 */
async function closeOpenProposals(root: string): Promise<void> {
  const run = journalRun;
  run.proposalsClosed ??= appendIgnored(root);
  try {
    await run.proposalsClosed;
  } catch (error) {
    delete run.proposalsClosed; // the next use tries again
    console.warn(`[${SCOPE}] reprise impossible :`, error);
  }
}

async function appendIgnored(root: string): Promise<void> {
  const device = await journalDeviceToken();
  const names = await listJournal(root);
  const own = names.filter((name) => parseJournalFileName(name)?.device === device);
  if (own.length === 0) return;
  const { events } = await readFiles(root, own);
  const now = journalRun.now();
  const lines = toLines(openProposals(events).map((fold) => ignoredEvent(fold, now)));
  await appendLines(journalPath(root, activeJournalName(device)), lines, false);
}

function ignoredEvent({ shown, first }: ProposalFold, ts: number): StoredProposalEvent | null {
  const { editDistance: _, ...fields } = shown ?? first;
  return clampJournalEvent({
    ...fields,
    ts,
    event: 'ignored',
    latencyMs: JOURNAL_LATENCY_UNKNOWN,
    targetsHash: shown?.targetsHash ?? [],
  });
}

function toLines(events: readonly (StoredProposalEvent | null)[]): string[] {
  return events.flatMap((event) => (event && serializeJournalEvent(event)) ?? []);
}

/** The events of all files that no reset hides, in reading order. */
async function readFiles(root: string, names: readonly string[]) {
  const files: ParsedJournal[] = [];
  let bytes = 0;
  for (const name of names) {
    const file = await readFile(journalPath(root, name));
    if (!file) continue; // vanished meanwhile
    files.push(file.parsed);
    bytes += file.size;
  }
  const resetTs = Math.max(0, ...files.map((file) => file.resetTs));
  // A file whose own last reset is the latest one was cut there already.
  const events = files.flatMap((file) =>
    file.resetTs === resetTs ? file.events : file.events.filter(({ ts }) => ts > resetTs),
  );
  const sum = (key: 'badLines' | 'newerLines') => files.reduce((all, file) => all + file[key], 0);
  return { events, badLines: sum('badLines'), newerLines: sum('newerLines'), bytes };
}

async function readFile(path: string) {
  try {
    const file = await disk.open(path);
    const parser = createJournalParser();
    const { size } = await file.stat();
    for await (const line of file.readLines()) parser.add(line); // closes the file
    return { parsed: parser.end(), size };
  } catch (error) {
    if (!isMissingPath(error)) throw error;
    return undefined;
  }
}

/** Runs `operation` in the journal's queue; a failure becomes an answer that pages may see. */
function answerInTurn<Answer>(operation: () => Promise<Answer>) {
  return answering(SCOPE, () => enqueue(operation));
}

function journalPath(root: string, name: string): string {
  return safeVaultPath(root, `${JOURNAL_DIR}/${name}`);
}
