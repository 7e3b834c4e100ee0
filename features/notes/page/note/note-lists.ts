// Names and values that the notes of the vault already use, offered while one writes.

import type { GraphNode } from '#features/graph/common/types.ts';
import { basenameTitle } from '#vault/common/header/title.ts';

/** Notes made since the graph was built have only an id and a title. */
export type NoteNode = Pick<GraphNode, 'id'> & Partial<GraphNode>;
export type NoteNodes = ReadonlyMap<string, NoteNode>;

export function createNoteLists(nodeById: NoteNodes) {
  /** Built when first asked for: a large vault has many. */
  const lists = new Map<string, readonly string[]>();

  function list(name: string, valuesOf: (node: NoteNode, id: string) => readonly unknown[]) {
    let values = lists.get(name);
    if (!values) {
      const texts = [...nodeById].flatMap(([id, node]) => valuesOf(node, id));
      const known = new Set(texts.map((text) => String(text ?? '').trim()));
      known.delete('');
      const { compare } = new Intl.Collator();
      lists.set(name, (values = [...known].sort(compare)));
    }
    return values;
  }

  return {
    /** Notes have come since. */
    forget: () => lists.clear(),
    titles: () => list('titles', (node, id) => [node.title || basenameTitle(id) || id]),
    /** Values of a property that can be chosen again. */
    suggest(property: string): readonly string[] {
      if (property === 'tags') return list('tags', ({ tags }) => tags ?? []);
      if (property === 'cluster')
        return list('cluster', ({ frontmatter }) => [frontmatter?.cluster]);
      if (property !== 'domain') return [];
      return list('domain', ({ frontmatter }) => [frontmatter?.domain ?? frontmatter?.domaine]);
    },
  };
}
