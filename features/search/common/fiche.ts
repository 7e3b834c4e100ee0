// A note card ("fiche"): what a note says in brief, every idea tied to the note's own words.

import type { KeyIdea } from '#base/common/prose/key-ideas.ts';
import type { DeviceTier } from '#contract/channels/device.ts';
import type { Language } from '#contract/texts/languages.ts';

export interface FicheClaim {
  /** c1, c2 and so on. */
  id: string;
  claim: string;
  /** The note's own words. */
  evidence: string;
}

export interface Fiche {
  v: 1;
  /** Fingerprint of the note's body when the card was made. */
  hash: string;
  lang: Language;
  ideas: KeyIdea[];
  claims: FicheClaim[];
  summary: string;
  /** Made by a language model, or from the note alone. */
  source: 'llm' | 'heuristic';
  /** Milliseconds since 1970. */
  at: number;
}

/** The card of a note, without its text. */
export interface FicheEntry extends Pick<Fiche, 'hash' | 'lang' | 'source'> {
  path: string;
  /** Of the note, when its card was stored. */
  mtime: number;
}

export interface FicheStatus {
  /** How many cards may be made at once; 0 while the machine is to be spared. */
  concurrency: number;
  tier: DeviceTier;
  onBattery: boolean;
  /** The user has started the cards of a large vault. */
  started: boolean;
  /** Cards that the hosted AI has made today (UTC). */
  hostedToday: number;
  /** Cards in the store. */
  size: number;
}
