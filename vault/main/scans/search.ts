// Plain search: the first place in each note where the words stand as typed, capitals aside.

import type { SearchHit } from '#contract/channels/vault-scans.ts';
import { withoutOwnSigns } from '../../common/header/body.ts';
import { readText } from '../catalogue/read-text.ts';

const SNIPPET_LENGTH = 200;

/** At most one hit in each note. */
export function searchNotes(root: string, paths: readonly string[], query: string): SearchHit[] {
  const words = query.toLowerCase();
  return paths.flatMap((path) => {
    const text = readText(`${root}/${path}`);
    const found = text === null ? undefined : findLine(withoutOwnSigns(text), words);
    return found ? [{ path, ...found }] : [];
  });
}

function findLine(text: string, words: string): Omit<SearchHit, 'path'> | undefined {
  const lower = text.toLowerCase();
  const at = lower.indexOf(words);
  if (at === -1) return undefined;
  // Lower case can be longer than the text: only the number of the line holds for both.
  const index = lower.slice(0, at).split('\n').length - 1;
  const line = text.split('\n')[index]!;
  return { snippet: line.trim().slice(0, SNIPPET_LENGTH), line: index + 1 };
}
