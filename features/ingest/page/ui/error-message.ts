// Why a run ended, in a sentence.

import { messageOf } from '#base/common/message-of.ts';
import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { LlmError, llmFailureMessage } from '#features/models/page/client.ts';

const TEXTS: Readonly<Record<string, string>> = {
  INGEST_STOPPED: 'ingest.error.stopped',
  VAULT_CHANGED: 'ingest.error.vaultChanged',
  INGEST_CHECKPOINT_INVALID: 'ingest.error.checkpoint',
  INGEST_CREATE_UNAVAILABLE: 'ingest.error.noVault',
  'IPC unavailable': 'ingest.panel.noIpc',
};

export function ingestErrorMessage(error: unknown): string {
  if (error instanceof LlmError) return llmFailureMessage(error);
  const key = TEXTS[messageOf(error)];
  return key ? translate(key) : ipcErrorMessage(error);
}
