// What a tab of the settings is, and what it works with.

import type { InlineQuestion } from '#base/ui/inline-prompt.ts';
import type { Settings, SettingsPatch } from '#contract/channels/settings.ts';

export interface SettingsTab {
  /** Names the section, and the anchor that opens the settings there. */
  id: string;
  labelKey: string;
  /** What people look for it by, in three languages. */
  words: string;
  /** Fills the pane, each time anew: when the settings open, in another language, when the tab asks. */
  render(context: SettingsTabContext): void;
  /** Groups of the settings whose change, wherever it comes from, draws the tab again. */
  follows?: readonly (keyof Settings)[];
}

export interface SettingsTabContext {
  pane: HTMLElement;
  /** As they are now. Secrets show only whether they are there. */
  getSettings(): Settings;
  /** For whoever got the settings otherwise than through `save`. */
  setSettings(settings: Settings): void;
  /**
   * Writes what changed, and nothing besides: what lies beside it may be changing too. The user
   * hears how it went, unless `failureText` has no words for it. False when it was refused; then the
   * control goes back to what it was.
   */
  save(change: SettingsPatch, failureText?: (error: unknown) => string): Promise<boolean>;
  /** Something that the page itself keeps was stored. */
  saved(): void;
  /** Says something else on the status line, for a while. */
  status(message: string, kind?: 'err'): void;
  rerenderTab(): void;
  /** After a change of everything, which then shows in the universe too. */
  rerenderAllTabs(): void;
  scrollToTab(id: string): void;
  closePanel(): void;
  /** Ends with the next render and when the settings close: timers and subscriptions end with it. */
  signal: AbortSignal;
  deps: SettingsPanelOptions;
}

/** Where the settings lead. A way that is left out is not shown. */
export interface SettingsPanelOptions {
  /** The scene shows what was chosen for it. */
  onVisualsChange?(visuals: Settings['visuals']): void;
  onShowWrapped?(): void;
  onReplayOnboarding?(): void;
  onReplayStartGuide?(): void;
  /** Null when there is no answer. */
  askText?(question: InlineQuestion): Promise<string | null>;
}
