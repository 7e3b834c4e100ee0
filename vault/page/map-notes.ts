import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { MapOfContent } from '#contract/channels/vault-scans.ts';

/** Notes that are maps of others; none when the vault cannot tell. */
export async function readMapsOfContent(): Promise<readonly MapOfContent[]> {
  return (
    (await getOrvane()
      ?.vault?.scanMOCs?.()
      .catch(() => null)) ?? []
  );
}

/** Their paths. */
export async function findMapNotes(): Promise<string[]> {
  return (await readMapsOfContent()).map(({ path }) => path);
}
