// The assistant's memory in the vault. Every change reads a file and writes it whole, so all changes
// wait for each other: two gestures of one second would else lose one event.

import { parseRecord } from '#base/common/parse-json.ts';
import { reportDamaged } from '#base/main/damaged-files.ts';
import { answering, refusal } from '#base/main/ipc/errors.ts';
import { createQueue } from '#base/main/queue.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import {
  appendEpisodePure,
  EPISODE_REJECTED_MAX,
  type EpisodeEvent,
  type EpisodeStore,
  MEMORY_DIR,
  type ParsedEpisodes,
  parseEpisodeLines,
  pushEpisodeRejected,
  serializeEpisodes,
} from '../common/episodes.ts';
import { parseRulesMarkdown, RULES_REJECTED_MAX, withRules } from '../common/learned-rules.ts';
import { countOf } from '../common/stored-values.ts';
import { changeText, readRejected, readText, unlessDenied, writeJson, writeText } from './files.ts';

const RULES_PATH = `${MEMORY_DIR}/rules.md`;
const RULES_META_PATH = `${MEMORY_DIR}/rules-meta.json`;
const REJECTED_PATH = `${MEMORY_DIR}/_rejected.json`;
const DISTILL_PATH = `${MEMORY_DIR}/distill-state.json`;

const DONE = { ok: true } as const;

let vaultRoot: string | undefined;
const inTurn = createQueue();

/** Called once at the start. */
export function initMemoryStore(root: string | undefined): void {
  vaultRoot = root;
}

export async function readEpisodeStore(store: EpisodeStore): Promise<EpisodeEvent[]> {
  const root = vaultRoot;
  if (root === undefined) return [];
  const found = await lookAtStore(root, store);
  return (isDamaged(found) ? await inTurn(() => openStore(root, store)) : found).events;
}

/** An older version never writes over what a newer one wrote: it could not keep all of it. */
export function appendEpisode(store: EpisodeStore, event: EpisodeEvent) {
  return change(async (root) => {
    const { events, newerLines } = await openStore(root, store);
    if (newerLines > 0) return refusal('store_newer_version');
    await writeText(root, storePath(store), serializeEpisodes(appendEpisodePure(events, event)));
    return DONE;
  });
}

export async function readRejectedCandidates(): Promise<string[]> {
  if (vaultRoot === undefined) return [];
  return readRejected(vaultRoot, REJECTED_PATH, EPISODE_REJECTED_MAX).catch(unlessDenied([]));
}

export function rejectCandidates(lines: readonly string[]) {
  return change(async (root) => {
    if (lines.length === 0) return DONE;
    const rejected = await readRejected(root, REJECTED_PATH, EPISODE_REJECTED_MAX);
    await writeJson(root, REJECTED_PATH, { rejected: pushEpisodeRejected(rejected, lines) });
    return DONE;
  });
}

/** Throws when they are there and cannot be read: whoever changes the list writes it back whole. */
export async function readRules(): Promise<{ rules: string[]; rejected: string[] }> {
  if (vaultRoot === undefined) return { rules: [], rejected: [] };
  const [raw, rejected] = await Promise.all([
    readText(vaultRoot, RULES_PATH),
    readRejected(vaultRoot, RULES_META_PATH, RULES_REJECTED_MAX),
  ]);
  return { rules: parseRulesMarkdown(raw ?? ''), rejected };
}

export function writeRules(rules: readonly string[], rejected: readonly string[]) {
  return change(async (root) => {
    await changeText(root, RULES_PATH, (text) => withRules(text, rules));
    await writeJson(root, RULES_META_PATH, { rejected });
    return DONE;
  });
}

/** Up to when events have been made into rules; 0 when it is not known. */
export async function readDistilledUpTo(): Promise<number> {
  return vaultRoot === undefined ? 0 : readMark(vaultRoot).catch(unlessDenied(0));
}

/** The mark never moves back. */
export function writeDistilledUpTo(time: number) {
  return change(async (root) => {
    await writeJson(root, DISTILL_PATH, { distilledUpTo: Math.max(await readMark(root), time) });
    return DONE;
  });
}

async function readMark(root: string): Promise<number> {
  const raw = await readText(root, DISTILL_PATH);
  return countOf(parseRecord(raw ?? '')?.distilledUpTo);
}

/** Runs `work` in its turn and answers how it went. */
async function change<Answer>(work: (root: string) => Promise<Answer>) {
  const root = vaultRoot;
  if (root === undefined) return refusal('no_vault_root');
  return answering('memory', () => inTurn(() => work(root)));
}

/** Only in its turn: another change may have set the damaged file aside already. */
async function openStore(root: string, store: EpisodeStore): Promise<ParsedEpisodes> {
  const found = await lookAtStore(root, store);
  if (!isDamaged(found)) return found;
  await setAside(root, storePath(store));
  console.warn(`[memory] store "${store}" illisible — mis en quarantaine (.bak).`);
  return parseEpisodeLines('');
}

async function lookAtStore(root: string, store: EpisodeStore): Promise<ParsedEpisodes> {
  return parseEpisodeLines((await readText(root, storePath(store))) ?? '');
}

/** Something stands there, and nobody can read any of it. */
function isDamaged({ events, badLines, newerLines }: ParsedEpisodes): boolean {
  return events.length === 0 && badLines > 0 && newerLines === 0;
}

/** The only copy of what it holds: it is kept for good. */
async function setAside(root: string, path: string): Promise<void> {
  reportDamaged(path);
  const context: WriteContext = {
    actor: 'system',
    tool: 'memory-recovery',
    approvedPaths: [MEMORY_DIR],
  };
  await getWriteRegistry(root).rename(path, `${path}.bak-${Date.now()}`, context);
}

function storePath(store: EpisodeStore): string {
  return `${MEMORY_DIR}/${store}.jsonl`;
}
