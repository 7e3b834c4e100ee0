// A rendered note as the parts in which it was drawn. Where only some of a long note changed, the other
// parts stay as they are.

export interface Part {
  /** As written. */
  source: string;
  blocks: readonly ChildNode[];
}

/** The parts for `sources`: at both ends those of before, between them new ones. */
export function updatedParts(
  before: readonly Part[],
  sources: readonly string[],
  draw: (at: number) => readonly ChildNode[],
): Part[] {
  const most = Math.min(before.length, sources.length);
  let start = 0;
  while (start < most && before[start]!.source === sources[start]) start++;
  let end = 0;
  while (end < most - start && before.at(-1 - end)!.source === sources.at(-1 - end)) end++;
  const drawn = sources
    .slice(start, sources.length - end)
    .map((source, at) => ({ source, blocks: draw(start + at) }));
  return [...before.slice(0, start), ...drawn, ...before.slice(before.length - end)];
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
