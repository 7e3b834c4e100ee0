// Finds private passages: eight or more words in a row that a site shares with a private note alone.

import { LANGUAGES } from '#contract/texts/languages.ts';
import { FIXED_SENTENCES, labelledLines } from '#features/ingest/common/fixed-sentences.ts';
import { buildDecisionNote } from '#vault/common/decision-notes.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import type { PrivateFinding } from '../../common/leaks.ts';
import { normalizePath } from '../core/paths.ts';
import type { ScanCache } from './cache.ts';
import { areCopies } from './copies.ts';
import { isWrittenByPeople } from './own-copies.ts';
import type { PublicWords } from './public-words.ts';
import type { Reading } from './readings.ts';
import { isSureTemplate, isTemplateNote } from './templates.ts';
import { plainCase } from './text.ts';
import type { PrivateNote, ScanContext, VaultNote } from './types.ts';
import type { WordNumbers } from './vocabulary.ts';
import { DISTINCT_WORDS, indexWindows, type WindowIndex } from './windows.ts';

/** What people wrote in so many private notes is a phrase that they repeat, no secret of one note. */
const BOILERPLATE_MIN_PRIVATE_NOTES = 2;

/** What Orvane itself says in notes counts as a template. */
const ORVANES = [
  ...FIXED_SENTENCES,
  ...LANGUAGES.map((lang) => buildDecisionNote({ title: '', now: new Date(0), lang })),
];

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

  const owners = findOwners(privateNotes, index, marks, cache);
  for (const { path, source } of corpus) {
    if (!guarded.has(path) && isTemplateNote(path, source)) mark(cache.blocksOf(source), TEMPLATE);
  }
  for (const text of ORVANES) mark(cache.blocksOf(text), TEMPLATE);
  const quotable = quotableNames(search, index);
  const leaking = new Map<PrivateNote, Hit[]>();
  for (const [note, hits] of suspects) {
    const words = cache.blocksOf(note.source);
    const labels = isWrittenByPeople(note) ? [] : labelledLines(note.source);
    const harmless = new Set([
      ...quotable
        .filter(({ isQuotedIn }) => isQuotedIn(note.source))
        .flatMap(({ windows }) => windows),
      ...labels.flatMap((line) => hitsIn(cache.blocksOf(line), index)).map(({ window }) => window),
    ]);
    const leaks = hits.filter(
      ({ at, window }) =>
        (owners.get(window)?.length ?? 0) < BOILERPLATE_MIN_PRIVATE_NOTES &&
        (marks[window]! & TEMPLATE) === 0 &&
        !harmless.has(window) &&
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
 * The private notes in which each suspect window stands: those that people wrote, without their copies,
 * and no more of them than it takes.
 */
function findOwners(
  privateNotes: readonly PrivateNote[],
  index: WindowIndex,
  marks: Uint8Array,
  cache: ScanCache,
): Map<number, PrivateNote[]> {
  const owners = new Map<number, PrivateNote[]>();
  for (const note of privateNotes.filter(isWrittenByPeople)) {
    const copies = new Map([[note, true]]);
    const isCopy = (other: PrivateNote) => {
      if (!copies.has(other)) copies.set(other, areCopies(note, other, cache));
      return copies.get(other)!;
    };
    for (const { window } of hitsIn(cache.blocksOf(note.source), index)) {
      if ((marks[window]! & SUSPECT) === 0) continue;
      const others = owners.get(window) ?? [];
      if (others.length === BOILERPLATE_MIN_PRIVATE_NOTES || others.some(isCopy)) continue;
      owners.set(window, [...others, note]);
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
