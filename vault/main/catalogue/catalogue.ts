// The one list of the vault's files, with time, header and links of every note: whoever needs to
// know what the vault holds asks here instead of reading it.

import { createPacer } from '#base/main/slices.ts';
import { createTurns } from '#base/main/turns.ts';
import { askVaultWorker, CATALOGUE, readFactsOf, stopVaultWorker } from '../threads.ts';
import { type CataloguedNote, NO_FACTS } from './catalogued-note.ts';
import type { FoundColumns } from './listing.ts';
import { splitPaths } from './paths-list.ts';
import { readCatalogueStore, writeCatalogueStore } from './store.ts';

/** Never changes: a later look gives a new one. Its lists are shared, so copy before you sort. */
export interface VaultListing {
  /** In the order of the folders. Only hidden entries, `node_modules` and `dist` are left out. */
  readonly notes: readonly CataloguedNote[];
  /** Every regular file that is no note. */
  readonly files: readonly string[];
  /** Folders that could not be read and show what they held before; '' is the vault itself. */
  readonly unlistable: readonly string[];
}

type Progress = (done: number, total: number) => void;

export interface Catalogue {
  /** As the vault was at the last look; empty before the first. */
  readonly listing: VaultListing;
  /** Looks at the disk and reads the notes that changed; tells how many of them have been read. */
  refresh(onProgress?: Progress): Promise<VaultListing>;
  /** A short look, which misses old notes that are written where they lie. */
  seemsUnchanged(): Promise<boolean>;
  /** Keeps what is known for the next start. */
  close(): Promise<void>;
}

const catalogues = new Map<string, Catalogue>();

/** The same one for all who name the vault alike. */
export function getCatalogue(root: string): Catalogue {
  const catalogue = catalogues.get(root) ?? createCatalogue(root);
  catalogues.set(root, catalogue);
  return catalogue;
}

/** Keeps what is known for the next start, and ends the worker. */
export async function closeCatalogues(): Promise<void> {
  const open = [...catalogues.values()];
  catalogues.clear();
  await Promise.all(open.map((catalogue) => catalogue.close()));
  await stopVaultWorker();
}

/** After a kill, at most this many notes are read again. */
const MOST_UNSAVED = 200;
/** Two writes so close together may leave the same time behind. */
const TIME_GRAIN_MS = 50;

function createCatalogue(root: string): Catalogue {
  let listing: VaultListing | undefined;
  /** False after a look that failed half-way: the next one must not build on it. */
  let isComplete = false;
  /** To be read again at the next look, whatever their time says. */
  let doubtful = new Set<string>();
  let unsaved = 0;
  let saved = Promise.resolve();
  const progress = new Set<Progress>();

  const look = createTurns(async () => {
    const remembered = listing?.notes ?? readCatalogueStore(root); // while the worker looks
    const found = await askVaultWorker(CATALOGUE, 'list', [
      root,
      isComplete && doubtful.size === 0,
    ]);
    if (found === null) return listing ?? NOTHING;
    isComplete = false;

    const known = await remembered;
    const { notes, stale } = await compareNotes(found, known, doubtful);
    doubtful = await readNotes(notes, stale);
    for (const { path, mtime } of stale.map((place) => notes[place]!)) {
      const isFresh = mtime > found.since - TIME_GRAIN_MS && mtime < Date.now() + TIME_GRAIN_MS;
      if (isFresh) doubtful.add(path);
    }
    const files = splitPaths(found.files);
    const { unlistable } = found;
    if (unlistable.length > 0) {
      // A cloud folder may close for a moment: what it held is not gone.
      const wasInside = (path: string) =>
        unlistable.some((folder) => folder === '' || path.startsWith(`${folder}/`));
      notes.push(...known.filter(({ path }) => wasInside(path)));
      files.push(...(listing?.files ?? []).filter(wasInside));
    }
    listing = { notes, files, unlistable };
    isComplete = true;
    unsaved += stale.length;
    if (unsaved >= MOST_UNSAVED) save(notes);
    return listing;
  });

  /** Fills in the facts of the notes at these places; gives the paths that could not be read. */
  async function readNotes(
    notes: CataloguedNote[],
    places: readonly number[],
  ): Promise<Set<string>> {
    const unread = new Set<string>();
    const paths = places.map((place) => notes[place]!.path);
    let done = 0;
    for await (const { bytes, lengths, unread: missed } of readFactsOf(root, paths)) {
      for (const place of missed) unread.add(paths[done + place]!);
      let to = 0;
      for (const length of lengths) {
        const place = places[done++]!;
        const from = to;
        to += length;
        notes[place] = { ...notes[place]!, facts: { bytes, from, to } };
      }
      for (const listener of progress) listener(done, places.length);
    }
    return unread;
  }

  function save(notes: readonly CataloguedNote[]): void {
    unsaved = 0;
    saved = saved.then(() => writeCatalogueStore(root, notes));
  }

  return {
    get listing() {
      return listing ?? NOTHING;
    },
    async refresh(onProgress) {
      if (!onProgress) return look();
      progress.add(onProgress);
      try {
        return await look();
      } finally {
        progress.delete(onProgress);
      }
    },
    seemsUnchanged: () => askVaultWorker(CATALOGUE, 'isStill', [root]),
    async close() {
      if (listing && unsaved > 0) save(listing.notes);
      await saved;
    },
  };
}

const NOTHING: VaultListing = { notes: [], files: [], unlistable: [] };

/** The notes found, with what is known of them, and the places of those to be read. */
async function compareNotes(
  { notes: paths, mtimes, sizes, links }: FoundColumns,
  before: readonly CataloguedNote[],
  doubtful: ReadonlySet<string>,
): Promise<{ notes: CataloguedNote[]; stale: number[] }> {
  const pacer = createPacer();
  const known = new Map(before.map((note) => [note.path, note]));
  const notes: CataloguedNote[] = [];
  const stale: number[] = [];
  for (const [index, path] of splitPaths(paths).entries()) {
    const [mtime, size, isLink] = [mtimes[index]!, sizes[index]!, links[index] === 1];
    const old = known.get(path);
    const isSame = old?.mtime === mtime && old.size === size && old.isLink === isLink;
    if (old && (mtime === -1 || (isSame && !doubtful.has(path)))) {
      notes.push(old);
    } else if (mtime !== -1) {
      stale.push(notes.length);
      notes.push({ path, mtime, size, isLink, facts: NO_FACTS });
    }
    if (pacer.isDue()) await pacer.rest();
  }
  return { notes, stale };
}
