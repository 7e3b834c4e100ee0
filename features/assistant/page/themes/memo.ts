// Results that are asked for again and again, as many as fit.

const MOST_RESULTS = 4096;

export interface Memo<Key, Result> {
  get(key: Key, make: (key: Key) => Result): Result;
  clear(): void;
}

/** Begins anew when it is full: what is still in use comes back at once. */
export function createMemo<Key, Result>(): Memo<Key, Result> {
  const results = new Map<Key, Result>();
  return {
    get(key, make) {
      let result = results.get(key);
      if (result === undefined) {
        result = make(key);
        if (results.size >= MOST_RESULTS) results.clear();
        results.set(key, result);
      }
      return result;
    },
    clear: () => results.clear(),
  };
}
