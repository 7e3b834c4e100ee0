// Finds private passages: eight or more words in a row that a site shares with a private note alone.

import type { PrivateFinding } from '#features/publishing/common/leaks.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import { normalizePath } from '../core/paths.ts';
import type { ScanCache } from './cache.ts';
import { copiedPath, isWrittenByOrvane } from './own-copies.ts';
import type { PublicWords } from './public-words.ts';
import type { Reading } from './readings.ts';
import { isSureTemplate, isTemplateNote } from './templates.ts';
import { plainCase } from './text.ts';
import type { PrivateNote, ScanContext, VaultNote } from './types.ts';
import type { WordNumbers } from './vocabulary.ts';
import { DISTINCT_WORDS, indexWindows, type WindowIndex } from './windows.ts';

/** What stands in so many private notes is a phrase that people repeat, no secret of one note. */
const BOILERPLATE_MIN_PRIVATE_NOTES = 2;

/** One reading of one part of a file. */
export interface SiteText {
  file: string;
  reading: Reading;
  /** The text of a published note, not one that the export made. */
  verbatim: boolean;
}

export interface PassageSearch {
  site: readonly SiteText[];
  privateNotes: readonly PrivateNote[];
  /** Titles and names of published notes. */
  names: readonly Reading[];
  corpus: readonly VaultNote[];
  context: ScanContext;
  publicWords: PublicWords;
  cache: ScanCache;
}

/** A place in a note's blocks whose eight words stand in the site. */
interface Hit {
  at: number;
  window: number;
}

const FABRICATED = 1;
/** In a published note, or in the name of one. */
const PUBLISHED = 2;
/** In a private note that must not get out. */
const SUSPECT = 4;
const TEMPLATE = 8;

/** The findings of each note, the longest passage first. */
export function findPassages(search: PassageSearch): Map<PrivateNote, PrivateFinding[]> {
  const { site, privateNotes, names, corpus, publicWords, cache } = search;
  const index = indexWindows(site.map(({ reading }) => reading.words));
  const marks = new Uint8Array(index.size);
  const mark = (words: WordNumbers, sign: number) => {
    for (const { window } of hitsIn(words, index)) marks[window]! |= sign;
  };
  for (const { reading, verbatim } of site) mark(reading.words, verbatim ? PUBLISHED : FABRICATED);
  for (const { words } of names) mark(words, PUBLISHED);

  const suspects = new Map<PrivateNote, Hit[]>();
  const guarded = new Set<string>();
  for (const note of privateNotes) {
    const { path, source, level = 'strict' } = note;
    if (level === 'derived' || level === 'unselected' || isSureTemplate(path, source)) continue;
    guarded.add(path);
    const hits = hitsIn(cache.blocksOf(source), index).filter(({ window }) => {
      const isOnlyFabricated = (marks[window]! & (FABRICATED | PUBLISHED)) === FABRICATED;
      return level === 'strict' || isOnlyFabricated;
    });
    for (const { window } of hits) marks[window]! |= SUSPECT;
    if (hits.length > 0) suspects.set(note, hits);
  }
  if (suspects.size === 0) return new Map(); // the other notes need not be read

  const owners = countOwners(privateNotes, index, marks, cache);
  for (const { path, source } of corpus) {
    if (!guarded.has(path) && isTemplateNote(path, source)) mark(cache.blocksOf(source), TEMPLATE);
  }
  const quotable = quotableNames(search, index);
  const leaking = new Map<PrivateNote, Hit[]>();
  for (const [note, hits] of suspects) {
    const words = cache.blocksOf(note.source);
    const quoted = new Set(
      quotable
        .filter(({ isQuotedIn }) => isQuotedIn(note.source))
        .flatMap(({ windows }) => windows),
    );
    const leaks = hits.filter(
      ({ at, window }) =>
        owners[note.level === 'chats' ? 'all' : 'written'][window]! <
          BOILERPLATE_MIN_PRIVATE_NOTES &&
        (marks[window]! & TEMPLATE) === 0 &&
        !quoted.has(window) &&
        !publicWords.coverPassage(words.subarray(at, at + DISTINCT_WORDS)),
    );
    if (leaks.length > 0) leaking.set(note, leaks);
  }
  const places = placesOf(leaking.values(), site, index);
  return new Map(
    Array.from(leaking, ([note, hits]) => [note, passagesOf(note, hits, places, cache)]),
  );
}

function hitsIn(words: WordNumbers, index: WindowIndex): Hit[] {
  const hits: Hit[] = [];
  for (let at = 0; at + DISTINCT_WORDS <= words.length; at++) {
    const window = index.find(words, at);
    if (window !== -1) hits.push({ at, window });
  }
  return hits;
}

/**
 * In how many private notes each suspect window stands, and in how many of those that people wrote: what
 * Orvane quotes from a note in a conversation does not make it a common phrase.
 */
function countOwners(
  privateNotes: readonly PrivateNote[],
  index: WindowIndex,
  marks: Uint8Array,
  cache: ScanCache,
) {
  const owners = { all: new Uint8Array(index.size), written: new Uint8Array(index.size) };
  const count = (counts: Uint8Array, window: number) => {
    counts[window] = Math.min(counts[window]! + 1, BOILERPLATE_MIN_PRIVATE_NOTES);
  };
  const counted = privateNotes.filter(({ level }) => level !== 'derived');
  for (const copies of Map.groupBy(counted, ({ path }) => copiedPath(path)).values()) {
    const windows = new Set<number>();
    for (const { source } of copies) {
      for (const { window } of hitsIn(cache.blocksOf(source), index)) {
        if ((marks[window]! & SUSPECT) !== 0) windows.add(window);
      }
    }
    const isWritten = copies.some(
      ({ path, level }) => level !== 'chats' && !isWrittenByOrvane(path),
    );
    for (const window of windows) {
      count(owners.all, window);
      if (isWritten) count(owners.written, window);
    }
  }
  return owners;
}

/**
 * Names of published notes that are long enough to be taken for a passage. A private list of contents may
 * hold them: as a path, a link or a file name, but not as a sentence.
 */
function quotableNames({ context, cache }: PassageSearch, index: WindowIndex) {
  const { publishedPaths = [], publishedIds = [] } = context;
  return publishedPaths.flatMap((written, i) => {
    const path = normalizePath(written);
    const windows = [path, publishedIds[i] ?? ''].flatMap((name) =>
      hitsIn(cache.wordsOf(name), index).map(({ window }) => window),
    );
    if (windows.length === 0) return [];
    const name = withoutMd(path);
    const nameWords = cache.vocabulary.textOf(cache.wordsOf(name));
    const isQuotedIn = (source: string) => {
      if (name.includes('/')) {
        return ` ${cache.vocabulary.textOf(cache.wordsOf(source))} `.includes(` ${nameWords} `);
      }
      const text = plainCase(source);
      return [`[[${name}`, `${name}.md`].some((quote) => text.includes(plainCase(quote)));
    };
    return [{ windows, isQuotedIn }];
  });
}

/** Where in the site each leaking window stands. */
function placesOf(
  hits: Iterable<readonly Hit[]>,
  site: readonly SiteText[],
  index: WindowIndex,
): Map<number, SiteText[]> {
  const places = new Map<number, SiteText[]>();
  for (const { window } of [...hits].flat()) places.set(window, []);
  if (places.size === 0) return places;
  for (const text of site) {
    for (const { window } of hitsIn(text.reading.words, index)) places.get(window)?.push(text);
  }
  return places;
}

function passagesOf(
  { path, source, level = 'strict' }: PrivateNote,
  hits: readonly Hit[],
  places: ReadonlyMap<number, readonly SiteText[]>,
  cache: ScanCache,
): PrivateFinding[] {
  const words = cache.blocksOf(source);
  const found = new Map<string, Set<string>>();
  for (let from = 0, to = 0; from < hits.length; from = to) {
    while (to < hits.length && hits[to]!.at - hits[from]!.at === to - from) to++;
    const start = hits[from]!.at;
    const term = cache.vocabulary.textOf(
      words.subarray(start, start + to - from - 1 + DISTINCT_WORDS),
    );
    const texts = hits.slice(from, to).flatMap(({ window }) => places.get(window) ?? []);
    const files = texts.filter(({ verbatim }) => level === 'strict' || !verbatim);
    found.set(term, new Set([...(found.get(term) ?? []), ...files.map(({ file }) => file)]));
  }

  // A passage within a longer one is the same leak.
  const kept = new Map<string, Set<string>>();
  for (const [term, files] of [...found].sort(([a], [b]) => b.length - a.length)) {
    const longer = kept.keys().find((text) => ` ${text} `.includes(` ${term} `));
    if (longer === undefined) kept.set(term, files);
    else for (const file of files) kept.get(longer)!.add(file);
  }
  return Array.from(kept, ([term, files]) => ({
    notePath: path,
    term,
    rule: 'passage',
    level,
    where: [...files].sort(),
  }));
}
