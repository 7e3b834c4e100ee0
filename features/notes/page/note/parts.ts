// A rendered note as the parts in which it was drawn. Where only some of a long note changed, the other
// parts stay as they are.

export interface Part {
  /** As written. */
  source: string;
  blocks: readonly ChildNode[];
}

/** The parts for `sources`, in order: those of before where there are any, else new ones. */
export function updatedParts(
  before: readonly Part[],
  sources: readonly string[],
  draw: (at: number) => readonly ChildNode[],
): Part[] {
  let next = 0;
  return sources.map((source, at) => {
    const same = before.findIndex((part, index) => index >= next && part.source === source);
    if (same === -1) return { source, blocks: draw(at) };
    next = same + 1;
    return before[same]!;
  });
}

/** Puts the parts into `mount`, behind `first`. What stands in its place already is not touched. */
export function placeParts(mount: Element, parts: readonly Part[], first: Element | null): void {
  const blocks = new Set(parts.flatMap((part) => part.blocks));
  for (const child of [...mount.childNodes]) {
    if (child !== first && !blocks.has(child)) child.remove();
  }
  let next = first ? first.nextSibling : mount.firstChild;
  for (const block of blocks) {
    if (block === next) next = next.nextSibling;
    else mount.insertBefore(block, next);
  }
}
