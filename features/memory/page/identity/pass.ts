// Learns new lines for the user's profile from their notes. The user decides about each line; only
// then is it written.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { Language } from '#contract/texts/languages.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import {
  emptyIdentityMeta,
  IDENTITY_CAPS,
  IDENTITY_PATH,
  type IdentityMeta,
} from '../../common/identity.ts';
import {
  applyProfileLineChanges,
  diffProfileLines,
  dropRejectedLines,
  pushRejected,
} from '../../common/profile-lines.ts';
import { changeProfile } from '../domain-changes.ts';
import { buildIdentityCorpus, type IdentityCorpus } from './corpus.ts';
import { askForLines, type Complete } from './dash-lines.ts';
import { condensePrompt, extractionPrompt, type ProfileField } from './prompts.ts';

export type ProfileLines = Readonly<Record<ProfileField, readonly string[]>>;

export interface IdentityProposal {
  /** Notes that were read for it. */
  noteCount: number;
  added: ProfileLines;
}

export type IdentityPassResult =
  | { status: 'proposal'; proposal: IdentityProposal }
  | { status: 'silent'; reason: 'circuit_breaker' | 'no_corpus' | 'no_lines' | 'nothing_new' };

export interface IdentityDecisions {
  accepted: ProfileLines;
  refused: ProfileLines;
  /** Lines of the profile that no longer hold. */
  removed: ProfileLines;
}

export interface IdentityPassOptions {
  lang: Language;
  /** False leaves the time of the last pass as it is. Defaults to true. */
  countsAsPass?: boolean;
  corpus?(): Promise<IdentityCorpus | null>;
  complete?: Complete;
}

interface Profile extends Record<ProfileField, string> {
  meta: IdentityMeta;
}

const CONDENSE_ATTEMPTS = 2;

/** Writes nothing but when it ran. */
export async function runIdentityPass({
  lang,
  countsAsPass = true,
  corpus: readCorpus = buildIdentityCorpus,
  complete,
}: IdentityPassOptions): Promise<IdentityPassResult> {
  const silent = (reason: (IdentityPassResult & { status: 'silent' })['reason']) => ({
    status: 'silent' as const,
    reason,
  });
  const stored = await readProfile();
  if (stored === null) return silent('circuit_breaker');
  const corpus = await readCorpus();
  if (!corpus) return silent('no_corpus');
  const profile = stored ?? emptyProfile();
  const ask = (field: ProfileField) =>
    askForLines(extractionPrompt(field, corpus, profile[field], lang), complete);
  const [user, memory] = await Promise.all([ask('user'), ask('memory')]);
  const news = (field: ProfileField, lines: string[] | null) =>
    dropRejectedLines(diffProfileLines(profile[field], lines ?? []).added, profile.meta.rejected);
  const added = { user: news('user', user), memory: news('memory', memory) };
  if (added.user.length > 0 || added.memory.length > 0) {
    return { status: 'proposal', proposal: { noteCount: corpus.entries.length, added } };
  }
  if (countsAsPass && stored) await changeProfile(keepPassTime);
  return silent(user || memory ? 'nothing_new' : 'no_lines');
}

/** In the profile as it is now: the models took their time. */
async function keepPassTime(): Promise<void> {
  const stored = await readProfile();
  if (stored) await writeProfile({ ...stored, meta: { ...stored.meta, lastPassAt: Date.now() } });
}

export interface AppliedDecisions {
  ok: boolean;
  /** Fields that had no room for what was accepted. */
  condenseFailed: readonly ProfileField[];
  error?: string;
}

/** Into the profile as it is now: other lines may have been accepted since the pass. */
export function applyIdentityDecisions(
  ...decided: Parameters<typeof applyInTurn>
): Promise<AppliedDecisions> {
  return changeProfile(() => applyInTurn(...decided));
}

async function applyInTurn(
  { noteCount }: IdentityProposal,
  { accepted, refused, removed }: IdentityDecisions,
  { lang, countsAsPass = true, complete }: IdentityPassOptions,
): Promise<AppliedDecisions> {
  const stored = await readProfile();
  if (stored === null) return { ok: false, condenseFailed: [], error: 'identity_unreadable' };
  const profile = stored ?? emptyProfile();
  const condenseFailed: ProfileField[] = [];
  const texts = { user: profile.user, memory: profile.memory };
  for (const field of ['user', 'memory'] as const) {
    const merged = applyProfileLineChanges(texts[field], accepted[field], removed[field]);
    const fitting = await condenseProfileText(merged, IDENTITY_CAPS[field], lang, complete);
    if (fitting === null) condenseFailed.push(field);
    else texts[field] = fitting;
  }
  const meta = {
    ...profile.meta,
    ...(countsAsPass && { lastPassAt: Date.now(), notesSeenAtLastPass: noteCount }),
    rejected: pushRejected(profile.meta.rejected, [...refused.user, ...refused.memory]),
  };
  return { ...(await writeProfile({ ...texts, meta })), condenseFailed };
}

/** Null when it cannot be made to fit into `most` characters. */
export async function condenseProfileText(
  text: string,
  most: number,
  lang: Language,
  complete?: Complete,
): Promise<string | null> {
  if (text.length <= most) return text;
  for (let attempt = 0; attempt < CONDENSE_ATTEMPTS; attempt++) {
    const lines = await askForLines(condensePrompt(text, most, lang, attempt > 0), complete);
    const condensed = lines?.join('\n');
    if (condensed && condensed.length <= most) return condensed;
  }
  return null;
}

function emptyProfile(): Profile {
  return { user: '', memory: '', meta: emptyIdentityMeta() };
}

/** Undefined when there is none; null when it is there and cannot be read: nobody may write then. */
async function readProfile(): Promise<Profile | null | undefined> {
  try {
    const stored = await getOrvane()?.identity?.read?.();
    return stored?.exists === false ? undefined : (stored?.file ?? null);
  } catch {
    return null;
  }
}

async function writeProfile(profile: Profile): Promise<{ ok: boolean; error?: string }> {
  const { user, memory, meta } = profile;
  const context = buildWriteContext('kivo', 'identity', [IDENTITY_PATH], { confirmed: true });
  try {
    const answer = await getOrvane()?.identity?.write?.({ user, memory, meta }, context);
    return answer ?? { ok: false, error: 'no_bridge' };
  } catch (error) {
    return { ok: false, error: (error as Error).message };
  }
}
