// A text as numbers: which short runs of letters it is made of, and how telling each is.

export interface FeatureSpace {
  type: 'tfidf-char_wb';
  /** The shortest run and the longest. */
  ngram: [min: number, max: number];
  lowercase: true;
  sublinear_tf: true;
  norm: 'l2';
  /** The column of each run. */
  vocab: Record<string, number>;
  /** How rare each column is. */
  idf: number[];
}

/** Columns with their values; all others are 0. */
export type SparseVector = ReadonlyMap<number, number>;

export function localRouterFeatures(
  text: string,
  { ngram, vocab, idf }: FeatureSpace,
): SparseVector {
  const counts = new Map<number, number>();
  for (const run of charWordNgrams(text, ...ngram)) {
    if (!Object.hasOwn(vocab, run)) continue;
    const column = vocab[run]!;
    counts.set(column, (counts.get(column) ?? 0) + 1);
  }
  const weights = [...counts].map(([column, count]) => {
    return [column, (1 + Math.log(count)) * idf[column]!] as const;
  });
  const length = Math.hypot(...weights.map(([, weight]) => weight)) || 1;
  return new Map(weights.map(([column, weight]) => [column, weight / length]));
}

/** The runs of each word with a blank before and after it. Of a short word, the longest is itself. */
export function charWordNgrams(text: string, min: number, max: number): string[] {
  const runs: string[] = [];
  for (const word of text.toLowerCase().split(/\s+/).filter(Boolean)) {
    const letters = [' ', ...word, ' '];
    for (let size = min; size <= max; size++) {
      const last = Math.max(0, letters.length - size);
      for (let start = 0; start <= last; start++) {
        runs.push(letters.slice(start, start + size).join(''));
      }
      if (last === 0) break;
    }
  }
  return runs;
}
