// What pages remember for the assistant, and what they recall. Nothing here rejects: a lost memory is
// a pity, never a fault of what the user was doing.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { stripIpcErrorPrefix } from '#contract/error-codes.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import {
  clampEpisodeEvent,
  type EpisodeEvent,
  type EpisodeStore,
  MEMORY_DIR,
} from '../common/episodes.ts';

type Details<Field extends keyof EpisodeEvent> = Partial<Pick<EpisodeEvent, Field>>;
type Source = EpisodeEvent['source'];

/** True once it is stored, as are all that record something. */
async function appendMemoryEpisode(
  store: EpisodeStore,
  event: Omit<EpisodeEvent, 'v' | 'ts'> & { ts?: number },
): Promise<boolean> {
  if (event.text.trim() === '') return false;
  const { memory } = getOrvane() ?? {};
  const payload = { store, event: { v: 1, ts: Date.now(), ...event } } as const;
  return isDone(memory?.append?.(payload, contextOf('episodes')));
}

/** What the user decided, in their own words. */
export function recordDecisionEpisode(
  text: string,
  details: Details<'reason' | 'ref' | 'alternatives' | 'confidence' | 'supersedes'> = {},
): Promise<boolean> {
  return appendMemoryEpisode('decisions', { text, source: 'chat', ...details });
}

export function recordCorrectionEpisode(
  text: string,
  agent: NonNullable<EpisodeEvent['agent']> = 'kivo',
): Promise<boolean> {
  return appendMemoryEpisode('corrections', { text, source: 'chat', agent });
}

export function recordPreferenceEpisode(text: string): Promise<boolean> {
  return appendMemoryEpisode('preferences', { text, source: 'chat' });
}

export function recordOutcomeEpisode(
  text: string,
  source: Source,
  details: Details<'ref' | 'outcomeOf' | 'verdict'> = {},
): Promise<boolean> {
  return appendMemoryEpisode('outcomes', { text, source, ...details });
}

export function recordRefusalEpisode(
  text: string,
  source: Source,
  details: Details<'ref'> = {},
): Promise<boolean> {
  return appendMemoryEpisode('refusals', { text, source, ...details });
}

/** The newest `limit` events, oldest first. */
export async function readMemoryEpisodes(
  store: EpisodeStore,
  limit: number,
): Promise<EpisodeEvent[]> {
  const answer = await unlessRefused(getOrvane()?.memory?.read?.({ store, limit }));
  return (answer?.ok ? answer.events : []).flatMap((event) => clampEpisodeEvent(event) ?? []);
}

/** What the user did not want remembered, in the form in which texts are compared. */
export async function readRejectedMemories(): Promise<string[]> {
  return (await unlessRefused(getOrvane()?.memory?.rejectedRead?.())) ?? [];
}

export function addRejectedMemories(texts: readonly string[]): Promise<boolean> {
  const { memory } = getOrvane() ?? {};
  return isDone(memory?.rejectedAdd?.([...texts], contextOf('episodes')));
}

export interface LearnedRules {
  rules: string[];
  /** Rules that the user refused. */
  rejected: string[];
}

/** After a failed read nobody may write: the rules are there, and would be lost. */
export async function readLearnedRules(): Promise<LearnedRules & { failed?: true }> {
  const { memory } = getOrvane() ?? {};
  const stored = await unlessRefused(memory?.rulesRead?.());
  return stored ?? { rules: [], rejected: [], ...(memory?.rulesRead && { failed: true }) };
}

/** Replaces all of them. */
export async function writeLearnedRules(
  rules: LearnedRules,
): Promise<{ ok: true } | { ok: false; error: string }> {
  const { memory } = getOrvane() ?? {};
  if (!memory?.rulesWrite) return { ok: false, error: 'bridge_unavailable' };
  try {
    return await memory.rulesWrite(rules, contextOf('rules'));
  } catch (error) {
    return { ok: false, error: stripIpcErrorPrefix(String((error as Error).message)) };
  }
}

function contextOf(tool: 'episodes' | 'rules') {
  return buildWriteContext('system', tool, [MEMORY_DIR], { confirmed: true });
}

async function isDone(writing: Promise<{ ok: boolean }> | undefined): Promise<boolean> {
  return (await unlessRefused(writing))?.ok === true;
}

/** Undefined too where there is nobody to ask. */
async function unlessRefused<Answer>(
  asking: Promise<Answer> | undefined,
): Promise<Answer | undefined> {
  try {
    return await asking;
  } catch {
    return undefined;
  }
}
