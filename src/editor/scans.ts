// What is worked out from a whole note is worked out once for each version of its text, however
// many extensions ask.

import type { Text } from '@codemirror/state';

/** `scan`, remembered for each document until the document goes. */
export function perDocument<Result>(scan: (doc: Text) => Result): (doc: Text) => Result {
  const known = new WeakMap<Text, { result: Result }>();
  return (doc) => {
    let entry = known.get(doc);
    if (!entry) {
      entry = { result: scan(doc) };
      known.set(doc, entry);
    }
    return entry.result;
  };
}

/** The document as one string. */
export const textOf = perDocument((doc) => doc.toString());
