// Stands in for `features/graph/page/sync/kept-universe.ts` on a published site: its universe is small
// enough to be planned anew, and a visitor's computer is not ours to fill.

export async function readKept(): Promise<undefined> {}

export async function readKeptText(): Promise<undefined> {}

export async function writeKept(): Promise<void> {}

export async function forgetKept(): Promise<void> {}
