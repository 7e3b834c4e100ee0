// Decisions that people noted down, with what became of them.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import {
  type DecisionFacts,
  isDecisionEntry,
  readDecisionFacts,
} from '../common/decision-notes.ts';
import type { NoteIndexEntry } from '../common/note-index/entry.ts';

export interface DecisionSummary extends DecisionFacts {
  path: string;
  title: string;
  reviewOn?: string | undefined;
}

const LISTED = 24;

/** Those changed last, newest first. One that cannot be read is still open. */
export async function listRecentDecisions(
  entries: readonly NoteIndexEntry[],
): Promise<DecisionSummary[]> {
  const read = getOrvane()?.vault?.readSafe;
  const recent = entries
    .filter(isDecisionEntry)
    .sort((a, b) => b.mtime - a.mtime)
    .slice(0, LISTED);
  return Promise.all(
    recent.map(async ({ path, title, review }) => {
      const text = await read?.(path).catch(() => null);
      return { path, title: title || path, reviewOn: review, ...readDecisionFacts(text ?? '') };
    }),
  );
}
