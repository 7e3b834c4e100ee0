// What becomes of a proposal: the user says yes or no, and may take a yes back.

import { extractIpcErrorCode, ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { recordOutcomeEpisode } from '#features/memory/page/client.ts';
import { proposalDecided, proposalUndone } from '#features/review/page/proposals/chat-tracker.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import { applyProposal, NOTE_CHANGED } from '../tools/apply.ts';
import type { ApprovalResult, Refusal, UndoResult } from '../tools/approval-result.ts';
import { rememberRefusal } from '../tools/identity.ts';
import { noteHash } from '../tools/note-hash.ts';
import { type EditProposal, isEditProposal, reapplyEdit } from '../tools/propose-edit.ts';
import type { ToolSet } from '../tools/tool-set.ts';

export interface OpenNotes {
  /** Saves what is being written in a note, if it is shown. */
  flushNote(path: string): Promise<void>;
  /** The text that is being written in an open note; null when there is none. */
  noteDraft(path: string): string | null;
  /** Changes a text that is being written, as if the user had typed it. */
  applyNoteEdit(path: string, before: string, after: string): 'applied' | 'changed' | 'not-editing';
  /** Shows a note as it is now, if it is shown. */
  refreshNote(path: string): Promise<void>;
}

const OVERTAKEN = { ok: false, error: NOTE_CHANGED } as const;

export function createApprovals(tools: ToolSet, notes: OpenNotes, vaultId: () => string) {
  const { noteDraft, applyNoteEdit, flushNote, refreshNote } = notes;
  /** What became of notes by a yes: the other proposals of the same turn still hold. */
  const approvedTexts = new Map<string, string>();
  /** By the entry of the history that it made. */
  const written = new Map<string, ToolProposal>();

  async function textHashOf(path: string): Promise<string | null> {
    const text = noteDraft(path) ?? (await tools.readNote(path).catch(() => null));
    return text === null ? null : noteHash(text);
  }

  /** An edit says itself what it needs; all else was drawn from the whole note as it was. */
  async function isOutdated(proposal: ToolProposal): Promise<boolean> {
    const { noteScope } = proposal;
    if (!noteScope) return false;
    const hash = await textHashOf(noteScope.path);
    if (hash === null || noteScope.vaultId !== vaultId()) return true;
    const known = [noteScope.textHash, approvedTexts.get(noteScope.path)];
    return !isEditProposal(proposal) && !known.includes(hash);
  }

  /** Into the text that is being written, if there is one; undefined when there is none. */
  function editInPlace(proposal: EditProposal, path: string): ApprovalResult | undefined {
    const draft = noteDraft(path);
    if (draft === null) return undefined;
    const next = reapplyEdit(proposal, draft);
    if (next === null) return OVERTAKEN;
    const answer = applyNoteEdit(path, draft, next);
    if (answer === 'not-editing') return undefined;
    if (answer === 'changed') return OVERTAKEN;
    const takeBack = () => applyNoteEdit(path, next, draft) === 'applied';
    return { ok: true, written: path, inEditor: true, takeBack };
  }

  /** The same change to the note as it is now; null when it no longer fits. */
  async function renewed(proposal: EditProposal, path: string): Promise<ToolProposal | null> {
    const text = await tools.readNote(path);
    const content = text === null ? null : reapplyEdit(proposal, text);
    return text === null || content === null
      ? null
      : { ...proposal, content, baseHash: noteHash(text) };
  }

  async function write(proposal: ToolProposal, path: string): Promise<ApprovalResult> {
    const isEdit = isEditProposal(proposal);
    const inPlace = isEdit && editInPlace(proposal, path);
    if (inPlace) return inPlace;
    await flushNote(path);
    const current = isEdit ? await renewed(proposal, path) : proposal;
    if (!current) return OVERTAKEN;
    const result = await applyProposal(current, tools);
    if (result.ok) await refreshNote(path);
    return result;
  }

  async function carryOut(proposal: ToolProposal): Promise<ApprovalResult> {
    if (proposal.target.kind !== 'vault') return applyProposal(proposal, tools);
    if (await isOutdated(proposal)) return OVERTAKEN;
    const { path } = proposal.target;
    const result = await write(proposal, path);
    const hash = result.ok ? await textHashOf(path) : null;
    if (hash !== null) approvedTexts.set(path, hash);
    return result;
  }

  return {
    async approve(proposal: ToolProposal, madeFrom = proposal.madeFrom): Promise<ApprovalResult> {
      const result = await carryOut({ ...proposal, ...(madeFrom && { madeFrom }) });
      if (result.ok || !result.canRetry) proposalDecided(proposal, 'accepted');
      if (!result.ok) return result;
      const { takeBack } = result;
      if (result.actionId !== undefined) written.set(result.actionId, proposal);
      if (!takeBack) return result;
      return {
        ...result,
        takeBack() {
          const isBack = takeBack();
          if (isBack) takenBack(proposal);
          return isBack;
        },
      };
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
      const undone = written.get(actionId);
      if (undone) takenBack(undone);
      for (const path of paths) await refreshNote(path);
      return { ok: true };
    },

    async reject(proposal: ToolProposal): Promise<{ ok: true } | Refusal> {
      proposalDecided(proposal, 'rejected');
      const { target } = proposal;
      if (target.kind !== 'identity' || !tools.profile) return { ok: true };
      return rememberRefusal(target, tools.profile);
    },
  };
}

/** Else Kivo would go on remembering the yes alone. */
function takenBack(proposal: ToolProposal): void {
  proposalUndone(proposal);
  void recordOutcomeEpisode(`Proposition annulée : ${proposal.title}`, 'proposal');
}
