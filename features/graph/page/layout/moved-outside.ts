// Notes that another program moved: a folder renamed there keeps its place in the universe.

/**
 * Tells the path of today of each note that went while another of its name came; null when there is
 * none. Of notes that share a name, the folders around them tell which is which.
 */
export function findMovedNotes(
  before: readonly string[],
  today: readonly string[],
): ((path: string) => string) | null {
  const [known, present] = [new Set(before), new Set(today)];
  const gone = before.filter((path) => !present.has(path));
  const fresh = today.filter((path) => !known.has(path));
  if (gone.length === 0 || fresh.length === 0) return null;
  const [goneBy, freshBy] = [gone, fresh].map(indexByEnd) as [EndIndex, EndIndex];
  const moves = new Map<string, string>();
  for (const path of gone) {
    const end = endsOf(path).find((end) => freshBy.has(end));
    const now = end !== undefined && goneBy.get(end) === path && freshBy.get(end);
    if (now) moves.set(path, now);
  }
  return moves.size > 0 ? (path) => moves.get(path) ?? path : null;
}

/** The path that ends so; null when several do. */
type EndIndex = Map<string, string | null>;

function indexByEnd(paths: readonly string[]): EndIndex {
  const index: EndIndex = new Map();
  for (const path of paths) {
    for (const end of endsOf(path)) index.set(end, index.has(end) ? null : path);
  }
  return index;
}

/** "a/b/c.md", "b/c.md" and "c.md". */
function endsOf(path: string): string[] {
  const parts = path.split('/');
  return parts.map((_, i) => parts.slice(i).join('/'));
}
