// What the search for private content is given.

import type { PrivateLevel } from '../../common/leaks.ts';
import type { ScanCache } from './cache.ts';

export interface VaultNote {
  /** Relative to the vault. */
  path: string;
  source: string;
}

export interface PrivateNote extends VaultNote {
  /** Defaults to `strict`. */
  level?: PrivateLevel;
}

/** A piece of a file of the site that came from the vault, or from the texts of the export. */
export type DerivedPart =
  | { kind: 'text' | 'html' | 'json'; value: string }
  /** `verbatim`: the text of a published note, which its author chose to publish. */
  | { kind: 'markdown'; value: string; verbatim?: boolean }
  | { kind: 'bytes'; value: Uint8Array };

export type FileContent = string | Uint8Array;

/** What a file must be, and all that is to be read in it. */
export interface AuditProof {
  /** The file's text, or the digest of its bytes. */
  value: string;
  derived: readonly DerivedPart[];
}

/** What is public already, so that finding it again is no leak. */
export interface ScanContext {
  publishedTitles?: readonly string[];
  publishedIds?: readonly string[];
  /** In the order of the ids. */
  publishedPaths?: readonly string[];
  /** Texts that the export makes. Titles and paths made of their words alone are not searched. */
  publicTexts?: readonly string[];
  /** Those of them that do not name a published note: only their words make a passage public. */
  passageTexts?: readonly string[];
  /** Every note of the vault. Defaults to the private ones. */
  corpus?: readonly VaultNote[];
  cache?: ScanCache;
}
