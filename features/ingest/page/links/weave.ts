// Links for the notes that have the fewest. Nothing is written: they are proposed first.

import type { FollowedLinks } from '#vault/common/note-index/followed-links.ts';
import { findIndexEntry, type NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { isInfrastructureFolderPath } from '#vault/common/structure/system-notes.ts';
import { indexLinks } from '#vault/page/note-index/index-links.ts';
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

export async function selectLowDegreeBatch(
  manifest: NoteIndexManifest,
  choices: WeaveChoices = {},
): Promise<WeaveBatch> {
  return pickBatch(manifest, choices, await indexLinks(manifest));
}

function pickBatch(
  manifest: NoteIndexManifest,
  { maxNotes = WEAVE_NOTES, onlyPaths }: WeaveChoices,
  { targets, sources }: FollowedLinks,
): WeaveBatch {
  const wanted = onlyPaths && new Set(onlyPaths);
  const eligible = Object.values(manifest.entries).flatMap(({ path, title, mtime }) => {
    const degree = (sources.get(path)?.size ?? 0) + (targets.get(path)?.size ?? 0);
    if (degree > UNDERLINKED_DEGREE || wanted?.has(path) === false) return [];
    return path.endsWith('.md') && !isHidden(path) ? [{ path, title, degree, mtime }] : [];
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
  const links = await indexLinks(manifest);
  const { batch, truncated } = pickBatch(manifest, choices, links);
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
    const proposed = newLinkSuggestions(content, found).filter((link) => {
      const target = findIndexEntry(manifest, link.title, links.lookup)?.path;
      if (target === undefined) return true;
      return target !== path && !isHidden(target) && !links.sources.get(path)?.has(target);
    });
    if (proposed.length > 0) suggestions.push({ path, title, degree, links: proposed });
  }
  return { suggestions, selected: batch.length, processed, truncated, stopped };
}

function isHidden(path: string): boolean {
  return baseName(path).startsWith('_') || isInfrastructureFolderPath(path);
}
