// What the search may spend on this machine.

export interface SearchBudget {
  reranker: 'off' | 'small' | 'base';
  /** Passages that it looks at, at most. */
  rerankTopN: number;
  rerankDeadlineMs: number;
  /** Of a question and a passage together. */
  rerankMaxTokens: number;
  vectorDeadlineMs: number;
  /** Notes indexed between two pauses. */
  indexBatch: number;
  /** From the first look at the vault to the building of the index. */
  idleBuildDelayMs: number;
}

export const DEFAULT_SEARCH_BUDGET: Readonly<SearchBudget> = Object.freeze({
  reranker: 'off',
  rerankTopN: 8,
  rerankDeadlineMs: 250,
  rerankMaxTokens: 192,
  vectorDeadlineMs: 250,
  indexBatch: 25,
  idleBuildDelayMs: 20_000,
});

type BudgetProvider = () => Partial<SearchBudget> | null | undefined;

let provider: BudgetProvider | undefined;

/** Called by whoever knows the machine; without a provider the defaults hold. */
export function setSearchBudgetProvider(next?: BudgetProvider): void {
  provider = next;
}

/** Ask at each use: the machine may run on its battery by now. */
export function searchBudget(): SearchBudget {
  const wanted = askProvider();
  const amount = (key: Exclude<keyof SearchBudget, 'reranker'>) => {
    const value = wanted[key];
    return Number.isFinite(value) && value! > 0 ? value! : DEFAULT_SEARCH_BUDGET[key];
  };
  const isKnown = wanted.reranker === 'small' || wanted.reranker === 'base';
  return {
    reranker: isKnown ? wanted.reranker! : 'off',
    rerankTopN: Math.round(amount('rerankTopN')),
    rerankDeadlineMs: amount('rerankDeadlineMs'),
    rerankMaxTokens: Math.round(amount('rerankMaxTokens')),
    vectorDeadlineMs: amount('vectorDeadlineMs'),
    indexBatch: Math.round(amount('indexBatch')),
    idleBuildDelayMs: amount('idleBuildDelayMs'),
  };
}

function askProvider(): Partial<SearchBudget> {
  try {
    return provider?.() ?? {};
  } catch {
    return {};
  }
}
