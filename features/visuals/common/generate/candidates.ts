// What a model proposes to draw, and what came of asking it.

import type { Language } from '#contract/texts/languages.ts';
import type { VisualIssue, VisualKind, VisualSource, VisualSpec } from '../spec/format.ts';

/** What is to be drawn. */
export interface VisualGenerationInput {
  source: VisualSource;
  passage: string;
  /** The passage is all of the note. */
  wholeNote: boolean;
  /** It helps to tell the language of a short passage. */
  noteBody: string;
  /** Of the user, where the text does not tell. */
  outputLanguage: Language;
  /** All kinds when absent. */
  types?: readonly VisualKind[];
}

export interface VisualCandidate {
  /** `fixable`: sound, but not yet what the passage says; see `refineVisualCandidate`. */
  status: 'ok' | 'fixable' | 'invalid';
  spec: VisualSpec | null;
  issues: readonly VisualIssue[];
}

/** Why a model gave no answer, as far as it said. */
export interface GenerationFailure {
  code?: string;
  /** What to tell the user. */
  error?: string;
}

export interface VisualGenerationResult {
  /** `partial`: some candidates cannot be used. */
  status: 'ok' | 'partial' | 'parse-failed' | 'call-failed' | 'blocked';
  candidates: readonly VisualCandidate[];
  /** The model was not asked: it answered the same before. */
  cached: boolean;
  failure?: GenerationFailure;
}

export interface VisualRefineResult {
  status: 'pass' | 'cap-reached' | 'rule-updated' | 'call-failed';
  /** The best one so far. */
  candidate: VisualCandidate;
  /** How often a candidate was judged. */
  iterations: number;
  failure?: GenerationFailure;
}
