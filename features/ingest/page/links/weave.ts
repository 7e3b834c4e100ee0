// Links for the notes that have the fewest. Nothing is written: they are proposed first.

import {
  buildBacklinkMap,
  buildTitleLookup,
  findIndexEntry,
  type NoteIndexManifest,
} from '#vault/common/note-index/model.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { isInfrastructureFolderPath } from '#vault/common/structure/system-notes.ts';
import { type LinkSuggestion, newLinkSuggestions } from './connections.ts';
import { type LinkDeps, suggestLinksForNote } from './suggest.ts';

export interface WeaveChoices {
  /** From 1 to 40. */
  maxNotes?: number;
  /** Only these notes are looked at. */
  onlyPaths?: readonly string[] | undefined;
}

export interface WeaveBatch {
  /** The least linked first, then the oldest. */
  batch: { path: string; title: string; degree: number }[];
  /** There are more that few notes are linked with. */
  truncated: boolean;
}

export interface WovenNote {
  path: string;
  title: string;
  /** How many notes it is linked with. */
  degree: number;
  links: LinkSuggestion[];
}

export const WEAVE_NOTES = 12;
const MOST_NOTES = 40;
const MOST_LINKS = 3;
const UNDERLINKED_DEGREE = 2;
const AUTOGEN_MARKER = '<!-- orvane-autogen';

export function selectLowDegreeBatch(
  manifest: NoteIndexManifest,
  { maxNotes = WEAVE_NOTES, onlyPaths }: WeaveChoices = {},
  backlinks = buildBacklinkMap(manifest),
): WeaveBatch {
  const lookup = buildTitleLookup(manifest);
  const wanted = onlyPaths && new Set(onlyPaths);
  const eligible = Object.values(manifest.entries).flatMap((note) => {
    const { path, title, links, mtime } = note;
    if (!path.endsWith('.md') || isHidden(path) || wanted?.has(path) === false) return [];
    const targets = new Set(links.map((link) => findIndexEntry(manifest, link, lookup)?.path));
    targets.delete(undefined);
    targets.delete(path);
    const degree = (backlinks.get(path)?.length ?? 0) + targets.size;
    return degree <= UNDERLINKED_DEGREE ? [{ path, title, degree, mtime }] : [];
  });
  eligible.sort(
    (one, other) =>
      one.degree - other.degree || one.mtime - other.mtime || one.path.localeCompare(other.path),
  );
  const most = Math.min(MOST_NOTES, Math.max(1, Math.floor(maxNotes) || WEAVE_NOTES));
  const batch = eligible.slice(0, most).map(({ path, title, degree }) => ({ path, title, degree }));
  return { batch, truncated: eligible.length > most };
}

/** One note and one model call after the other, until `shouldStop` says so. */
export async function suggestWeaveLinks(
  manifest: NoteIndexManifest,
  { readNote, ...deps }: LinkDeps & { readNote(path: string): Promise<string | null> },
  { shouldStop, ...choices }: WeaveChoices & { shouldStop?(): boolean } = {},
) {
  const backlinks = buildBacklinkMap(manifest);
  const lookup = buildTitleLookup(manifest);
  const { batch, truncated } = selectLowDegreeBatch(manifest, choices, backlinks);
  const suggestions: WovenNote[] = [];
  let processed = 0;
  let stopped = false;
  for (const { path, title, degree } of batch) {
    stopped = shouldStop?.() === true;
    if (stopped) break;
    processed++;
    const content = await readNote(path).catch(() => null);
    if (content === null || content.includes(AUTOGEN_MARKER)) continue;
    const found = await suggestLinksForNote({ path, title, content }, deps, { max: MOST_LINKS });
    const links = newLinkSuggestions(content, found).filter((link) => {
      const target = findIndexEntry(manifest, link.title, lookup)?.path;
      if (target === undefined) return true;
      return target !== path && !isHidden(target) && !backlinks.get(path)?.includes(target);
    });
    if (links.length > 0) suggestions.push({ path, title, degree, links });
  }
  return { suggestions, selected: batch.length, processed, truncated, stopped };
}

function isHidden(path: string): boolean {
  return baseName(path).startsWith('_') || isInfrastructureFolderPath(path);
}
