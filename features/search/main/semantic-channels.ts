// The index of meanings, for pages and for the search of notes.

import { recordOf } from '#base/common/records.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { onSettingsSaved } from '#base/main/settings/settings.ts';
import { getCatalogue } from '#vault/main/catalogue/catalogue.ts';
import { createVisibleNotes } from '#vault/main/catalogue/visible.ts';
import { handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import type { IsPathIgnored } from '#vault/main/universe/ignore-filters.ts';
import { resolveModel } from './embed/models.ts';
import { gateAutomaticIndexing } from './semantic/idle.ts';
import { neighboursOf, searchByMeaning, semanticStatus } from './semantic/query.ts';
import { enqueue } from './semantic/runtime.ts';
import { createSemanticIndex } from './semantic/semantic-index.ts';
import { isSemanticEnabled } from './semantic/switches.ts';
import { setSemanticProvider } from './semantic-provider.ts';

const DEFAULT_HITS = 5;
/**
 * Bounds what a page may ask for. With no usable number the default holds: hitCount turns
 * undefined, 'abc' and 0 into 5, -3 into 1, 7.9 into 7 and 1000 into 50.
 */
const MOST_HITS = 50;
const DISABLED = { ok: false, reason: 'disabled' } as const;

export function registerSemanticHandlers(vaultRoot: string, isPathIgnored: IsPathIgnored): void {
  const visibleIn = createVisibleNotes(isPathIgnored);
  const notes = createSemanticIndex({
    vaultRoot,
    async listNotes() {
      const visible = await visibleIn(await getCatalogue(vaultRoot).refresh());
      // Links are left out, and modification times become whole milliseconds.
      return visible
        .filter(({ isLink }) => !isLink)
        .map(({ path, mtime }) => [path, Math.round(mtime)] as const);
    },
  });

  let version = 0;
  // Work takes its turn in the shared queue. The version rises when it ends, even by failing, so
  // answers kept under the former number no longer count.
  const changing = <Result>(work: () => Promise<Result>) =>
    enqueue(() => work().finally(() => version++));
  onSettingsSaved(() => version++); // it may have been switched on

  setSemanticProvider({
    // A getter, since a plain property would keep the number it had at registration.
    get version() {
      return version;
    },
    async searchVaultVectors(query, count) {
      if (!(await isSemanticEnabled())) return [];
      // Without withMemories, memories of the day stay out and the hits are notes alone.
      const hits = await searchByMeaning(notes, query, { count: hitCount(Math.round(count)) });
      return hits.map(({ path, score }) => ({ path, score }));
    },
  });

  handleRegisteredWrite('semantic:rebuild', async (_event, options) => {
    if (!(await isSemanticEnabled())) return DISABLED;
    // Nothing but a literal true forces; 'true' or 1 does not.
    return changing(() => notes.rebuild(recordOf(options).force === true));
  });
  handleRegisteredWrite('semantic:index', async (_event, paths) => {
    if (!(await isSemanticEnabled())) return DISABLED;
    // On a machine that indexes only when idle this may take 90 seconds, which inside the queue
    // would hold up all other changes.
    if (resolveModel()) await gateAutomaticIndexing(); // before its turn: a rebuild may come first
    // Anything but an array means no list at all; the entries of an array go on unchecked.
    return changing(() => notes.update(Array.isArray(paths) ? paths : undefined));
  });
  // Searches do not queue, so they answer from the present index while a change is under way. When
  // switched off they give an empty list, where the writes give a reason.
  handleTrusted('semantic:search', async (_event, query, count, withMemories) =>
    (await isSemanticEnabled())
      ? searchByMeaning(notes, query, {
          count: hitCount(count),
          withMemories: withMemories === true,
        })
      : [],
  );
  handleTrusted('semantic:neighbors', async (_event, path, count) =>
    (await isSemanticEnabled()) ? neighboursOf(notes, path, hitCount(count)) : [],
  );
  handleTrusted('semantic:status', async () => semanticStatus(notes, await isSemanticEnabled()));
}

function hitCount(wanted: unknown): number {
  return Math.min(Math.max(Math.floor(Number(wanted) || DEFAULT_HITS), 1), MOST_HITS);
}
