// Which words stand in which notes, and how often: a question is answered without reading any note.

import { createPostings, type SavedPostings } from '../postings.ts';
import { createVocabulary } from '../vocabulary.ts';
import { countAllWords, foldedNameOf, nameBonus } from './plain-words.ts';
import { OTHER_FORM, wordsLike } from './typed-words.ts';

export interface RankedNote {
  path: string;
  score: number;
}

export interface LikelyNote extends RankedNote {
  /** It holds the very words, if only in another number. */
  isSure: boolean;
}

/** What `createWordList` needs to go on where another list ended. */
export interface SavedWordList {
  notes: { path: string; mtime: number }[];
  words: readonly string[];
  postings: SavedPostings;
}

export interface WordList {
  readonly notes: Iterable<{ path: string; mtime: number }>;
  mtimeOf(path: string): number | undefined;
  /** Adds a note or puts it in the place of what was known of it. */
  set(path: string, mtime: number, text: string): void;
  delete(path: string): void;
  /** The best first; those with the same score by their paths. `extra` is added to the notes' scores. */
  rank(words: readonly string[], most: number, options?: RankOptions): RankedNote[];
  /** Notes whose names are these words and no others, written apart or together. */
  called(words: readonly string[]): string[];
  /** Notes that hold each of the words or something like it: those that hold the words themselves first. */
  findLike(words: readonly string[]): LikelyNote[];
  /** Notes that hold some of the words or something like it, the best first. Rare words say most. */
  findSome(words: readonly string[]): RankedNote[];
  /** Clears up behind notes that are gone, which takes a moment. */
  save(): SavedWordList;
}

export interface RankOptions {
  extra?: ReadonlyMap<string, number>;
  /** Defaults to every note. */
  mayBeFound?: ((path: string) => boolean) | undefined;
}

interface ListedNote {
  path: string;
  mtime: number;
  foldedName: string;
  /** Of its name: "Chain Rules" is "ChainRule". */
  letters: string;
}

export function createWordList(saved?: SavedWordList): WordList {
  /** By their places in the postings; undefined where a note is gone or was written anew. */
  let notes: (ListedNote | undefined)[] = (saved?.notes ?? []).map(listed);
  const places = new Map(saved?.notes.map(({ path }, place) => [path, place]));
  let vocabulary = createVocabulary(saved?.words);
  let postings = createPostings(saved?.postings);

  function forget(path: string): void {
    const place = places.get(path);
    if (place !== undefined) notes[place] = undefined;
    places.delete(path);
  }

  function clearUp(): void {
    const before = { notes, vocabulary, postings };
    notes = [];
    vocabulary = createVocabulary();
    postings = createPostings();
    const moved = before.notes.map((note) => {
      if (!note) return -1;
      places.set(note.path, notes.length);
      return notes.push(note) - 1;
    });
    for (const [term, word] of before.vocabulary.words.entries()) {
      before.postings.visit(term, (place, count) => {
        const now = moved[place]!;
        if (now !== -1) postings.add(vocabulary.numberOf(word), now, count);
      });
    }
  }

  return {
    get notes() {
      return notes.filter((note) => note !== undefined);
    },
    mtimeOf: (path) => notes[places.get(path) ?? -1]?.mtime,
    set(path, mtime, text) {
      forget(path);
      const place = notes.push(listed({ path, mtime })) - 1;
      places.set(path, place);
      for (const [word, count] of countAllWords(path, text)) {
        postings.add(vocabulary.numberOf(word), place, count);
      }
    },
    delete: forget,
    rank(words, most, { extra = new Map(), mayBeFound = () => true } = {}) {
      const scores = new Float64Array(notes.length);
      for (const [path, score] of extra) {
        const place = places.get(path);
        if (place !== undefined) scores[place] = score;
      }
      for (const word of words) {
        const term = vocabulary.find(word);
        if (term !== undefined) {
          postings.visit(term, (place, count) => {
            scores[place]! += count;
          });
        }
        for (let place = 0; place < notes.length; place++) {
          const note = notes[place];
          if (note) scores[place]! += nameBonus(note.foldedName, word);
        }
      }
      const found: RankedNote[] = [];
      for (let place = 0; place < notes.length; place++) {
        const path = notes[place]?.path;
        if (path === undefined || scores[place] === 0 || !mayBeFound(path)) continue;
        found.push({ path, score: scores[place]! });
      }
      return found.sort(byScore).slice(0, most);
    },
    called(words) {
      const name = lettersOf(words.join(''));
      return notes.flatMap((note) => (name !== '' && note?.letters === name ? note.path : []));
    },
    findLike(words) {
      const scores = new Float64Array(notes.length);
      /** Of each note, how many of the words it holds without a gap; and how many for sure. */
      const held = new Uint8Array(notes.length);
      const sure = new Uint8Array(notes.length);
      for (const [at, typed] of words.entries()) {
        for (const [term, likeness] of wordsLike(typed, vocabulary.words)) {
          postings.visit(term, (place, count) => {
            if (held[place]! < at) return;
            held[place] = at + 1;
            if (likeness >= OTHER_FORM && sure[place] === at) sure[place]!++;
            scores[place]! += likeness * (1 + Math.log2(count));
          });
        }
      }
      const found: LikelyNote[] = [];
      for (const [place, note] of notes.entries()) {
        if (!note || held[place] !== words.length) continue;
        const isSure = sure[place] === words.length;
        found.push({ path: note.path, score: scores[place]!, isSure });
      }
      return found.sort((a, b) => Number(b.isSure) - Number(a.isSure) || byScore(a, b));
    },
    findSome(words) {
      const held = new Uint32Array(notes.length);
      const counts = words.map((typed) => {
        const counted = new Uint32Array(notes.length);
        for (const term of wordsLike(typed, vocabulary.words).keys()) {
          postings.visit(term, (place, count) => {
            if (!notes[place]) return;
            counted[place]! += count;
            held[place] = 1;
          });
        }
        return counted;
      });
      const all = howMany(held);
      const scores = new Float64Array(notes.length);
      for (const counted of counts) {
        const rarity = Math.log(1 + all / howMany(counted)) ** 2;
        for (const [place, count] of counted.entries()) {
          if (count > 0) scores[place]! += (rarity * count) / (count + 1);
        }
      }
      return notes
        .flatMap((note, place) =>
          note && held[place] ? { path: note.path, score: scores[place]! } : [],
        )
        .sort(byScore);
    },
    save() {
      clearUp();
      return {
        notes: notes.flatMap((note) => (note ? { path: note.path, mtime: note.mtime } : [])),
        words: vocabulary.words,
        postings: postings.save(),
      };
    },
  };
}

function listed({ path, mtime }: { path: string; mtime: number }): ListedNote {
  const foldedName = foldedNameOf(path);
  return { path, mtime, foldedName, letters: lettersOf(foldedName) };
}

/** Of one and of many, with its article or without. */
function lettersOf(foldedName: string): string {
  return foldedName.replace(/^(?:(?:the|an?|l[ae]s?|el|los) |l')|[^a-z0-9]+|s$/g, '');
}

function byScore(a: RankedNote, b: RankedNote): number {
  return b.score - a.score || (a.path < b.path ? -1 : 1);
}

function howMany(counts: Uint32Array): number {
  return counts.filter((count) => count > 0).length;
}
