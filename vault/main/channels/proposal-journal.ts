// The history of the assistant's proposals, for pages that report, read, count or forget it.

import { handleTrusted } from '#base/main/ipc/guard.ts';
import { approvesWrite } from '../../common/registry/permissions.ts';
import { fail } from '../../common/registry/refusals.ts';
import { JOURNAL_DIR } from '../../common/registry/write-event.ts';
import { currentWriteContext, handleRegisteredWrite } from '../registry/call-context.ts';
import {
  appendJournalEvents,
  clearJournal,
  journalStats,
  readJournal,
} from '../registry/proposals.ts';

export function registerProposalJournalHandlers(): void {
  handleRegisteredWrite('proposalJournal:append', (_event, payload) => {
    const { approvedPaths } = currentWriteContext();
    if (!approvesWrite(approvedPaths, JOURNAL_DIR, '')) fail('WRITE_NOT_APPROVED');
    return appendJournalEvents((payload as { events?: unknown } | null | undefined)?.events);
  });
  handleTrusted('proposalJournal:read', () => readJournal());
  handleTrusted('proposalJournal:stats', () => journalStats());
  handleRegisteredWrite('proposalJournal:clear', () => clearJournal(currentWriteContext()));
}
