// What became of each proposal, put together from the steps of its life.

import type { StoredProposalEvent } from './proposal-events.ts';

/** What became of one proposal. */
export interface ProposalFold {
  proposalId: string;
  first: StoredProposalEvent;
  shown?: StoredProposalEvent;
  modifications: StoredProposalEvent[];
  terminal?: StoredProposalEvent;
  undone?: StoredProposalEvent;
  /** Events that no proposal can have at that point of its life. */
  anomalies: number;
}

/** By proposal, in the order of their first events. */
export function foldProposals(events: readonly StoredProposalEvent[]): Map<string, ProposalFold> {
  const folds = new Map<string, ProposalFold>();
  for (const event of events) {
    const { proposalId } = event;
    const fold = folds.get(proposalId) ?? {
      proposalId,
      first: event,
      modifications: [],
      anomalies: 0,
    };
    folds.set(proposalId, fold);
    if (!addToFold(fold, event)) fold.anomalies++;
  }
  return folds;
}

/** Proposals that nobody has answered. */
export function openProposals(events: readonly StoredProposalEvent[]): ProposalFold[] {
  return [...foldProposals(events).values()].filter(({ terminal }) => !terminal);
}

function addToFold(fold: ProposalFold, event: StoredProposalEvent): boolean {
  if (event.event === 'undone') {
    if (fold.terminal?.event !== 'accepted' || fold.undone) return false;
    fold.undone = event;
    return true;
  }
  if (fold.terminal) return false;
  if (event.event === 'modified') fold.modifications.push(event);
  else if (event.event !== 'shown') fold.terminal = event;
  else if (fold.shown) return false;
  else fold.shown = event;
  return true;
}
