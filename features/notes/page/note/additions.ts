// What later features add to the notes that are shown. It is handed in by whoever puts the window
// together; what is left out is offered nowhere.

import type { EditorView } from '@codemirror/view';
import type { UiIcon } from '#base/common/icons.ts';
import type { MountEmbeds } from '#features/rendering/page/read-mode.ts';

export interface NoteAdditions {
  mountEmbeds?: MountEmbeds;
  visuals?: Visuals;
  /** Below the note: those that resemble it. */
  mountNearNotes?(
    foot: HTMLElement,
    options: { openNote(path: string): void },
  ): { show(path: string): void; hide(): void };
  /** What the reader's menu offers to publish the note, asked before each opening. */
  publishEntries?(path: string): Promise<HTMLElement[]>;
  /** In the head of a pane: hands the note to whoever thinks about it with the user. */
  createHandOffMenu?(host: HandOffHost): HandOffMenu;
  /** The same for a selected passage, on the bar below it. */
  passageActions?: readonly PassageAction[];
}

/** The pane that shows the note. */
export interface HandOffHost {
  getCurrentId(): string | null;
  /** How the note begins, as it is read, also while somebody writes. */
  getContentText(): string;
  getTitle(path: string): string;
  closeHost(): void;
}

export interface HandOffMenu {
  button: HTMLElement;
  popover: HTMLElement;
  close(): void;
}

export interface PassageAction {
  id: string;
  icon: UiIcon;
  titleKey: string;
  run(passage: { text: string; path: string; closeHost(): void }): void;
}

/** Drawings made of notes. */
export interface Visuals {
  /** Whether the note is a drawing itself. */
  isVisualNote(path: string, text: string): boolean;
  /** In characters. */
  longestPassage: number;
  createController(options: VisualizeOptions): VisualizeController;
}

export interface VisualizeOptions {
  sheet: HTMLElement;
  mount: HTMLElement;
  nodes: object;
  hostPath(): string | null;
  markdown(): string | null;
  editView(): EditorView | null;
  restoreFocus(): void;
  reload(): void;
  lang(): string;
}

export interface VisualizeController {
  visualize(passage: { range?: { from: number; to: number } }): void;
  isOpen(): boolean;
  close(): void;
  destroy(): void;
}
