// The answer of the ranked search when it has none to give.

import type { VaultSearchResponse } from './types.ts';

/** For whoever must search in the plain way. */
export function noAnswer(reason: NonNullable<VaultSearchResponse['reason']>): VaultSearchResponse {
  return { engine: 'legacy', hits: [], noRelevant: false, reason };
}
