// What a source gave, as the notes say in which its ingest keeps its state.

import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord, listOf, recordOf } from '#base/common/records.ts';

export interface ChapterReport {
  index: number;
  title: string;
  planned: number;
  delivered: number;
  percent: number;
}

export interface IngestReport {
  sourceTitle: string;
  chapters: ChapterReport[];
  /** Over all chapters. */
  planned: number;
  delivered: number;
}

/** Null for a note that holds no such state, or one without chapters. */
export function parseIngestReport(text: string | null): IngestReport | null {
  const body = /```orvane-ingest\n([\s\S]*?)\n```/.exec(text ?? '')?.[1];
  const { plan: stored, notes } = parseRecord(body) ?? {};
  const plan = recordOf(stored);
  const written = listOf(notes)
    .filter(isRecord)
    .filter(({ state }) => state === 'created' || state === 'reused');
  const delivered = new Set(written.map(({ conceptId }) => String(conceptId)));
  const titles = new Map<number, string>();
  for (const item of listOf(plan.evidence).filter(isRecord)) {
    const { chunkIndex, chunkTitle } = isRecord(item.claim) ? item.claim : item;
    if (typeof chunkIndex !== 'number' || typeof chunkTitle !== 'string') continue;
    if (!titles.has(chunkIndex)) titles.set(chunkIndex, chunkTitle);
  }
  const counts = new Map<number, { planned: number; delivered: number }>();
  for (const { id, chapters } of listOf(plan.concepts).filter(isRecord)) {
    for (const index of listOf(chapters).filter((chapter) => Number.isInteger(chapter))) {
      const count = counts.get(index as number) ?? { planned: 0, delivered: 0 };
      count.planned++;
      if (delivered.has(String(id))) count.delivered++;
      counts.set(index as number, count);
    }
  }
  if (counts.size === 0) return null;
  const chapters = [...counts]
    .sort(([a], [b]) => a - b)
    .map(([index, count]) => ({
      index,
      title: titles.get(index) ?? '',
      ...count,
      percent: Math.round((100 * count.delivered) / count.planned),
    }));
  const sum = (of: 'planned' | 'delivered') =>
    chapters.reduce((total, chapter) => total + chapter[of], 0);
  const sourceTitle = typeof plan.sourceTitle === 'string' ? plan.sourceTitle : '';
  return { sourceTitle, chapters, planned: sum('planned'), delivered: sum('delivered') };
}

/** Whether a file of this name keeps such a state. */
export function isIngestStateName(name: string): boolean {
  return /^_ingest-[0-9a-f]{16}\.md$/i.test(name);
}
