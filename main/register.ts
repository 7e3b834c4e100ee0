// Every family of channels, in the order in which they register. A new family adds its line.

import type { Shell } from '../shell/types.ts';
import { registerAgentHandlers } from './handlers/agent.ts';
import { registerAppInfoHandler, registerFileURLHandler } from './handlers/app-info.ts';
import {
  registerCriticalStorageHandlers,
  registerPersistenceJournalHandler,
} from './handlers/durability.ts';
import { registerGraphHandlers } from './handlers/graph.ts';
import { registerLlmHandlers } from './handlers/llm.ts';
import { registerOnboardingHandlers } from './handlers/onboarding.ts';
import { registerProposalJournalHandlers } from './handlers/proposal-journal.ts';
import { registerRegistryStateHandlers } from './handlers/registry-state.ts';
import { registerSettingsHandlers } from './handlers/settings.ts';
import { registerShellHandlers } from './handlers/shell.ts';
import { registerTreeMenuHandlers } from './handlers/tree-menu.ts';
import { registerUniverseRecoveryHandlers } from './handlers/universe-recovery.ts';
import { registerVaultHandlers } from './handlers/vault.ts';
import { registerVaultSetupHandlers } from './handlers/vault-setup.ts';
import { registerVaultStructureHandlers } from './handlers/vault-structure.ts';
import { registerYoutubeHandlers } from './handlers/youtube.ts';
import type { BackgroundMode } from './lib/background/background-mode.ts';
import type { Session } from './lib/lifecycle/session.ts';
import { initProposalJournal } from './lib/registry/journal.ts';
import type { IsPathIgnored } from './lib/universe/ignore-filters.ts';
import type { AppWindows } from './lib/windows/windows.ts';

/** What the start has made ready: fixed for the whole run. */
export interface Application {
  shell: Shell;
  vaultRoot: string;
  /** The one rule of every walk through the vault. */
  isPathIgnored: IsPathIgnored;
  session: Session;
  windows: AppWindows;
  background: BackgroundMode;
}

export function registerChannels(application: Application): void {
  const { shell, vaultRoot, isPathIgnored, session, windows, background } = application;
  registerAppInfoHandler(vaultRoot);
  registerCriticalStorageHandlers(session.channel);
  registerPersistenceJournalHandler(session);
  registerFileURLHandler(vaultRoot);
  registerVaultHandlers(vaultRoot, isPathIgnored);
  registerRegistryStateHandlers(vaultRoot);
  registerShellHandlers(vaultRoot);
  registerVaultSetupHandlers(shell);
  registerVaultStructureHandlers(vaultRoot, shell);
  registerTreeMenuHandlers(shell);
  registerSettingsHandlers();
  initProposalJournal(vaultRoot);
  registerProposalJournalHandlers();
  registerLlmHandlers();
  registerAgentHandlers();
  registerOnboardingHandlers(vaultRoot, windows);
  registerUniverseRecoveryHandlers();
  registerYoutubeHandlers();
  registerGraphHandlers(vaultRoot);
  background.registerBackgroundHandlers();
}
