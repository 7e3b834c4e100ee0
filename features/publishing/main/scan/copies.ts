// Tells the copies of a note, whoever made them: what they hold is said once, not several times.

import { provenanceBody } from '#vault/common/header/provenance.ts';
import { baseName, withoutMd } from '#vault/common/paths/entries.ts';
import { normalizePath } from '../core/paths.ts';
import type { ScanCache } from './cache.ts';
import type { VaultNote } from './types.ts';
import type { WordNumbers } from './vocabulary.ts';
import { DISTINCT_WORDS } from './windows.ts';

/** What programs add to the name of a copy: "(autre version) 2", "- Copy", ".sync-conflict-2026…". */
const COPY =
  /(?!^)(?:\s*\([^()]*\)(?:\s\d+)?|\s(?:-\s)?(?:copy|copie|copia)(?:\s\d+)?|\.sync-conflict-[\w-]+)+$/i;
/** "Lune 2" is a copy where "Lune" lies beside it; else it may be a second part. */
const NUMBER = /(?!^)\s\d+$/;
/** Two notes may hold the same phrase and nothing else: by their names they are two. */
const PHRASE_WORDS = 2 * DISTINCT_WORDS;
/** So many words of the shorter text stand in the longer one, if it was written on since. */
const MOST = 0.8;

/** Whether two notes are one and the same for those who count who says something. */
export function areCopies(a: VaultNote, b: VaultNote, cache: ScanCache): boolean {
  const [nameA, nameB] = [plainName(a.path), plainName(b.path)];
  const isBeside = nameA.replace(NUMBER, '') === nameB || nameB.replace(NUMBER, '') === nameA;
  if (nameA === nameB || isBeside) return true;
  const [textA, textB] = [a, b].map(({ source }) => cache.wordsOf(provenanceBody(source))) as [
    WordNumbers,
    WordNumbers,
  ];
  const isSame = textA.length === textB.length && textA.every((word, at) => word === textB[at]);
  if (isSame && textA.length > PHRASE_WORDS) return true;
  const [titleA, titleB] = [nameA, nameB].map((name) => baseName(name).replace(NUMBER, ''));
  return titleA === titleB && sharesMost(textA, textB);
}

function plainName(path: string): string {
  const names = withoutMd(normalizePath(path)).split('/');
  return names.map((name) => name.replace(COPY, '')).join('/');
}

function sharesMost(a: WordNumbers, b: WordNumbers): boolean {
  const [short, long] = a.length < b.length ? [a, b] : [b, a];
  const known = new Set(long);
  return short.filter((word) => known.has(word)).length >= MOST * short.length;
}
