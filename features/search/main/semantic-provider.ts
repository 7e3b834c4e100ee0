// Where the index of meanings offers its help to the search of notes: neither imports the other.

export interface SemanticProvider {
  /** Another one when the same question may have another answer. */
  readonly version: number;
  /**
   * The notes closest in meaning, the best first; none when the index is off or has no model. It
   * never fails.
   */
  searchVaultVectors(query: string, count: number): Promise<NoteVectorHit[]>;
}

export interface NoteVectorHit {
  path: string;
  /** Cosine of the angle between question and note. */
  score: number;
}

let current: SemanticProvider | undefined;

export function setSemanticProvider(provider?: SemanticProvider): void {
  current = provider;
}

/** Ask at each search: the provider comes after the search does. */
export function semanticProvider(): SemanticProvider | undefined {
  return current;
}
