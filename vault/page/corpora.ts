// The sources that the library holds: each is a folder below the one of its kind.

import { currentLocale } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { type CorpusKind, getVaultConventions } from './conventions.ts';

export interface CorpusEntry {
  name: string;
  /** Vault path. */
  folder: string;
  kind: CorpusKind;
}

/** By name. Empty when the vault has no folder for this kind, or it cannot be listed. */
export async function listCorpora(kind: CorpusKind): Promise<CorpusEntry[]> {
  const list = getOrvane()?.vault?.listNotes;
  const home = (await getVaultConventions()).corpusFolders[kind];
  if (!list || !home) return [];
  const entries = await list(home).catch(() => []);
  return entries
    .filter(({ isDir, name }) => isDir && !name.startsWith('.'))
    .map(({ name, path }) => ({ name, folder: path, kind }))
    .sort((a, b) => a.name.localeCompare(b.name, currentLocale()));
}
