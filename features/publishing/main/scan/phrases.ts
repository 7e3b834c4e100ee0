// Tells a phrase that people repeat from a secret that they copied: by how many private notes hold it.

import type { ScanCache } from './cache.ts';
import { areCopies } from './copies.ts';
import { isWrittenByPeople } from './own-copies.ts';
import type { PrivateNote } from './types.ts';
import type { WordNumbers } from './vocabulary.ts';
import { DISTINCT_WORDS, hitsIn, type WindowIndex } from './windows.ts';

/** What people wrote in so many private notes is a phrase, no secret of one note. */
const PHRASE_NOTES = 2;
/** More words in a row were copied: by an export, or into a review of the week. */
const LONGEST_PHRASE = 15;
/** In so many notes they are a phrase all the same. */
const LONG_PHRASE_NOTES = 5;

/** What people say holds so many words besides grammar. */
const LEAST_SAID = 2;
const PARTED_KATAKANA = /(?<=[ー\p{Script=Katakana}]) (?=[ー\p{Script=Katakana}])/gu;

/**
 * Whether a passage is no more than a turn of speech in Japanese, as "することができるようになりました". Its endings
 * and foreign words come in pieces of one or two letters, so that eight of them are soon alike.
 */
export function isGrammar(passage: string): boolean {
  const words = passage.replace(PARTED_KATAKANA, '').split(' ');
  const said = words.filter((word) => !/^\p{Script=Hiragana}+$/u.test(word));
  const isShort = words.length <= LONGEST_PHRASE;
  return words.length < DISTINCT_WORDS || (isShort && said.length < LEAST_SAID);
}

/** A private note that holds a window, and where in its words. */
interface Owner {
  note: PrivateNote;
  words: WordNumbers;
  at: number;
}

/** The answer tells whether a window that stands in a passage of so many words is part of a phrase. */
export function createPhraseFinder(
  privateNotes: readonly PrivateNote[],
  index: WindowIndex,
  isWanted: (window: number) => boolean,
  cache: ScanCache,
): (window: number, passageLength: number) => boolean {
  const owners = findOwners(privateNotes, index, isWanted, cache);
  /** What a task gets besides its words: that it is done, and when. */
  const isMark = (word: number) =>
    word !== 0 && /^(?:x|\p{N}+)$/u.test(cache.vocabulary.textOf([word]));
  const isCopied = (a: Owner, b: Owner) => shareMore(a, b) || isSameBlock(a, b, isMark);
  return (window, passageLength) => {
    const all = owners.get(window) ?? [];
    if (all.length >= LONG_PHRASE_NOTES) return true;
    if (all.length < PHRASE_NOTES || passageLength > LONGEST_PHRASE) return false;
    // A site may quote a part of what was copied.
    const own = all.filter((owner, i) => !all.slice(0, i).some((other) => isCopied(owner, other)));
    return own.length >= PHRASE_NOTES;
  };
}

/** Those that people wrote, without their copies, and no more of them than it takes. */
function findOwners(
  privateNotes: readonly PrivateNote[],
  index: WindowIndex,
  isWanted: (window: number) => boolean,
  cache: ScanCache,
): Map<number, Owner[]> {
  const owners = new Map<number, Owner[]>();
  for (const note of privateNotes.filter(isWrittenByPeople)) {
    const copies = new Map([[note, true]]);
    const isCopy = ({ note: other }: Owner) => {
      if (!copies.has(other)) copies.set(other, areCopies(note, other, cache));
      return copies.get(other)!;
    };
    const words = cache.blocksOf(note.source);
    for (const { at, window } of hitsIn(words, index)) {
      if (!isWanted(window)) continue;
      const others = owners.get(window) ?? [];
      if (others.length === LONG_PHRASE_NOTES || others.some(isCopy)) continue;
      owners.set(window, [...others, { note, words, at }]);
    }
  }
  return owners;
}

/** Whether the same words go on around the window, also in the next line, for longer than a phrase. */
function shareMore(a: Owner, b: Owner): boolean {
  const countSame = (start: number, step: number) => {
    let count = 0;
    for (let i = start; count <= LONGEST_PHRASE; i += step) {
      const word = a.words[a.at + i];
      if (word === undefined || word !== b.words[b.at + i]) break;
      if (word !== 0) count++;
    }
    return count;
  };
  return countSame(0, 1) + countSame(-1, -1) > LONGEST_PHRASE;
}

/** A whole line or paragraph was copied: a task, say, that was taken over to the next day. */
function isSameBlock(a: Owner, b: Owner, isMark: (word: number) => boolean): boolean {
  return [1, -1].every((step) => {
    const wordsOf = ({ words, at }: Owner, from: number) => words[at + from] ?? 0;
    let same = 0;
    while (wordsOf(a, same) !== 0 && wordsOf(a, same) === wordsOf(b, same)) same += step;
    return [a, b].every((owner) => {
      let end = same;
      while (isMark(wordsOf(owner, end))) end += step;
      return wordsOf(owner, end) === 0;
    });
  });
}
