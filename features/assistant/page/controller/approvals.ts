// What becomes of a proposal: the user says yes or no, and may take a yes back.

import { extractIpcErrorCode, ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { applyProposal } from '../tools/apply.ts';
import type { ToolSet } from '../tools/tool-set.ts';
import type { ApprovalResult, UndoResult } from './types.ts';

export interface OpenNotes {
  /** Saves what is being written in a note, if it is shown. */
  flushNote(path: string): Promise<void>;
  /** Shows a note as it is now, if it is shown. */
  refreshNote(path: string): Promise<void>;
}

export function createApprovals(tools: ToolSet, { flushNote, refreshNote }: OpenNotes) {
  return {
    async approve(proposal: ToolProposal): Promise<ApprovalResult> {
      const path = proposal.target.kind === 'vault' ? proposal.target.path : undefined;
      if (path !== undefined) await flushNote(path);
      const result = await applyProposal(proposal, tools);
      if (path !== undefined && result.ok) await refreshNote(path);
      return result;
    },

    async undoWrite(actionId: string, paths: readonly string[]): Promise<UndoResult> {
      try {
        const undo = getOrvane()?.vault?.undoWrite;
        if (!undo) throw new Error('no_bridge');
        await undo(actionId, buildWriteContext('user', 'undo', paths, { confirmed: true }));
      } catch (error) {
        if (extractIpcErrorCode(error) === 'UNDO_CONFLICT') return { ok: false, conflict: true };
        return { ok: false, conflict: false, error: ipcErrorMessage(error) };
      }
      for (const path of paths) await refreshNote(path);
      return { ok: true };
    },

    async reject(_proposal: ToolProposal): Promise<{ ok: true }> {
      return { ok: true };
    },
  };
}
