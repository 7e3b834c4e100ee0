// What became of a change that the user approved, or took back.

export interface Refusal {
  ok: false;
  error: string;
  /** The write itself failed: the same proposal may be written later. */
  canRetry?: true;
}

export type ApprovalResult =
  | {
      ok: true;
      /** What was written: a note's path, a deck's title or a domain of the profile. */
      written: string;
      count?: number;
      actionId?: string;
      /** The open editor took the change: there is no write to undo. */
      inEditor?: boolean;
      /** Takes it out of that editor again; false once the text has changed. */
      takeBack?(): boolean;
    }
  | Refusal;

export type UndoResult = { ok: true } | { ok: false; conflict: boolean; error?: string };
