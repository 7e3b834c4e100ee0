// How far a source has come on its way to notes.

import type { TextValues } from '#contract/texts/lookup.ts';

export interface CreatedNote {
  path: string;
  title: string;
}

export type IngestPhase =
  | 'parsing'
  | 'chunking'
  | 'atomizing'
  | 'writing'
  | 'done'
  | 'generating-cards'
  | 'linking-notes'
  | 'detecting-tensions';

export interface IngestProgress {
  phase: IngestPhase;
  current?: number;
  total?: number;
  /** Ready to be shown. */
  message?: string;
  /** Of a text, for whoever shows it in the language of the window. */
  messageKey?: string;
  messageParams?: TextValues;
  /** All that stand by now. */
  notesCreated?: readonly CreatedNote[];
}
