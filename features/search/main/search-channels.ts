// The ranked search as pages ask for it. It never fails: when it cannot answer, it says so, and whoever
// asked searches in the plain way.

import { isRecord } from '#base/common/records.ts';
import { diagLog } from '#base/main/diag-log.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import type { IsPathIgnored } from '#vault/main/universe/ignore-filters.ts';
import { onVaultNotesChanged } from '#vault/main/watcher.ts';
import { noAnswer } from '../common/no-answer.ts';
import type { VaultSearchRequest, VaultSearchResponse } from '../common/types.ts';
import { searchBudget } from './budget.ts';
import type { SearchChannels } from './ranked/query.ts';
import { createReranker, type Reranker, type RerankerSize } from './ranked/reranker.ts';
import { createSearchClient, type SearchClient } from './search-client.ts';
import { semanticProvider } from './semantic-provider.ts';
import { sentNotePath } from './sent-path.ts';

const LONGEST_QUERY = 2000;

let client: SearchClient | undefined;

/** The search of this run's vault, once it is registered. */
export function vaultSearchEngine(): SearchClient | undefined {
  return client;
}

export function registerVaultSearchHandler(
  vaultRoot: string,
  isPathIgnored: IsPathIgnored,
): SearchClient {
  const search = createSearchClient(vaultRoot, isPathIgnored, channelsNow);
  client = search;
  prepareWhenIdle(search);

  handleTyped('vault:hybridSearch', async (_event, sent): Promise<VaultSearchResponse> => {
    const request = normalizeSearchRequest(sent);
    if (!request) return { engine: 'v2', hits: [], noRelevant: true };
    if (!(await isRankedSearchOn())) return noAnswer('flag');
    try {
      return await search.search(request);
    } catch (error) {
      diagLog('search', `requête en échec, repli legacy : ${(error as Error).message}`);
      return noAnswer('error');
    }
  });
  return search;
}

/** Undefined without a question. */
export function normalizeSearchRequest(sent: unknown): VaultSearchRequest | undefined {
  const { query, topK, contextPath } = isRecord(sent) ? sent : { query: sent };
  const text = typeof query === 'string' ? query.slice(0, LONGEST_QUERY).trim() : '';
  if (text === '') return undefined;
  const count = Number(topK);
  const open = sentNotePath(contextPath);
  return {
    query: text,
    ...(Number.isFinite(count) && count > 0 && { topK: Math.round(count) }),
    ...(open !== undefined && { contextPath: open }),
  };
}

/** Once the start is over, and long before most questions. */
function prepareWhenIdle(search: SearchClient): void {
  const unsubscribe = onVaultNotesChanged(() => {
    unsubscribe();
    setTimeout(async () => {
      try {
        await search.prepare({ isRanked: await isRankedSearchOn() });
      } catch (error) {
        diagLog('search', `préparation en échec : ${(error as Error).message}`);
      }
    }, searchBudget().idleBuildDelayMs).unref();
  });
}

/** Off unless the settings file says so: no window shows this choice. */
async function isRankedSearchOn(): Promise<boolean> {
  try {
    const { kivo } = await loadSettings();
    return isRecord(kivo) && kivo.searchEngine === 'v2';
  } catch {
    return false;
  }
}

/** What can help a search at this moment. */
function channelsNow(): SearchChannels {
  const provider = semanticProvider();
  const { reranker } = searchBudget();
  return {
    ...(provider && {
      vector: (query, count) => provider.searchVaultVectors(query, count),
      vectorVersion: provider.version,
    }),
    ...(reranker !== 'off' && { rerank: (...asked) => rerankerOf(reranker).score(...asked) }),
  };
}

const rerankers = new Map<RerankerSize, Reranker>();

function rerankerOf(size: RerankerSize): Reranker {
  const reranker = rerankers.get(size) ?? createReranker(size);
  rerankers.set(size, reranker);
  return reranker;
}
