// Which note holds what somebody typed: the same text is one note, however often it is tried, and whatever
// was done with the note since.

import { tokenOverlap, tokenSet } from '#base/common/prose/tokens.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';
import { withoutAcceptedLinks } from './connections.ts';

export interface HeldWords {
  path: string;
  text: string;
}

/** A text that was corrected has most of its words still; another one shares a few. */
const LEAST_SHARED = 0.45;

/**
 * The note with the text that it is to have, which may be the one it has. `path` is where the words would
 * lie; `former` is how an earlier try had them. Undefined when they are a note of their own.
 */
export function noteWithWords(
  notes: readonly HeldWords[],
  words: string,
  { path, former = '' }: { path: string; former?: string | undefined },
): HeldWords | undefined {
  const held = notes.find(({ text }) => bodyOf(text) === words);
  if (held) return held;
  const isCorrected = former !== '' && isSameText(former, words);
  for (const note of notes) {
    const body = bodyOf(note.text);
    // Those who go on from a text that is there, as after a try without a model, say no more about it.
    const isBegun = note.path === path && body !== '' && words.startsWith(body);
    const before = isBegun ? body : isCorrected && body.startsWith(former) ? former : undefined;
    if (before === undefined) continue;
    const at = note.text.indexOf(before, note.text.length - frontmatterBody(note.text).length);
    const text = note.text.slice(0, at) + words + note.text.slice(at + before.length);
    return { path: note.path, text };
  }
  // Whoever corrected the note itself tries once more with the text as it was.
  const isOwn = (note: HeldWords) => note.path === path && isSameText(bodyOf(note.text), words);
  return former === words ? notes.find(isOwn) : undefined;
}

function bodyOf(text: string): string {
  return frontmatterBody(withoutAcceptedLinks(text)).trim();
}

/** One of them may be the other as somebody corrected it. */
export function isSameText(a: string, b: string): boolean {
  return a !== '' && tokenOverlap(tokenSet(a), tokenSet(b)) >= LEAST_SHARED;
}
