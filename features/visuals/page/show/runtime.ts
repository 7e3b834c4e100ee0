// What figures read through and what can be done with them. Null until `setupVisuals` ran.

import { handle } from '#base/page/handles.ts';

export type VisualDisplay = 'page' | 'block' | 'inline';

export interface VisualIo {
  /** Null when there is no such note. */
  readNote(path: string): Promise<string | null>;
  /** The note that a link means in the note at `fromPath`. */
  resolveLink(name: string, fromPath: string): string | null;
}

/** What the buttons of a figure do, given its note. What is left out has no button. */
export interface VisualActions {
  open?(path: string): void;
  edit?(path: string): void;
  regenerate?(path: string): void;
  reanchor?(path: string): void;
  delete?(path: string): void;
  /** `figure` is the one whose place in the text changes, when the same drawing stands there twice. */
  setDisplay?(path: string, display: VisualDisplay, figure: HTMLElement): void;
  snapshot?(path: string): void;
  toggleHoles?(path: string, figure: HTMLElement): void;
  recall?(path: string): void;
  flashcards?(path: string): void;
}

export interface VisualsRuntime {
  io: VisualIo;
  actions: VisualActions;
}

export const [setVisualsRuntime, visualsRuntime] = handle<VisualsRuntime>();
