// Every bound and weight of the search that does not depend on the machine. Lengths count UTF-16
// units. The values were found on real vaults and belong together.

export const SEARCH_LIMITS = Object.freeze({
  /**
   * Version of the index file: another one is ignored, and the index built anew. Raised whenever the same
   * text is kept in another way.
   */
  schema: 2,

  // How a note is cut into passages.
  chunkMaxChars: 1200,
  /** A shorter piece joins the one before it. */
  chunkMinChars: 40,
  /** The rest of a longer note is not searched. */
  noteMaxChars: 300_000,
  maxNotes: 20_000,

  // The question.
  queryMaxChars: 500,
  maxQueryTerms: 24,
  topKDefault: 6,
  topKMax: 20,

  // Which words of the notes a word of the question finds.
  prefixMinLen: 5,
  fuzzyMinLen: 7,
  fuzzyMaxEdits: 1,
  prefixWeight: 0.6,
  fuzzyWeight: 0.35,
  boost: Object.freeze({ title: 6, heading: 2, body: 1, context: 1.5 }),

  // How many candidates each way of finding gives.
  lexicalChunkCandidates: 400,
  lexicalNoteCandidates: 60,
  vectorCandidates: 30,
  titleCandidates: 20,

  // How rankings are joined.
  rrfK: 60,
  weights: Object.freeze({ lexical: 1.0, vector: 1.0, title: 0.8 }),
  variantWeights: Object.freeze({ base: 1.0, strict: 0.6, compound: 0.4, decision: 0.4 }),
  decisionVerbCredit: 1,
  secondChunkWeight: 0.25,
  contextBoost: 0.5,
  contextLinkProximity: 1,
  contextFolderProximity: 0.5,

  // What makes a note relevant.
  coverageMin: 0.5,
  vectorMinCosine: 0.38,
  clearWinnerRatio: 2,
  clearWinnerMinCoverage: 0.25,
  clearWinnerMinKnownShare: 0.5,
  coverageMinMatchedTerms: 2,
  longQueryMinTerms: 4,
  longQueryCoverageMin: 0.3,
  longQueryMinKnownShare: 0.75,

  // The answer.
  contentMaxChars: 1200,
  rerankPassageChars: 900,
  whyMaxTerms: 4,
  cacheEntries: 64,
  persistDebounceMs: 15_000,
});

export type SearchLimits = typeof SEARCH_LIMITS;

export const RERANKER_PRESETS = Object.freeze({
  small: Object.freeze({ topN: 8, deadlineMs: 250, maxTokens: 192 }),
  base: Object.freeze({ topN: 8, deadlineMs: 400, maxTokens: 192 }),
});
