// The channels over calls to language models and the consent to the hosted AI.

import type {
  HostedAiState,
  HostedUsageSnapshot,
  IngestTally,
  LlmCompleteResult,
  LlmModelName,
  LlmRequest,
  LlmRetryNotice,
  LlmStreamEnd,
} from '#features/models/common/types.ts';

export interface LlmChannels {
  'llm:complete': (request: LlmRequest) => LlmCompleteResult;
  /** The answer follows in `llm:streamChunk` events of this id and ends with one `llm:streamEnd`. */
  'llm:streamStart': (request: LlmRequest) => { id: string } & LlmModelName;
  /** Ends a stream by its id, or the one-shot calls of that `callId`; not `ok` when none runs. */
  'llm:cancel': (id: string) => { ok: boolean };
  'llm:ingestDiag': (tally: Partial<IngestTally>) => { ok: boolean };
  'llm:usage': () => HostedUsageSnapshot | null;
  'hostedAi:getState': () => HostedAiState;
  'hostedAi:setConsent': (consent: 'granted' | 'denied') => HostedAiState;
}

export interface LlmEvents {
  'llm:streamChunk': { id: string; delta: string };
  'llm:streamEnd': LlmStreamEnd;
  'llm:retry': LlmRetryNotice;
  'hostedAi:changed': HostedAiState;
  'hostedAi:used': { at: number };
}
