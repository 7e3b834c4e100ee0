// What Kivo is reminded of before it answers: decisions, preferences and open questions that have to
// do with what is asked. Whatever cannot be read counts as forgotten.

import { recordOf } from '#base/common/records.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { demotedTensionKeys, isOpenTension, tensionKey } from '#vault/common/tensions.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { EPISODE_STORES, type EpisodeEvent, type EpisodeStore } from '../../common/episodes.ts';
import { readMemoryEpisodes } from '../client.ts';
import { type Remembered, recallBlock, recallLines } from './lines.ts';

const BUDGET_CHARS = 1200;
const READ_EVENTS = 100;
const READ_TENSIONS = 200;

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
  const demoted = demotedTensions(memory, picks);
  return block || demoted.size > 0 ? { block, demotedTensionKeys: demoted } : null;
}

/** `picks` is what the ritual has shown on each day. */
export function demotedTensions(
  { tensions, refusals }: Pick<Remembered, 'tensions' | 'refusals'>,
  picks: Readonly<Record<string, unknown>>,
): Set<string> {
  const refused = new Set(refusals.map(({ ref }) => ref));
  const open = tensions.filter(isOpenTension).map(tensionKey);
  const demoted = demotedTensionKeys(picks, new Set(open));
  return new Set(open.filter((key) => refused.has(key) || demoted.has(key)));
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
    tensions: readContradictionList().slice(0, READ_TENSIONS),
    refusedLines: profile?.file?.meta.rejected ?? [],
    refusedRoutines: routines?.rejected ?? [],
    chats: chats?.ok ? chats.chats : [],
  };
}

async function orNothing<Answer>(asked: Promise<Answer> | undefined): Promise<Answer | undefined> {
  try {
    return await asked;
  } catch {
    return undefined;
  }
}
