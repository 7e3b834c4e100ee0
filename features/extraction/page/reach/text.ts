// How much of a link is kept, and how its pieces become text.

import { decodeEntities } from '../../common/markup.ts';

export const READER_LIMITS = {
  /** For people, who make notes of it. */
  dumpMaxChars: 200_000,
  /** For the assistant. */
  toolMaxChars: 6000,
  /** Less is no text but a refusal. */
  minTextChars: 40,
  /** A cut moves back to the end of a paragraph if it keeps this share. */
  truncateKeepRatio: 0.5,
  titleChars: 200,
  githubComments: 20,
  githubCommentChars: 2000,
  githubBodyChars: 20_000,
  redditComments: 20,
  redditCommentChars: 1500,
  redditBodyChars: 20_000,
} as const;

export function clipText(text: string | null | undefined, length: number): string {
  const trimmed = (text ?? '').trim();
  return trimmed.length > length ? `${trimmed.slice(0, length).trimEnd()}…` : trimmed;
}

export function truncateAtParagraph(
  text: string,
  maxChars: number,
): { text: string; truncated: boolean } {
  if (text.length <= maxChars) return { text, truncated: false };
  const head = text.slice(0, maxChars);
  const end = head.lastIndexOf('\n\n');
  const isWorthIt = end >= maxChars * READER_LIMITS.truncateKeepRatio;
  return { text: (isWorthIt ? head.slice(0, end) : head).trimEnd(), truncated: true };
}

/** Leaves out what is empty. */
export function joinTexts(texts: readonly (string | false | undefined)[], between: string): string {
  return texts.filter((text) => text).join(between);
}

/** For texts that were escaped on their way into markup that escapes them again. */
export function decodeEntitiesTwice(text: string): string {
  return decodeEntities(decodeEntities(text));
}
