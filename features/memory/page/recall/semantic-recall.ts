// Passages that are close to a question by their meaning.

import { oneLine } from '#base/common/prose/cuts.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { SemanticHit } from '#contract/channels/semantic.ts';
import { SAME_MEANING_MIN_SCORE, semanticSearchMemories } from '#features/search/page/semantic.ts';
import { frontmatterBody } from '#vault/common/header/frontmatter.ts';

const SNIPPET_CHARS = 400;

export interface Recollection {
  path: string;
  /** The path itself where there is no text. */
  snippet: string;
  score: number;
  /** Remembered of the day, and not a note. */
  source?: 'hot';
}

/** Notes that say something else are left out. Null when the index of meanings cannot be asked. */
export async function semanticRecall(query: string, count = 8): Promise<Recollection[] | null> {
  const hits = await semanticSearchMemories(query, count);
  if (!hits) return null;
  const recollections: Recollection[] = [];
  for (const hit of hits) {
    const isClose = hit.source === 'hot' || hit.score >= SAME_MEANING_MIN_SCORE;
    if (isClose) recollections.push(await recollectionOf(hit)); // one note at a time
  }
  return recollections;
}

async function recollectionOf({ path, score, source, text }: SemanticHit): Promise<Recollection> {
  if (source === 'hot') return { path, snippet: text ?? '', score, source };
  const note = await getOrvane()
    ?.vault?.readSafe?.(path)
    .catch(() => '');
  const snippet = oneLine(frontmatterBody(note ?? '')).slice(0, SNIPPET_CHARS);
  return { path, snippet: snippet || path, score };
}
