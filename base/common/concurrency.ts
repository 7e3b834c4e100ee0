// Many tasks, a few at a time.

/** The results stand in the order of the items, whichever was done first. */
export async function mapWithConcurrency<Item, Result>(
  items: readonly Item[],
  limit: number,
  task: (item: Item, index: number) => Promise<Result>,
): Promise<Result[]> {
  const results = new Array<Result>(items.length);
  const waiting = items.entries(); // shared: each worker takes the next one
  async function work(): Promise<void> {
    for (const [index, item] of waiting) results[index] = await task(item, index);
  }
  await Promise.all(Array.from({ length: Math.min(limit, items.length) }, work));
  return results;
}
