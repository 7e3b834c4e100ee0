// What the window does for the home page. What an option leads to may not exist yet: without it, its
// buttons are left out.

import type { KnownNote } from '#vault/common/paths/entries.ts';

export interface HubNote extends KnownNote {
  /** In seconds. */
  mtime?: number;
  tags?: readonly string[];
}

export interface DailyObjective {
  id: string;
  text: string;
  why?: string | undefined;
  done: boolean;
}

/** Files in the vault that Orvane could make notes of. */
export interface PendingDocuments {
  /** Without those that the user does not want. */
  list(): readonly string[];
  dismiss(paths: readonly string[]): void;
  analyze(path: string): void;
  onChange(listener: () => void): () => void;
}

export interface HubOptions {
  /** Every note that the page knows, the same list for as long as it lives. */
  nodes: readonly HubNote[];
  /** Each pair of linked notes once. */
  links?(): Iterable<{ source: string; target: string }>;
  openNote(path: string): void;
  openNewNote(): void;
  /** Makes a note that holds `text`, and opens it to write. */
  beginNote?(note: { title: string; folder: string; text: string }): Promise<void>;
  open3D(): void;
  enterHubMode(): void;
  toggleFolderTree(): void;
  openSettings(tab?: string): void;
  openFeedback?(): void;
  openCommandBar?(query?: string): void;
  /** The assistant's dock. */
  toggleKivo?(): void;
  /** A new conversation, or the one in this file. */
  openChat?(filename?: string): void;
  openPages?(): void;
  openProcess?(): void;
  openDailyResurface?(): void;
  /** Days in a row on which something was reviewed. */
  getStreak?(): { current: number; longest: number };
  /** Flashcards that are due. */
  openSR?(): void;
  openBibliotheque?(): void;
  openInbox?(): void;
  openReview?(): void;
  openTensions?(pair?: { a: string; b: string }): void;
  /** The mental models, or the conversation with one. */
  openFirmware?(modelId?: string): void;
  addDocument?(): void;
  documents?: PendingDocuments;
  getDailyObjectives?(): readonly DailyObjective[] | null;
  toggleDailyObjective?(id: string): void;
  /** Resolves once there are new ones, or once the user was told why not. */
  regenerateDailyObjectives?(): Promise<void>;
  onDailyObjectivesChange?(listener: () => void): () => void;
  /** Shows in `slot` what the first hour begins with. */
  mountFirstValue?(slot: HTMLElement): { refresh(): void; destroy(): void };
}
