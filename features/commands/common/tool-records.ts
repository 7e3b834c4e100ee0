// What passes between a model that chooses tools and those who run them.

import type { Fiche } from '#features/search/common/fiche.ts';
import type { NoteOrigin, NoteRole } from '#vault/common/header/provenance.ts';

/** One tool and what the model asks of it. */
export interface ToolCall {
  tool: string;
  params: Readonly<Record<string, string | number>>;
}

export interface HitProvenance {
  origin: NoteOrigin;
  role: NoteRole;
}

/** `observation` and `error` are for the model; an error starts with a code, then says what to do. */
export type ToolOutcome =
  | {
      status: 'ok';
      tool: string;
      observation: string;
      /** The notes that it is drawn from, line by line. */
      sources?: readonly string[];
      provenance?: ReadonlyMap<string, HitProvenance>;
      /** The whole note that was read, when answers are held against it. */
      note?: { path: string; text: string; fiche: Fiche | null };
    }
  | { status: 'nav'; tool: string; observation: string; display?: string }
  | { status: 'confirm'; tool: string; observation: string; pending: PendingAction }
  | { status: 'proposal'; tool: string; observation: string; proposal: ToolProposal }
  | {
      status: 'error';
      tool: string;
      error: string;
      /** The notes whose words it tells. */
      sources?: readonly string[];
    };

/** An action of the application that waits for a yes. */
export interface PendingAction {
  token: string;
  actionId: string;
  trust: 'create' | 'modify' | 'destructive' | 'external';
  params: Readonly<Record<string, unknown>>;
  title: string;
  description: string;
}

/** A change that nobody has made yet: it waits for a yes, and is checked again then. */
export interface ToolProposal {
  id: string;
  tool: string;
  kind: 'note' | 'links' | 'tension' | 'flashcards' | 'identity';
  target: ProposalTarget;
  title: string;
  /** One line for the card that asks. */
  summary: string;
  /** What the user looks at. */
  preview: string;
  /** The whole text to write. */
  content?: string;
  cards?: readonly { front: string; back: string; source?: string }[];
  /** Of the note when this was proposed: null when there was none, absent when it was unreadable. */
  baseHash?: string | null;
  /** Notes whose words the model had that wrote this. */
  madeFrom?: readonly string[];
  /** What the conversation was about. */
  noteScope?: NoteScope;
}

/** A note as it was when a question about it was asked. */
export interface NoteScope {
  path: string;
  vaultId: string;
  textHash: string;
}

export type ProposalTarget =
  | { kind: 'vault'; path: string }
  | { kind: 'deck'; deckId: string; deckTitle: string }
  | { kind: 'identity'; domain: string; line: string };
