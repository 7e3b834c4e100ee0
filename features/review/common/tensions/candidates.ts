// Which notes may contradict each other: those of one folder, and those whose names share a word. A
// model is only asked about some of them.

import { withoutAccents } from '#base/common/prose/letters.ts';
import { wordSet } from '#base/common/prose/word-lists.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { baseName, folderNames, topFolderOf } from '#vault/common/paths/entries.ts';
import { isAuxiliaryFolderName } from '#vault/common/structure/roles.ts';
import { isInfrastructureFolderPath } from '#vault/common/structure/system-notes.ts';
import { tensionPairKey } from '#vault/common/tensions.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';

export interface CandidatePair {
  a: string;
  b: string;
}

export interface DatedNote {
  path: string;
  mtime: number;
}

interface PairOptions {
  maxPairs: number;
  /** By `tensionPairKey`: pairs that need no asking. */
  known?: ReadonlySet<string>;
}

/** The newest of each group alone are compared: 15 pairs. */
const NOTES_PER_GROUP = 6;
const TITLE_TOKEN_MIN_LENGTH = 4;

/** Folders of notes that state nothing. */
const NON_COGNITIVE_FOLDERS = wordSet(
  `journal journaux daily dailies diary diaire log logs inbox capture captures clippings archive
  archives queue trash template templates attachment attachments assets media agent agents memory
  memoire memoires task tasks system systeme systemes meta`,
);

const TITLE_STOP_WORDS = wordSet(
  `avec cette dans leur leurs mais notre plus pour sans sont sous tous toutes tres votre
  about above after again against between during into over than their them these they this those
  under what when where which with would your`,
);

export function isTensionCandidatePath(path: string): boolean {
  const name = baseName(path);
  if (name === '' || /^(?:[_.]|\d{4}-\d\d-\d\d)/.test(name)) return false;
  const isOdd = (folder: string) =>
    isAuxiliaryFolderName(folder) || NON_COGNITIVE_FOLDERS.has(foldFolderName(folder));
  return (
    !folderNames(path).some(isOdd) &&
    !isInfrastructureFolderPath(path) &&
    !isStarterOrTemplatePath(path)
  );
}

/** Without the number before it, which only sorts. */
function foldFolderName(name: string): string {
  return withoutAccents(name.replace(/^\d+\s*[.\-_)]*\s*/, ''))
    .trim()
    .toLowerCase();
}

export function titleTokens(title: string): string[] {
  const words = withoutAccents(title)
    .toLowerCase()
    .split(/[^a-z0-9]+/);
  return [...new Set(words)].filter(
    (word) => word.length >= TITLE_TOKEN_MIN_LENGTH && !TITLE_STOP_WORDS.has(word),
  );
}

export function clusterTensionPairs(
  notes: readonly DatedNote[],
  options: PairOptions,
): CandidatePair[] {
  return pairsWithin(notes, (path) => [topFolderOf(path)], options);
}

export function titleTokenTensionPairs(
  notes: readonly DatedNote[],
  options: PairOptions,
): CandidatePair[] {
  return pairsWithin(notes, (path) => titleTokens(basenameTitle(path)), options);
}

function pairsWithin(
  notes: readonly DatedNote[],
  groupsOf: (path: string) => string[],
  { maxPairs, known }: PairOptions,
): CandidatePair[] {
  const groups = new Map<string, DatedNote[]>();
  for (const note of notes) {
    for (const name of groupsOf(note.path)) {
      const group = groups.get(name);
      if (group) group.push(note);
      else groups.set(name, [note]);
    }
  }
  const newest = [...groups.values()]
    .filter(({ length }) => length > 1)
    .map((group) => group.sort(byAge).slice(0, NOTES_PER_GROUP))
    .sort(([one], [other]) => other!.mtime - one!.mtime);
  const pairs: CandidatePair[] = [];
  const seen = new Set(known);
  for (const group of newest) {
    for (const [at, { path }] of group.entries()) {
      for (const other of group.slice(at + 1)) {
        if (pairs.length >= maxPairs) return pairs;
        const key = tensionPairKey(path, other.path);
        if (seen.has(key)) continue;
        seen.add(key);
        pairs.push(orderedPair(path, other.path));
      }
    }
  }
  return pairs;
}

function byAge(one: DatedNote, other: DatedNote): number {
  return other.mtime - one.mtime || (one.path < other.path ? -1 : 1);
}

export function orderedPair(one: string, other: string): CandidatePair {
  return one < other ? { a: one, b: other } : { a: other, b: one };
}
