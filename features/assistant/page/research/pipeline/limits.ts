// How far one research goes.

export const RESEARCH_LIMITS = Object.freeze({
  maxQueries: 8,
  lightQueries: 2,
  maxSubQuestions: 4,
  resultsPerQuery: 6,
  /** Pages that are read. */
  fetchBudget: 8,
  lightFetchBudget: 3,
  fetchConcurrency: 3,
  searchConcurrency: 4,
  /** Pages that each sub-question has for itself. */
  coverageQuota: 1,
  minPageChars: 400,
  minCheckedQuoteChars: 24,
  /** Read of one page. */
  pageChars: 6000,
});
