// The plain search as pages ask for it, and with it all other channels of the search.

import { isRecord } from '#base/common/records.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { IsPathIgnored } from '#vault/main/universe/ignore-filters.ts';
import type { SearchScope } from '../common/types.ts';
import { registerFicheHandlers } from './fiche-channels.ts';
import { registerVaultSearchHandler } from './search-channels.ts';

const USUAL_HITS = 5;
/** Each carries the beginning of its note. */
const MOST_HITS = 1000;
/** As many as a list shows below what is called so. */
const MOST_FOUND = 8;
const LONGEST_TYPED = 500;

export function registerVaultCognitionHandlers(
  vaultRoot: string,
  isPathIgnored: IsPathIgnored,
): void {
  registerFicheHandlers(vaultRoot);
  const search = registerVaultSearchHandler(vaultRoot, isPathIgnored);

  handleTyped('vault:queryContext', async (_event, question, topK, scope) => {
    if (typeof question !== 'string' || question === '') return [];
    const wanted = Math.floor(Number(topK));
    const most = wanted >= 1 ? Math.min(wanted, MOST_HITS) : USUAL_HITS;
    return search.findWords(question, most, scopeOf(scope));
  });

  handleTyped('vault:findTyped', async (_event, typed) => {
    if (typeof typed !== 'string') return [];
    return search.findTyped(typed.slice(0, LONGEST_TYPED), MOST_FOUND);
  });
}

function scopeOf(value: unknown): SearchScope | undefined {
  if (!isRecord(value)) return undefined;
  const [within, outside] = [value.within, value.outside].map((folders) =>
    Array.isArray(folders) ? folders.filter((folder) => typeof folder === 'string') : undefined,
  );
  return { ...(within && { within }), ...(outside && { outside }) };
}
