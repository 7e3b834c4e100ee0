// Every family of channels, in the order in which they register. A new family adds its line.

import {
  registerCriticalStorageHandlers,
  registerPersistenceJournalHandler,
} from '#base/main/durability/channels.ts';
import type { Session } from '#base/main/lifecycle/session.ts';
import { registerKivoChatsHandlers } from '#features/assistant/main/chat-channels.ts';
import { registerKivoPagesHandlers } from '#features/assistant/main/page-channels.ts';
import { registerKivoThemesHandlers } from '#features/assistant/main/theme-channels.ts';
import { registerKivoMcpHandlers } from '#features/clients/main/bridge-channels.ts';
import { registerMcpHandlers } from '#features/clients/main/server-channels.ts';
import { registerConnectorHandlers } from '#features/cockpit/main/connectors/register.ts';
import { registerDashboardHandlers } from '#features/cockpit/main/dashboard-channels.ts';
import { dailyCosts, registerMetricsHandlers } from '#features/cockpit/main/metrics-channels.ts';
import { registerObjectivesHandlers } from '#features/cockpit/main/objectives-channels.ts';
import type { BackgroundMode } from '#features/desktop/main/background-mode.ts';
import {
  registerAppDocsHandlers,
  registerLegalHandlers,
} from '#features/desktop/main/document-channels.ts';
import { registerFeedbackHandlers } from '#features/desktop/main/feedback-channels.ts';
import { registerAppMenuHandler, registerEditMenu } from '#features/desktop/main/menu-channels.ts';
import { registerResurfaceHandlers } from '#features/desktop/main/morning-channels.ts';
import { registerPickDocumentsHandlers } from '#features/desktop/main/pick-documents-channels.ts';
import { registerPioneersHandlers } from '#features/desktop/main/pioneers-channels.ts';
import { registerUpdateCheckHandler } from '#features/desktop/main/update-channels.ts';
import { registerDigestHandlers } from '#features/extraction/main/digest-channels.ts';
import { registerKivoWebHandlers } from '#features/extraction/main/kivo-web-channels.ts';
import { registerIngestHandlers } from '#features/extraction/main/link-channels.ts';
import { registerOcrHandlers } from '#features/extraction/main/ocr-channels.ts';
import { registerPdfHandlers } from '#features/extraction/main/pdf-channels.ts';
import { registerOnboardingHandlers } from '#features/first-run/main/channels.ts';
import { registerUniverseInterviewHandlers } from '#features/first-run/main/interview.ts';
import { registerGraphHandlers } from '#features/graph/main/channels.ts';
import { registerLearningHandlers } from '#features/learning/main/channels.ts';
import { registerYoutubeHandlers } from '#features/library/main/youtube-channels.ts';
import { initIdentityLayer, injectIdentityReport } from '#features/memory/main/identity.ts';
import { registerIdentityHandlers } from '#features/memory/main/identity-channels.ts';
import { initMemoryStore } from '#features/memory/main/memory.ts';
import { registerMemoryHandlers } from '#features/memory/main/memory-channels.ts';
import { registerLlmHandlers } from '#features/models/main/channels.ts';
import { registerPublishHandlers } from '#features/publishing/main/channels.ts';
import { registerVaultCognitionHandlers } from '#features/search/main/cognition-channels.ts';
import { registerDeviceHandlers } from '#features/search/main/device-channels.ts';
import { registerHotMemoryHandlers } from '#features/search/main/hot-memory.ts';
import { embedTexts } from '#features/search/main/semantic/runtime.ts';
import { registerSemanticHandlers } from '#features/search/main/semantic-channels.ts';
import { registerSettingsHandlers } from '#features/settings/main/channels.ts';
import { registerTreeMenuHandlers } from '#features/tree/main/menu-channels.ts';
import {
  registerSecondaryVaultHandlers,
  registerUniverseHandlers,
} from '#features/universes/main/channels.ts';
import { registerUniverseDemoHandlers } from '#features/universes/main/demo.ts';
import { registerUniverseRecoveryHandlers } from '#features/universes/main/recovery-channels.ts';
import { registerVaultSetupHandlers } from '#features/universes/main/setup-channels.ts';
import type { Shell } from '#shell/types.ts';
import { registerShellHandlers } from '#vault/main/channels/open-files.ts';
import { registerProposalJournalHandlers } from '#vault/main/channels/proposal-journal.ts';
import { registerRegistryStateHandlers } from '#vault/main/channels/registry-state.ts';
import { registerVaultStructureHandlers } from '#vault/main/channels/structure.ts';
import { registerVaultHandlers } from '#vault/main/channels/vault.ts';
import { readHiddenPaths } from '#vault/main/hidden-paths.ts';
import { initProposalJournal } from '#vault/main/registry/journal.ts';
import type { IsPathIgnored } from '#vault/main/universe/ignore-filters.ts';
import { registerAppInfoHandler, registerFileURLHandler } from './app-info-channels.ts';
import { registerAgentHandlers } from './refused-channels.ts';
import type { AppWindows } from './windows/windows.ts';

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

/** `refreshFigures` is for when the first window stands, `settleCosts` for the end. */
export function registerChannels(application: Application) {
  const { shell, vaultRoot, isPathIgnored, session, windows, background } = application;
  registerAppInfoHandler(vaultRoot);
  registerCriticalStorageHandlers(session.channel);
  registerPersistenceJournalHandler(session);
  registerUpdateCheckHandler();
  registerFileURLHandler(vaultRoot);
  registerVaultHandlers(vaultRoot, isPathIgnored);
  registerPdfHandlers(vaultRoot);
  registerOcrHandlers(vaultRoot);
  registerVaultCognitionHandlers(vaultRoot, isPathIgnored);
  registerRegistryStateHandlers(vaultRoot);
  registerShellHandlers(vaultRoot);
  registerVaultSetupHandlers(shell);
  registerVaultStructureHandlers(vaultRoot, shell);
  registerTreeMenuHandlers(shell);
  registerAppMenuHandler(shell);
  registerEditMenu(shell);
  registerSettingsHandlers();
  registerSemanticHandlers(vaultRoot, isPathIgnored);
  registerDeviceHandlers();
  registerHotMemoryHandlers({ vaultRoot, embedTexts });
  initIdentityLayer(vaultRoot);
  registerIdentityHandlers();
  initMemoryStore(vaultRoot);
  registerMemoryHandlers();
  initProposalJournal(vaultRoot);
  registerProposalJournalHandlers();
  registerDashboardHandlers(vaultRoot);
  registerObjectivesHandlers(vaultRoot);
  const metrics = registerMetricsHandlers(vaultRoot);
  const { hosted, settleCosts } = registerLlmHandlers(injectIdentityReport, dailyCosts(metrics));
  registerKivoPagesHandlers(vaultRoot);
  registerKivoChatsHandlers(vaultRoot);
  registerKivoThemesHandlers(shell);
  registerMcpHandlers();
  registerKivoMcpHandlers();
  registerAgentHandlers();
  registerOnboardingHandlers(vaultRoot, windows);
  registerUniverseHandlers();
  registerSecondaryVaultHandlers(vaultRoot, shell);
  registerUniverseRecoveryHandlers();
  registerUniverseDemoHandlers(vaultRoot);
  registerUniverseInterviewHandlers(shell, vaultRoot);
  registerAppDocsHandlers();
  registerLegalHandlers();
  registerFeedbackHandlers();
  registerPioneersHandlers(shell);
  registerPickDocumentsHandlers(shell);
  registerDigestHandlers(vaultRoot);
  registerKivoWebHandlers();
  registerIngestHandlers();
  registerYoutubeHandlers();
  registerGraphHandlers(vaultRoot);
  registerPublishHandlers(vaultRoot, shell, hosted.auth, () =>
    readHiddenPaths(vaultRoot, session.channel),
  );
  registerResurfaceHandlers();
  registerLearningHandlers(session.channel);
  const refreshFigures = registerConnectorHandlers(metrics.upsert);
  background.registerBackgroundHandlers();
  return { refreshFigures, settleCosts };
}
