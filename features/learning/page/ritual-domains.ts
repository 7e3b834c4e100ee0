// The folders that the ritual can put first or leave out.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { getActiveUniverseId } from '#base/page/storage/index.ts';
import { topFolder } from '../common/resurface/cards.ts';

const KNOWN_DAYS = 60;

let known: { universe: string; folders: Promise<string[]> } | undefined;

/** Asked once for each universe. Empty when nobody knows. */
export function listRitualDomains(): Promise<string[]> {
  const universe = getActiveUniverseId();
  if (known?.universe !== universe) known = { universe, folders: askFolders() };
  return known.folders;
}

async function askFolders(): Promise<string[]> {
  const found = await getOrvane()
    ?.vault?.domainActivity?.(KNOWN_DAYS)
    .catch(() => null);
  const folders = (found?.domains ?? [])
    .map(({ domain }) => domain)
    .filter((domain) => domain && !domain.startsWith('.'))
    .flatMap((domain) => [topFolder(domain), domain]);
  return [...new Set(folders)].sort((a, b) => a.localeCompare(b));
}
