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

export interface FoundLine {
  from: number;
  text: string;
}

/**
 * The lines that pass a test. Versions of a document share the parts that no change touched, so a
 * change costs a test of the lines around it, however long the text.
 */
export function findLines(
  isWanted: (line: string) => boolean,
): (doc: Text) => readonly FoundLine[] {
  const findInPart = perDocument((part: Text): readonly FoundLine[] => {
    const found: FoundLine[] = [];
    let from = 0;
    for (const text of part.iterLines()) {
      if (isWanted(text)) found.push({ from, text });
      from += text.length + 1;
    }
    return found;
  });
  return perDocument((doc) => {
    const found: FoundLine[] = [];
    const collect = (part: Text, start: number): void => {
      if (part.children) {
        let from = start;
        for (const child of part.children) {
          collect(child, from);
          from += child.length + 1;
        }
      } else {
        for (const { from, text } of findInPart(part)) found.push({ from: start + from, text });
      }
    };
    collect(doc, 0);
    return found;
  });
}
