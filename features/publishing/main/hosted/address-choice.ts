// Under which address a new site can stand, without taking the place of another one.

import { SLUG_FALLBACK, slugCandidates } from '../../common/site-slug.ts';
import { checkSlug, listSites, type PublishApiClient } from './api.ts';
import { PublishError } from './publish-error.ts';
import { isSlugKnownLocally } from './state.ts';

const CANDIDATES = 20;

/** The first free address that resembles `base`. */
export async function proposeSlug(client: PublishApiClient, base: string): Promise<string> {
  const isFree = createFreeCheck(client);
  for (const name of new Set([base, SLUG_FALLBACK])) {
    let reservedInTurn = 0;
    for (const slug of slugCandidates(name, CANDIDATES)) {
      const { available, reason, yours } = await checkSlug(client, slug);
      if (available && (!yours || (await isFree(slug)))) return slug;
      if (available) continue;
      reservedInTurn = reason === 'reserved' ? reservedInTurn + 1 : 0;
      if (reservedInTurn === 2) break; // the name is reserved, with all its numbers
    }
    if (reservedInTurn < 2) break;
  }
  throw new PublishError('slug-taken');
}

/** Throws why the address that the user chose cannot be had. */
export async function checkChosenSlug(client: PublishApiClient, slug: string): Promise<void> {
  const { available, reason, yours } = await checkSlug(client, slug);
  if (available && (!yours || (await createFreeCheck(client)(slug)))) return;
  if (reason === 'reserved') throw new PublishError('slug-reserved');
  throw new PublishError(reason === 'invalid' ? 'invalid-slug' : 'slug-taken');
}

/** Whether no site of the user stands at an address of theirs. When nobody can tell, one may. */
function createFreeCheck(client: PublishApiClient) {
  let listed: Promise<string[] | null> | undefined;
  return async (slug: string): Promise<boolean> => {
    if (isSlugKnownLocally(slug)) return false;
    listed ??= listSites(client).then(
      ({ sites }) => sites.map((site) => site.slug),
      () => null,
    );
    const taken = await listed;
    return taken !== null && !taken.includes(slug);
  };
}
