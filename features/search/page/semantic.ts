// What pages may ask of the index of meanings, and what they tell the assistant's memory of the day.
// Nothing here fails: a layer that cannot answer is null, a memory that was not kept is false.

import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import type { SemanticHit } from '#contract/channels/semantic.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';

/** Below it, a neighbour is no new connection. */
export const NEW_CONNECTION_MIN_SCORE = 0.45;
/** Below it, two notes are too far apart to contradict each other. */
export const TENSION_NEIGHBOUR_MIN_SCORE = 0.35;

/** Below it, a note says something else than the question. */
export const SAME_MEANING_MIN_SCORE = 0.35;

/** As much of a note as the search by words gives. */
const CONTENT_LENGTH = 3000;

export type HotItem =
  | { kind: 'exchange'; fields: { question: string; answer: string } }
  | { kind: 'note' | 'tension'; fields: { title: string; body: string } };

let isAvailable: boolean | undefined;
let isFollowingSettings = false;

/** Whether it is worth asking. The main process decides at each call all the same. */
export async function semanticAvailable(): Promise<boolean> {
  const { settings, semantic } = getOrvane() ?? {};
  if (!isFollowingSettings && settings?.onChanged) {
    isFollowingSettings = true;
    settings.onChanged(() => {
      isAvailable = true;
    });
  }
  if (isAvailable !== undefined) return isAvailable;
  if (!settings?.read || !semantic) return false; // the bridge may still come
  const isRead = await settings.read().then(
    () => true,
    () => false,
  );
  isAvailable ??= isRead; // unless the settings changed meanwhile
  return isAvailable;
}

/** The notes closest to a text, the best first. */
export function semanticSearchNotes(query: string, count = 5): Promise<SemanticHit[] | null> {
  return askSemantic((semantic) => semantic.search?.(query, count));
}

/** With the memories of the day among them. */
export function semanticSearchMemories(query: string, count = 5): Promise<SemanticHit[] | null> {
  return askSemantic((semantic) => semantic.search?.(query, count, true));
}

/** Notes that mean what a question says, whatever words they use; none without a model. */
export async function findNotesByMeaning(
  question: string,
  count: number,
): Promise<{ path: string; content: string }[]> {
  const hits = (await semanticSearchNotes(question, count)) ?? [];
  const read = getOrvane()?.vault?.readSafe;
  const notes = await Promise.all(
    hits
      .filter(({ score }) => score >= SAME_MEANING_MIN_SCORE)
      .map(async ({ path }) => ({ path, content: await read?.(path).catch(() => null) })),
  );
  return notes.flatMap(({ path, content }) =>
    content ? [{ path, content: content.slice(0, CONTENT_LENGTH) }] : [],
  );
}

/** The notes closest to a note. */
export function semanticNeighbors(path: string, count = 5): Promise<SemanticHit[] | null> {
  return askSemantic((semantic) => semantic.neighbors?.(path, count));
}

async function askSemantic(
  ask: (semantic: NonNullable<PageBridge['semantic']>) => Promise<SemanticHit[]> | undefined,
): Promise<SemanticHit[] | null> {
  if (!(await semanticAvailable())) return null;
  try {
    const { semantic } = getOrvane() ?? {};
    return (semantic && (await ask(semantic))) ?? null;
  } catch {
    return null;
  }
}

/** Resolves to true when the memory was kept. */
async function recordHotItem(item: HotItem): Promise<boolean> {
  if (!(await semanticAvailable())) return false;
  const context = buildWriteContext('system', 'hot-memory', ['.orvane'], { confirmed: true });
  try {
    const answer = await getOrvane()?.hot?.record?.(item, context);
    return answer?.ok === true;
  } catch {
    return false;
  }
}

/** Forgets all of the day. */
export async function forgetHot(): Promise<void> {
  const context = buildWriteContext('system', 'hot-memory', ['.orvane'], { confirmed: true });
  await getOrvane()
    ?.hot?.purge?.(context)
    .catch(() => {});
}

export async function recordHotExchange(question: string, answer = ''): Promise<boolean> {
  if (!question?.trim()) return false;
  return recordHotItem({ kind: 'exchange', fields: { question, answer } });
}

export async function recordHotNote(title: string, body = ''): Promise<boolean> {
  if (!title?.trim()) return false;
  return recordHotItem({ kind: 'note', fields: { title, body } });
}

export async function recordHotTension(title: string, body = ''): Promise<boolean> {
  if (!title?.trim()) return false;
  return recordHotItem({ kind: 'tension', fields: { title, body } });
}

/** For a call whose outcome changes nothing. */
export function fireAndForget(call: Promise<unknown>): void {
  call.catch(() => {});
}
