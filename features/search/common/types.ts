// What the search of notes is asked, and what it answers.

import type { NoteOrigin, NoteRole } from '#vault/common/header/provenance.ts';

/** Which notes may be found. A folder stands for all below it. */
export interface SearchScope {
  within?: readonly string[];
  outside?: readonly string[];
}

export interface VaultSearchRequest {
  query: string;
  /** Notes in the answer, at most. Defaults to 6, never more than 20. */
  topK?: number;
  /** The note that the user has open: its neighbours rise in the answer. */
  contextPath?: string;
}

export interface VaultSearchResponse {
  /** "legacy" when the search cannot answer yet: ask `vault:queryContext` instead. */
  engine: 'v2' | 'legacy';
  /** The best first. */
  hits: SearchHit[];
  /** No note has to do with the question. */
  noRelevant: boolean;
  indexVersion?: number;
  /** 0 when the answer was known already. */
  tookMs?: number;
  /** What was too late to take part. */
  degraded?: ('vector' | 'rerank')[];
  /** Why the engine is "legacy". */
  reason?: 'flag' | 'error' | 'index-building' | 'index-failed';
}

export type SearchChannel = 'lexical' | 'vector' | 'title' | 'context' | 'rerank';

export interface SearchHit {
  path: string;
  /** The headings above `content`, joined by " › ". */
  heading: string;
  /** The passage of the note that fits best. */
  content: string;
  score: number;
  channels: SearchChannel[];
  why: {
    /** Words of the question that the note holds, as they were typed. */
    terms: string[];
    heading: string;
    title?: true;
    /** Found by meaning alone. */
    semantic?: true;
    /** How the note is close to the open one. */
    context?: 'link' | 'folder';
  };
  provenance: SourceProvenance;
}

export interface SourceProvenance {
  origin: NoteOrigin;
  role: NoteRole;
}

/** A note found by the plain search for words. */
export interface QueryContextHit {
  path: string;
  score: number;
  /** The beginning of the note, its header included. */
  content: string;
  provenance: SourceProvenance;
}

/** A note found by a few words, as people remember them. */
export interface FoundNote {
  path: string;
  /** The beginning of the note, its header included. */
  content: string;
  /** What of the words stands in it: each one, some of them, or something like them. */
  holds: 'all' | 'some' | 'alike';
}
