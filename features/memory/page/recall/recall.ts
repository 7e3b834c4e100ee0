// What Kivo is reminded of before it answers: decisions, preferences and open questions that have to
// do with what is asked. Whatever cannot be read counts as forgotten.

import { isRecord, recordOf } from '#base/common/records.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import type { TensionRecord } from '#vault/common/tensions.ts';
import { EPISODE_STORES, type EpisodeEvent, type EpisodeStore } from '../../common/episodes.ts';
import { readMemoryEpisodes } from '../client.ts';
import { type Remembered, recallBlock, recallLines } from './lines.ts';

const BUDGET_CHARS = 1200;
const READ_EVENTS = 100;
const READ_TENSIONS = 200;
/** Days on which a tension was shown and left open. */
const DEMOTE_AFTER_DAYS = 2;

export interface RecallBlock {
  /** Null when nothing has to do with the question. */
  block: string | null;
  /** Open tensions that the user has passed over, as "a::b". */
  demotedTensionKeys: ReadonlySet<string>;
}

/**
 * Null when there is nothing to say at all. Never rejects. `conversation` is the title of the one in
 * view, which is saved already: it must not be reminded of itself.
 */
export async function buildMemoryRecallBlock(
  question: string,
  { conversation, budget = BUDGET_CHARS }: { conversation?: string; budget?: number } = {},
): Promise<RecallBlock | null> {
  if (!getOrvane()) return null;
  const stored = await readRemembered();
  const chats = stored.chats.filter(({ title }) => title !== conversation);
  const memory = { ...stored, chats };
  const block = recallBlock(recallLines(question, memory), budget);
  const picks = recordOf(readStoredJson<unknown>('RESURFACE_RECENT_PICKS', {}));
  const demotedTensionKeys = demotedTensions(memory, Object.values(picks));
  return block || demotedTensionKeys.size > 0 ? { block, demotedTensionKeys } : null;
}

/** `days` are the items that each day's ritual has shown. */
export function demotedTensions(
  { tensions, refusals }: Pick<Remembered, 'tensions' | 'refusals'>,
  days: readonly unknown[],
): Set<string> {
  const shown = days.map((items) => new Set(Array.isArray(items) ? items : []));
  const refused = new Set(refusals.map(({ ref }) => ref));
  const open = tensions.filter(({ resolved }) => !resolved).map(({ a, b }) => `${a}::${b}`);
  return new Set(
    open.filter(
      (key) =>
        refused.has(key) || shown.filter((items) => items.has(key)).length >= DEMOTE_AFTER_DAYS,
    ),
  );
}

async function readRemembered(): Promise<Remembered> {
  const { identity, card, kivoChats } = getOrvane() ?? {};
  const [profile, routines, chats, ...events] = await Promise.all([
    orNothing(identity?.read?.()),
    orNothing(card?.read?.()),
    orNothing(kivoChats?.list?.()),
    ...EPISODE_STORES.map((store) => readMemoryEpisodes(store, READ_EVENTS)),
  ]);
  const stores = Object.fromEntries(EPISODE_STORES.map((store, index) => [store, events[index]]));
  return {
    ...(stores as Record<EpisodeStore, EpisodeEvent[]>),
    tensions: readTensions(),
    refusedLines: profile?.file?.meta.rejected ?? [],
    refusedRoutines: routines?.rejected ?? [],
    chats: chats?.ok ? chats.chats : [],
  };
}

function readTensions(): TensionRecord[] {
  const stored = readStoredJson<unknown>('CONTRADICTIONS_FOUND', []);
  if (!Array.isArray(stored)) return [];
  return stored.slice(0, READ_TENSIONS).flatMap((record) => {
    if (!isRecord(record)) return [];
    const { a, b, reason, detectedAt, resolved } = record as Partial<TensionRecord>;
    if (typeof a !== 'string' || typeof b !== 'string') return [];
    return [
      { a, b, reason: reason ?? '', detectedAt: detectedAt ?? 0, resolved: resolved === true },
    ];
  });
}

async function orNothing<Answer>(asked: Promise<Answer> | undefined): Promise<Answer | undefined> {
  try {
    return await asked;
  } catch {
    return undefined;
  }
}
