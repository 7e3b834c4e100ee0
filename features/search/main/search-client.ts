// The search as the main process sees it: a thread that opens with the first question and then follows
// the vault.

import { diagLog } from '#base/main/diag-log.ts';
import { createThread, type ThreadModule } from '#base/main/thread.ts';
import { isIndexInfra, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import { getCatalogue } from '#vault/main/catalogue/catalogue.ts';
import { joinPaths } from '#vault/main/catalogue/paths-list.ts';
import { createVisibilityRule, createVisibleNotes } from '#vault/main/catalogue/visible.ts';
import type { IsPathIgnored } from '#vault/main/universe/ignore-filters.ts';
import { onVaultNotesChanged, seeVaultChanges } from '#vault/main/watcher.ts';
import type {
  FoundNote,
  QueryContextHit,
  SearchScope,
  VaultSearchRequest,
  VaultSearchResponse,
} from '../common/types.ts';
import { searchBudget } from './budget.ts';
import { followSearchedCards, searchedCards } from './fiches/searched.ts';
import { indexFilePath } from './ranked/persisted.ts';
import type { SearchChannels } from './ranked/query.ts';

const SEARCH: ThreadModule<typeof import('./search-worker.ts')> = new URL(
  './search-worker.ts',
  import.meta.url,
);

export interface SearchClient {
  /** Makes the first question as quick as all others. */
  prepare(options: { isRanked: boolean }): Promise<void>;
  /** The plain search. */
  findWords(question: string, most: number, scope?: SearchScope): Promise<QueryContextHit[]>;
  /** For a few words, as people remember them. */
  findTyped(typed: string, most: number): Promise<FoundNote[]>;
  /** The ranked search. */
  search(request: VaultSearchRequest): Promise<VaultSearchResponse>;
  stop(): Promise<void>;
}

/** `channelsNow` is asked at each search: what it can offer may come later. */
export function createSearchClient(
  vaultRoot: string,
  isPathIgnored: IsPathIgnored,
  channelsNow: () => SearchChannels,
): SearchClient {
  const visibleIn = createVisibleNotes(isPathIgnored);
  const isVisible = createVisibilityRule(isPathIgnored);
  const thread = createThread({
    services: {
      log: (line: string) => diagLog('search', line),
      vector: (...args: Parameters<NonNullable<SearchChannels['vector']>>) =>
        channelsNow().vector?.(...args) ?? [],
      rerank: (...args: Parameters<NonNullable<SearchChannels['rerank']>>) =>
        channelsNow().rerank?.(...args),
    },
    youngMegabytes: 16, // it lives long and reads much: without this it takes twice the memory
  });
  let opening: Promise<void> | undefined;

  async function open(): Promise<void> {
    thread.prepare(SEARCH);
    const listing = await getCatalogue(vaultRoot).refresh();
    const notes = (await visibleIn(listing)).filter(({ isLink }) => !isLink);
    const vault = {
      vaultRoot,
      wordFile: indexFilePath(vaultRoot, 'words'),
      indexFile: indexFilePath(vaultRoot),
      paths: joinPaths(notes.map(({ path }) => path)),
      mtimes: Float64Array.from(notes, ({ mtime }) => mtime),
    };
    await thread.ask(SEARCH, 'open', [vault, await searchedCards()]);
  }

  /** A thread that died opens anew. */
  async function ready(): Promise<void> {
    if (!opening || !thread.isRunning) opening = open();
    try {
      await opening;
    } catch (error) {
      opening = undefined;
      throw error;
    }
  }

  /** Tells the thread what it does not know yet, if it is open. */
  function tell(news: () => Promise<unknown>): void {
    if (thread.isRunning) opening?.then(news).catch(() => {}); // it opens anew
  }

  const unsubscribe = onVaultNotesChanged((changed) => {
    const paths = changed.filter(isVisible);
    if (paths.length > 0) tell(() => thread.ask(SEARCH, 'noteChanges', [paths]));
  });
  followSearchedCards(
    (card) => tell(() => thread.ask(SEARCH, 'addCard', [card])),
    () => tell(async () => thread.ask(SEARCH, 'setCards', [await searchedCards()])),
  );

  return {
    async prepare({ isRanked }) {
      await ready();
      await thread.ask(SEARCH, 'buildWords', []);
      if (isRanked) await thread.ask(SEARCH, 'buildIndex', [searchBudget().indexBatch]);
    },
    async findWords(question, most, scope) {
      await Promise.all([ready(), seeVaultChanges(canBeFound)]);
      return thread.ask(SEARCH, 'findWords', [question, most, scope]);
    },
    async findTyped(typed, most) {
      await Promise.all([ready(), seeVaultChanges(canBeFound)]);
      return thread.ask(SEARCH, 'findTyped', [typed, most]);
    },
    async search(request) {
      await Promise.all([ready(), seeVaultChanges(canBeFound)]);
      const { vector, vectorVersion, rerank } = channelsNow();
      const offered = { vectorVersion, vector: vector !== undefined, rerank: rerank !== undefined };
      return thread.ask(SEARCH, 'search', [request, searchBudget(), offered]);
    },
    stop() {
      unsubscribe();
      return thread.stop();
    },
  };
}

/** Folders too: their notes move with them. Each question is saved, and its search never finds that. */
function canBeFound(path: string): boolean {
  return !isKivoBlindPath(path) && !isIndexInfra(path);
}
