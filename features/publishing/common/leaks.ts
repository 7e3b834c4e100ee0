// What the search for private content tells about a site, as the application shows it to its user.

/**
 * How private a note is that a site does not hold. `strict` and `chats` must never get out; the latter are
 * conversations, and all else that a model wrote. `derived` was written by Orvane from other notes, and
 * `unselected` was merely not chosen.
 */
export type PrivateLevel = 'strict' | 'chats' | 'derived' | 'unselected';

/** How the application speaks of a note that is not in a site. */
export type PrivacyTier = 'private' | 'unpublished';

export type LeakRule = 'title' | 'path' | 'passage';

export interface PrivateFinding {
  /** The private note whose content was found. */
  notePath: string;
  /** What was found: for a passage, its words in lower case. */
  term: string;
  rule: LeakRule;
  /** The files of the site that hold it. */
  where: string[];
  level: PrivateLevel;
}

/** Why a note was left out of a site. */
export interface Motif {
  privateNote: string;
  term: string;
  rule: LeakRule;
  level: PrivateLevel;
  /** The files of the whole site that held the same; none when only the note itself did. */
  where: string[];
}

/** A note that was taken out of a selection so that the rest can be published. */
export interface ExclusionStep {
  /** From 1. */
  round: number;
  path: string;
  /** Its name in the site that it was taken out of. */
  id: string;
  because: Motif[];
}

/** Whether finding such a note stops a site. */
export function isBlockingLevel(level: PrivateLevel = 'strict'): boolean {
  return level === 'strict' || level === 'chats';
}
