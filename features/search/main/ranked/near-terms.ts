// Which terms resemble a term: those that begin with it, and those that one typing error parts from it.

const PREFIX = 3;

export interface NearTerms {
  add(number: number, term: string): void;
  /** Numbers of the terms that begin with `term`, itself aside. */
  beginningWith(term: string): number[];
  /** Numbers of the terms that one added, missing or wrong letter makes of `term`. */
  oneEditFrom(term: string): number[];
}

/** For terms of at least six letters: an error leaves their first three or their last three whole. */
export function createNearTerms(terms: readonly string[]): NearTerms {
  const byStart = new Map<string, number[]>();
  const byEnd = new Map<string, number[]>();
  const file = (group: Map<string, number[]>, key: string, number: number) => {
    const same = group.get(key);
    if (same) same.push(number);
    else group.set(key, [number]);
  };
  const startingLike = (term: string) => byStart.get(term.slice(0, PREFIX)) ?? [];
  return {
    add(number, term) {
      file(byStart, term.slice(0, PREFIX), number);
      file(byEnd, term.slice(-PREFIX), number);
    },
    beginningWith: (term) =>
      startingLike(term).filter((number) => {
        const other = terms[number]!;
        return other.length > term.length && other.startsWith(term);
      }),
    oneEditFrom(term) {
      const near = new Set([...startingLike(term), ...(byEnd.get(term.slice(-PREFIX)) ?? [])]);
      return [...near].filter((number) => isOneEdit(term, terms[number]!));
    },
  };
}

function isOneEdit(a: string, b: string): boolean {
  if (Math.abs(a.length - b.length) > 1 || a === b) return false;
  let start = 0;
  while (start < a.length && a[start] === b[start]) start++;
  const rest = (text: string, skipped: number) => text.slice(start + skipped);
  if (a.length === b.length) return rest(a, 1) === rest(b, 1);
  return a.length > b.length ? rest(a, 1) === rest(b, 0) : rest(a, 0) === rest(b, 1);
}
