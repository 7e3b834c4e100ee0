// A short look at a vault in which nothing has happened for a while: at its folders, whose time changes
// when something in them comes, goes or is replaced, and at the notes that were written last.

import { statSync } from 'node:fs';
import { join } from 'node:path';
import type { FoundFiles } from './listing.ts';

const LATEST = 200;

/** Answers whether they are as they were at the last call: at the first one nobody knows. */
export function createGlance(root: string, { notes, folders }: FoundFiles): () => boolean {
  const latest = notes.toSorted((a, b) => b.mtime - a.mtime).slice(0, LATEST);
  const places = ['', ...folders, ...latest.map(({ path }) => path)].map((path) =>
    join(root, path),
  );
  let before: readonly number[] = [];
  return () => {
    const now = places.map(timeOf);
    const isSame = now.every((time, index) => time === before[index]);
    before = now;
    return isSame;
  };
}

function timeOf(place: string): number {
  try {
    return statSync(place).mtimeMs;
  } catch {
    return 0;
  }
}
