// The morning page: what the user wants in it, and what the web says to that.

import type { DigestConfig, DigestSearch } from '#features/extraction/common/digest-config.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { IpcErrorResult } from '../error-codes.ts';
import type { WebHit } from './web.ts';

export interface DigestSearchResult {
  query: string;
  /** Empty also when nothing could be read. */
  results: WebHit[];
}

export interface DigestChannels {
  /** The defaults where nothing sound was kept. */
  'digest:readConfig': () => DigestConfig;
  /** `truncated`: something was too long to be kept whole. */
  'digest:writeConfig': (
    config: DigestConfig,
    context: WriteContext,
  ) => { ok: true; truncated: boolean } | IpcErrorResult;
  /** In the order of the searches. */
  'digest:search': (searches: readonly DigestSearch[]) => DigestSearchResult[];
}
