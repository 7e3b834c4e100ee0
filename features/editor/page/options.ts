// What an editor is told when it is made.

import type { HostKeys } from './keys.ts';
import type { NotePath, PropertiesConfig } from './state.ts';
import type { WordCount } from './word-count.ts';

export interface EditorOptions extends HostKeys {
  doc: string;
  parent: HTMLElement;
  onSave(text: string): void;
  /** Called after each change that is not in the file yet. */
  onDirty?(): void;
  /** Whether a wikilink's target names an existing note. */
  resolveLink(target: string): boolean;
  /** Offered behind `[[`, in this order. */
  noteTitles(): readonly string[];
  /** What a link to one of these titles reads between its brackets. Defaults to the title. */
  linkTo?(title: string): string;
  /** Folds the note's header into one line. */
  collapseFrontmatter?: boolean;
  /** Without it, the editor takes and draws no media. */
  notePath?: NotePath;
  /** Hides markup away from the cursor. Defaults to what the user chose in the settings. */
  livePreview?: boolean;
  onGeometryChange?(): void;
  /** What an earlier editor of this very text could undo, as its `history` gave it. */
  history?: unknown;
  /** Shown while there is no text. */
  placeholder?: string;

  // These serve in live preview alone.
  properties?: PropertiesConfig;
  onOpenWikilink?(target: string): void;
  onWordCount?(count: WordCount): void;
  /** Shows a single line break inside a paragraph as a space. */
  strictLineBreaks?: boolean;
}
