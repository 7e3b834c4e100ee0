// What the graph shows of a note: its title, its header, its tags.

import type { NoteFacts } from '#vault/main/catalogue/note-facts.ts';

export interface ShownFacts {
  title: string;
  tags: string[];
  /** The first value of each key, without a prototype: any key may occur. */
  frontmatter: Record<string, string>;
}

export function shownFacts({ title, header }: NoteFacts): ShownFacts {
  const frontmatter: Record<string, string> = Object.create(null);
  const tags = new Set<string>();
  for (const { key, values } of header) {
    frontmatter[key] ??= values.join(', ');
    if (key.toLowerCase() === 'tags') for (const tag of values) tags.add(tag);
  }
  return { title, tags: [...tags], frontmatter };
}
