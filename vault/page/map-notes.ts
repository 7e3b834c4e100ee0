import { getOrvane } from '#base/page/orvane-bridge.ts';

/** Paths of the notes that are maps of others; none when the vault cannot tell. */
export async function findMapNotes(): Promise<string[]> {
  try {
    const maps = await getOrvane()?.vault?.scanMOCs?.();
    return maps?.map(({ path }) => path) ?? [];
  } catch {
    return [];
  }
}
