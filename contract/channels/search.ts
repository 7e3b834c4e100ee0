// The channels that find notes by what they say.

import type {
  QueryContextHit,
  VaultSearchRequest,
  VaultSearchResponse,
} from '#features/search/common/types.ts';

export interface SearchChannels {
  /** Notes that hold the words of a text, the best first. */
  'vault:queryContext': (query: string, topK?: number) => QueryContextHit[];
  /** Notes that answer a question, if any does. */
  'vault:hybridSearch': (request: VaultSearchRequest | string) => VaultSearchResponse;
}
