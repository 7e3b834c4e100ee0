// One thing that a complete answer has to treat.

export interface ScopeItem {
  /** s1, s2 and so on. */
  id: string;
  /** As people read it. */
  label: string;
  kind: 'aspect' | 'domain' | 'subquestion' | 'note' | 'operand';
  /** Of the note that is meant. */
  path?: string;
  /** The first one is its head. */
  terms: readonly string[];
}
