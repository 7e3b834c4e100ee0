// Finds passages by their terms, the best first: rare terms count more, and so do names and headings
// (BM25+). Terms are numbers of a vocabulary; whoever adds a passage has looked them up.

import { createPostings } from '../postings.ts';
import type { Vocabulary } from '../vocabulary.ts';
import { SEARCH_LIMITS } from './limits.ts';
import { createNearTerms } from './near-terms.ts';

const TEXT_FIELDS = ['title', 'heading', 'body', 'context'] as const;
export type TextField = (typeof TEXT_FIELDS)[number];

/** A passage that was found. */
export interface ChunkHit {
  id: number;
  score: number;
  /** The terms of the question that found it. */
  queryTerms: string[];
  /** The terms of the passage that they found, with the fields in which these stand. */
  match: Map<string, TextField[]>;
}

export interface TextIndex {
  /** The number of passages. */
  readonly count: number;
  /** Each `id` must be greater than the last one. */
  add(id: number, fields: Readonly<Record<TextField, readonly number[]>>): void;
  discard(id: number): void;
  /** With "AND" a passage must answer to every term. */
  search(terms: readonly string[], combineWith: 'OR' | 'AND', most: number): ChunkHit[];
}

/** How soon a term counts no more for standing there again, how much a long text loses, and what it
 * keeps all the same. */
const [SATURATION, LENGTH_LOSS, FLOOR] = [1.2, 0.7, 0.5] as const;
/** Passages that are gone stay in the lists until they are many. */
const [MOST_GONE, MOST_GONE_SHARE] = [50, 0.1] as const;

const WIDTH = TEXT_FIELDS.length;
const BOOSTS = TEXT_FIELDS.map((field) => SEARCH_LIMITS.boost[field]);

/** A term of the notes that answers to one of the question. */
interface Answer {
  term: number;
  weight: number;
}

export function createTextIndex(vocabulary: Vocabulary): TextIndex {
  let postings = createPostings();
  const near = createNearTerms(vocabulary.words);
  /** Terms up to this number can be found by others that resemble them. */
  let known = 0;
  /** The number of terms in each field of each passage, by its id. */
  let lengths = new Uint32Array(WIDTH << 10);
  let isThere = new Uint8Array(1 << 10);
  /** For one search: the score of each passage, how many terms found it, and which did so last. */
  let scores = new Float64Array(1 << 10);
  let [found, foundBy] = [new Uint16Array(1 << 10), new Uint16Array(1 << 10)];
  const totals = TEXT_FIELDS.map(() => 0);
  let count = 0;
  let gone = 0;
  let last = 0;

  function makeRoom(id: number): void {
    if (id < isThere.length) return;
    const capacity = Math.ceil(1.5 * (id + 1));
    const [moreLengths, moreThere] = [new Uint32Array(WIDTH * capacity), new Uint8Array(capacity)];
    moreLengths.set(lengths);
    moreThere.set(isThere);
    [lengths, isThere] = [moreLengths, moreThere];
    scores = new Float64Array(capacity);
    [found, foundBy] = [new Uint16Array(capacity), new Uint16Array(capacity)];
  }

  function clearUp(): void {
    const before = postings;
    postings = createPostings();
    for (let term = 0; term < vocabulary.size; term++) {
      before.visit(term, (place, times) => {
        if (isThere[Math.floor(place / WIDTH)]) postings.add(term, place, times);
      });
    }
    gone = 0;
  }

  function answersTo(term: string): Answer[] {
    for (; known < vocabulary.size; known++) near.add(known, vocabulary.words[known]!);
    const { prefixMinLen, prefixWeight, fuzzyMinLen, fuzzyWeight } = SEARCH_LIMITS;
    const answers = new Map<number, number>();
    if (term.length >= fuzzyMinLen) {
      const weight = (fuzzyWeight * term.length) / (term.length + 1);
      for (const other of near.oneEditFrom(term)) answers.set(other, weight);
    }
    if (term.length >= prefixMinLen) {
      for (const other of near.beginningWith(term)) {
        const { length } = vocabulary.words[other]!;
        answers.set(other, (prefixWeight * length) / (length + 0.3 * (length - term.length)));
      }
    }
    const exact = vocabulary.find(term);
    if (exact !== undefined) answers.set(exact, 1);
    return Array.from(answers, ([term, weight]) => ({ term, weight }));
  }

  /** Adds to each passage what a term of the notes is worth in it; `order` is that of the question. */
  function score({ term, weight }: Answer, order: number): void {
    const passages = TEXT_FIELDS.map(() => 0);
    postings.visit(term, (place) => {
      if (isThere[Math.floor(place / WIDTH)]) passages[place % WIDTH]!++;
    });
    const worth = passages.map((holding, field) => {
      const rarity = Math.log(1 + (count - holding + 0.5) / (holding + 0.5));
      return weight * BOOSTS[field]! * rarity;
    });
    postings.visit(term, (place, times) => {
      const id = Math.floor(place / WIDTH);
      if (!isThere[id]) return;
      const field = place % WIDTH;
      const length = (lengths[place]! * count) / totals[field]!; // 1 is usual
      const damping = SATURATION * (1 - LENGTH_LOSS + LENGTH_LOSS * length);
      const frequency = (times * (SATURATION + 1)) / (times + damping);
      scores[id]! += worth[field]! * (FLOOR + frequency);
      if (foundBy[id] !== order) found[id]!++;
      foundBy[id] = order;
    });
  }

  /** The best passages that enough terms found. */
  function best(least: number, most: number): number[] {
    const ids: number[] = [];
    for (let id = 0; id <= last; id++) if (found[id]! >= least) ids.push(id);
    // Sorting all passages of a common word would take longer than finding them.
    const ranked = Float64Array.from(ids, (id) => scores[id]!).sort();
    const threshold = ranked[ranked.length - most] ?? 0;
    return ids
      .filter((id) => scores[id]! >= threshold)
      .sort((a, b) => scores[b]! - scores[a]! || a - b)
      .slice(0, most);
  }

  /** Notes in each hit what found it. */
  function explain(hits: ReadonlyMap<number, ChunkHit>, term: string, answer: Answer): void {
    const word = vocabulary.words[answer.term]!;
    postings.visit(answer.term, (place) => {
      const hit = hits.get(Math.floor(place / WIDTH));
      if (!hit) return;
      const fields = hit.match.get(word) ?? [];
      hit.match.set(word, fields);
      const field = TEXT_FIELDS[place % WIDTH]!;
      if (!fields.includes(field)) fields.push(field);
      if (hit.queryTerms.at(-1) !== term) hit.queryTerms.push(term);
    });
  }

  return {
    get count() {
      return count;
    },
    add(id, fields) {
      makeRoom(id);
      for (const [field, name] of TEXT_FIELDS.entries()) {
        const place = WIDTH * id + field;
        for (const [term, times] of countOf(fields[name])) postings.add(term, place, times);
        lengths[place] = fields[name].length;
        totals[field]! += fields[name].length;
      }
      isThere[id] = 1;
      last = id;
      count++;
    },
    discard(id) {
      if (!isThere[id]) return;
      isThere[id] = 0;
      for (let field = 0; field < WIDTH; field++) totals[field]! -= lengths[WIDTH * id + field]!;
      count--;
      gone++;
      if (gone >= MOST_GONE && gone >= MOST_GONE_SHARE * (count + gone)) clearUp();
    },
    search(terms, combineWith, most) {
      const wanted = [...new Set(terms)].map((term) => ({ term, answers: answersTo(term) }));
      for (const list of [scores, found, foundBy]) list.fill(0);
      for (const [index, { answers }] of wanted.entries()) {
        for (const answer of answers) score(answer, index + 1);
      }
      const ids = best(combineWith === 'AND' ? wanted.length : 1, most);
      const hits = new Map(
        ids.map((id): [number, ChunkHit] => [
          id,
          { id, score: scores[id]!, queryTerms: [], match: new Map() },
        ]),
      );
      for (const { term, answers } of wanted) {
        for (const answer of answers) explain(hits, term, answer);
      }
      return [...hits.values()];
    },
  };
}

function countOf(terms: readonly number[]): Map<number, number> {
  const counts = new Map<number, number>();
  for (const term of terms) counts.set(term, (counts.get(term) ?? 0) + 1);
  return counts;
}
