// The layout in which somebody wants to meet their universe.

/** Of the setting, which has had other forms. */
export function defaultLayoutOf(mode: unknown): 'planet' | 'force' {
  const name = typeof mode === 'string' ? mode.trim().toLowerCase() : '';
  return name === 'explore:force' || name === 'force' ? 'force' : 'planet';
}
