// Guesses where a captured note will be filed, to learn how good such guesses are. Nothing is ever
// moved on their account.

import { buildDecisionRecord, type DecisionRecord } from '#base/common/decisions.ts';
import { foldLetters } from '#base/common/prose/letters.ts';
import { wordSet } from '#base/common/prose/word-lists.ts';
import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { isSameOrUnder, parentPath } from '#vault/common/paths/entries.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';

const DAY_MS = 86_400_000;
/** Whoever has not filed a note by then leaves it there. */
const SETTLE_MS = 14 * DAY_MS;
const FRESH_MS = 2 * DAY_MS;
const LEAST_NOTES = 2;
const LEAST_WORDS = 3;
const LEAST_SCORE = 0.05;
/**
 * Keeps `p` under 1 even without a rival: 0.6 against nothing gives 0.6 / 0.65, about 0.92.
 */
const SMOOTHING = 0.05;
const STEP = 1000;
/**
 * `planCaptures` finds earlier guesses by this name; under another one, open guesses would stay
 * unsettled and their notes could be guessed again.
 */
const TASK = 'capture-dest';
const STOP_WORDS = wordSet(`
  les des une est pour par dans sur avec qui que pas plus son ses aux the and for with that this from
  are was not you your our but have has into los las una por para con del sin sus mas
`);

export interface CapturePlan {
  settle: { id: string; verdict: string; movedTo?: string }[];
  predict: NoteIndexEntry[];
}

/** What became of earlier guesses, and which notes have none yet. */
export function planCaptures(
  journal: readonly DecisionRecord[],
  { entries }: NoteIndexManifest,
  inbox: string,
  now: number,
): CapturePlan {
  const records = journal.filter(({ task }) => task === TASK);
  const notes = Object.values(entries);
  const isOpen = records.some(({ verdict }) => verdict === null);
  // A note still in the inbox does not count as filed, even under another name.
  const others = isOpen ? notes.filter(({ path }) => !isSameOrUnder(path, inbox)) : [];
  const filed = new Map(others.map(({ hash, path }) => [hash, path]));
  const settle = records.flatMap(({ id, ts, meta, verdict }): CapturePlan['settle'] => {
    if (verdict !== null) return [];
    const isDue = now - ts >= SETTLE_MS;
    const path = String(meta?.path ?? '');
    // The old path is looked at first: as long as a note is there the guess stays open, and after
    // 14 days it counts as left in the inbox.
    if (Object.hasOwn(entries, path)) return isDue ? [{ id, verdict: 'inbox' }] : [];
    // A moved note is known by its hash, so one whose hash changed on the way is not found and
    // ends as `gone` when due.
    const movedTo = filed.get(String(meta?.hash ?? ''));
    if (movedTo !== undefined) return [{ id, verdict: parentPath(movedTo), movedTo }];
    return isDue ? [{ id, verdict: 'gone' }] : [];
  });
  // Settled records count too: a path in the journal gets no second guess, even if a new note has
  // the same name.
  const guessed = new Set(records.map(({ meta }) => meta?.path));
  const predict = notes.filter(
    (note) =>
      isSameOrUnder(note.path, inbox) &&
      !guessed.has(note.path) &&
      now - createdAt(note) <= FRESH_MS &&
      !isKivoBlindPath(note.path),
  );
  return { settle, predict };
}

function createdAt({ created, mtime }: NoteIndexEntry): number {
  const time = created === undefined ? Number.NaN : Date.parse(created);
  return Number.isNaN(time) ? mtime : time;
}

export interface FolderWords {
  /** How much a word says, the rarer the more. */
  rarity: ReadonlyMap<string, number>;
  folders: ReadonlyMap<string, ReadonlyMap<string, number>>;
}

/** Yields often: a large vault takes some time. */
export function* folderWords(
  { entries }: NoteIndexManifest,
  inbox: string,
): Generator<void, FolderWords> {
  const texts = new Map<string, string[]>();
  for (const [at, { path, title, tags, summary = '' }] of Object.values(entries).entries()) {
    // The first yield comes before any note is read, then one per 1000 notes, skipped ones
    // included.
    if (at % STEP === 0) yield;
    const folder = parentPath(path);
    // Notes at the root have no folder to propose, and a dot or underscore at the start of any
    // part, as in `Projets/_old`, rules the folder out.
    if (folder === '' || /(?:^|\/)[._]/.test(folder)) continue;
    if (isSameOrUnder(path, inbox) || isKivoBlindPath(path)) continue;
    const text = [title, ...tags, summary].join(' ');
    const known = texts.get(folder);
    if (known) known.push(text);
    else texts.set(folder, [text]);
  }
  const counts: [folder: string, words: Map<string, number>][] = [];
  for (const [folder, notes] of texts) {
    if (notes.length >= LEAST_NOTES) counts.push([folder, countWords(notes.join(' '))]);
    yield;
  }
  // Counts folders, not notes: a word used ten times in one folder has one holder.
  const holders = new Map<string, number>();
  for (const [, words] of counts) {
    for (const word of words.keys()) holders.set(word, (holders.get(word) ?? 0) + 1);
  }
  // With 4 folders, a word held by one gets ln(5 / 2) + 1, about 1.92, and a word held by all gets
  // 1. Without the added 1 the latter would be 0, and `weigh` would drop it.
  const rarity = new Map(
    [...holders].map(([word, held]) => [word, Math.log((counts.length + 1) / (held + 1)) + 1]),
  );
  return {
    rarity,
    folders: new Map(counts.map(([folder, words]) => [folder, weigh(words, rarity)])),
  };
}

/** Null for a note that says too little. */
export function predictFolder(
  text: string,
  { rarity, folders }: FolderWords,
): { choice: string; p: number; top: [string, number][] } | null {
  const words = countWords(text);
  const total = [...words.values()].reduce((sum, count) => sum + count, 0);
  if (total < LEAST_WORDS || folders.size === 0) return null;
  // Words that no folder holds drop out here, so a note made of such words scores 0 everywhere and
  // ends as `inbox`.
  const note = weigh(words, rarity);
  // Both sides have length 1, so the sum of products is their cosine, from 0 to 1.
  const scores = [...folders].map(([folder, weights]): [string, number] => {
    let score = 0;
    for (const [word, weight] of note) score += weight * (weights.get(word) ?? 0);
    return [folder, score];
  });
  // Equal scores go by name, so that the order of the notes in the index does not decide.
  scores.sort(([a, ofA], [b, ofB]) => ofB - ofA || a.localeCompare(b));
  const top = scores
    .slice(0, 3)
    .map(([folder, score]): [string, number] => [folder, Math.round(score * 1000) / 1000]);
  const [[choice, best], [, second] = ['', 0]] = scores as [[string, number], [string, number]?];
  if (best < LEAST_SCORE) return { choice: 'inbox', p: 0.5, top };
  // A close rival lowers it: 0.6 against 0.2 gives 0.6 / 0.85, about 0.71, and 0.6 against 0.6
  // gives 0.48.
  return { choice, p: best / (best + second + SMOOTHING), top };
}

/**
 * `path` and `hash` must stay in `meta`: `planCaptures` reads them back to find the note again.
 */
export function captureRecord(
  { path, hash }: NoteIndexEntry,
  { choice, p, top }: NonNullable<ReturnType<typeof predictFolder>>,
  now: number,
): DecisionRecord {
  return buildDecisionRecord(
    {
      task: TASK,
      engine: 'tfidf-dest-v0',
      choice,
      p,
      threshold: 0.9,
      mode: 'shadow',
      meta: { path, hash, top },
    },
    now,
  );
}

function countWords(text: string): Map<string, number> {
  const counts = new Map<string, number>();
  for (const word of foldLetters(text).split(/[^a-z0-9]+/)) {
    if (word.length < 3 || STOP_WORDS.has(word) || /^\d+$/.test(word)) continue;
    counts.set(word, (counts.get(word) ?? 0) + 1);
  }
  return counts;
}

/** Of length 1, so that long folders have no advantage. */
function weigh(
  words: ReadonlyMap<string, number>,
  rarity: ReadonlyMap<string, number>,
): Map<string, number> {
  // Repeats add less and less: a word used three times counts 1 + ln 3, about 2.1, not 3.
  const weights = [...words].flatMap(([word, count]): [string, number][] => {
    const rare = rarity.get(word) ?? 0;
    return rare > 0 ? [[word, rare * (1 + Math.log(count))]] : [];
  });
  // Zero just when no word is left, and then there is nothing to divide.
  const length = Math.hypot(...weights.map(([, weight]) => weight));
  return new Map(weights.map(([word, weight]) => [word, weight / length]));
}
