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
    let start = 0;
    if (part.children) {
      for (const child of part.children) {
        for (const { from, text } of findInPart(child)) found.push({ from: start + from, text });
        start += child.length + 1;
      }
    } else {
      for (const text of part.iterLines()) {
        if (isWanted(text)) found.push({ from: start, text });
        start += text.length + 1;
      }
    }
    return found;
  });
  return findInPart;
}

/** The same one after the other, from a position on: who needs the next few spares the rest. */
export function followLines(
  isWanted: (line: string) => boolean,
): (doc: Text, position: number) => Generator<FoundLine> {
  const findInPart = findLines(isWanted);
  return function* linesFrom(doc, position) {
    let start = 0;
    for (const part of doc.children ?? [doc]) {
      const found = start + part.length < position ? [] : findInPart(part);
      for (const { from, text } of found) {
        if (start + from >= position) yield { from: start + from, text };
      }
      start += part.length + 1;
    }
  };
}
