// The channels over the history of the assistant's proposals.

import type {
  ProposalJournalEvent,
  StoredProposalEvent,
} from '#vault/common/registry/proposal-events.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { IpcErrorResult } from '../error-codes.ts';

export type ProposalsAppended =
  { ok: true; written: number; refused: number } | { ok: false; error: string; refused?: number };

export type ProposalsRead =
  | { ok: true; events: StoredProposalEvent[]; badLines: number; newerLines: number }
  | { ok: false; events: []; badLines: 0; newerLines: 0; error: string };

export interface ProposalStats {
  ok: boolean;
  events: number;
  proposals: number;
  /** Of all journal files, the lines of other kinds included. */
  bytes: number;
  devices: number;
}

export type ProposalsCleared = { ok: true; removed: 0 } | { ok: false; error: string };

export interface ProposalJournalChannels {
  'proposalJournal:append': (
    payload: { events: ProposalJournalEvent[] },
    context: WriteContext,
  ) => ProposalsAppended | IpcErrorResult;
  'proposalJournal:read': () => ProposalsRead;
  'proposalJournal:stats': () => ProposalStats;
  'proposalJournal:clear': (context: WriteContext) => ProposalsCleared | IpcErrorResult;
}
