// Lists of folded phrases, separated by commas, as patterns.

export function phrases(list: string): string {
  return list.trim().split(/,\s+/).join('|');
}

/** Finds one of them as whole words. */
export function anywhere(list: string): RegExp {
  return new RegExp(`\\b(?:${phrases(list)})\\b`);
}
