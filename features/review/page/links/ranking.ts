// The links proposed for each note, the nearest notes first.

import type { WovenNote } from '#features/ingest/page/links/weave.ts';
import { wikilinkKey } from '#vault/common/links/wikilinks.ts';
import {
  buildTitleLookup,
  findIndexEntry,
  type NoteIndexManifest,
} from '#vault/common/note-index/model.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';

export interface FoundNote {
  path: string;
  score: number;
}

export interface LinkTarget {
  title: string;
  /** Null for a name that leads nowhere yet. */
  path: string | null;
  reason: string;
  /** Compared with the best candidate, from 0 to 1. */
  score: number | null;
}

export interface RankedNote {
  path: string;
  title: string;
  degree: number;
  targets: LinkTarget[];
}

/** `found` holds what the search gave for the title of each note. */
export function rankLinks(
  notes: readonly WovenNote[],
  found: ReadonlyMap<string, readonly FoundNote[]>,
  manifest: NoteIndexManifest,
): RankedNote[] {
  const lookup = buildTitleLookup(manifest);
  return notes.map(({ path, title, degree, links }) => {
    const hits = (found.get(title) ?? []).filter((hit) => hit.path !== path);
    const best = Math.max(0, ...hits.map(({ score }) => score));
    const targets = links.map((link): LinkTarget => {
      const key = wikilinkKey(link.title);
      const hit = hits.find((hit) => wikilinkKey(noteBaseName(hit.path)) === key);
      return {
        title: link.title,
        path: hit?.path ?? findIndexEntry(manifest, link.title, lookup)?.path ?? null,
        reason: link.reason?.trim() ?? '',
        score: hit && best > 0 ? Math.min(1, hit.score / best) : null,
      };
    });
    targets.sort((one, other) => (other.score ?? -1) - (one.score ?? -1));
    return { path, title, degree, targets };
  });
}

export type ScoreLevel = 'high' | 'mid' | 'low';

export function scoreLevel(score: number): ScoreLevel {
  if (score >= 2 / 3) return 'high';
  return score >= 1 / 3 ? 'mid' : 'low';
}
