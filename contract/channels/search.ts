// The channels that find notes by what they say.

import type {
  FoundNote,
  QueryContextHit,
  SearchScope,
  VaultSearchRequest,
  VaultSearchResponse,
} from '#features/search/common/types.ts';

export interface SearchChannels {
  /** Notes that hold the words of a text, the best first. */
  'vault:queryContext': (query: string, topK?: number, scope?: SearchScope) => QueryContextHit[];
  /** Notes that hold a few words, or something like them, the best first. */
  'vault:findTyped': (typed: string) => FoundNote[];
  /** Notes that answer a question, if any does. */
  'vault:hybridSearch': (request: VaultSearchRequest | string) => VaultSearchResponse;
}
