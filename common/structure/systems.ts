// The ways of organising a vault, reduced to what matters for reading it.

/** By links (`flow`) or by folders (`order`). */
export function archetypeOfSystem(system: unknown): 'flow' | 'order' {
  return system === 'flow' || system === 'zettelkasten' || system === 'evergreen'
    ? 'flow'
    : 'order';
}
