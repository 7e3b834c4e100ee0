// What the setup asks of the window it stands in, and what its own parts share.

import type { SetupChanges } from './flow.ts';
import type { SetupState } from './state.ts';

export interface SetupHandoff {
  intent: 'capture';
  /** Empty after a skip. */
  vaultPath: string;
  requiresRelaunch: boolean;
}

export interface SetupWizardOptions {
  /** Rejects when the universe cannot be opened; may answer that people must restart by themselves. */
  onComplete(
    completed: boolean,
    handoff: SetupHandoff,
  ): Promise<{ restartRequired?: boolean | undefined } | undefined>;
  onCancelNewUniverse?(): void;
}

export interface Setup {
  readonly options: SetupWizardOptions;
  readonly dom: HTMLElement;
  readonly state: SetupState;
  /** Ends when this opening does: an answer that comes later belongs to nobody. */
  readonly signal: AbortSignal;
  /** Shows what has changed. */
  update(changes: SetupChanges): void;
  close(): void;
}
