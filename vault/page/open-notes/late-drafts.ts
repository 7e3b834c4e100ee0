// What is typed while the main process does not answer, as when a network drive hangs: the page's own
// storage has it until the main process does.

import { parseRecord } from '#base/common/parse-json.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { scopedDynamicKey } from '#base/page/storage/index.ts';
import type { NoteDraft } from '#contract/channels/vault.ts';
import { minimalTextChange } from '../../common/text/text-change.ts';

interface PlacedDraft extends NoteDraft {
  path: string;
}

/** A sound disk takes less: then no word comes into the page's storage. */
const PATIENCE_MS = 1000;

/** By note, what the main process was told last and has yet to answer; without a draft, to forget it. */
const unanswered = new Map<string, { draft: NoteDraft | null; at: number }>();
/** Notes of which the storage may have a draft. */
const late = new Set<string>();

/** `answer` resolves once the main process has the draft. */
export function keepUntilAnswered(
  path: string,
  draft: NoteDraft | null,
  answer: Promise<unknown>,
): void {
  const own = { draft, at: Date.now() };
  unanswered.set(path, own);
  if (late.has(path)) store(path);
  const keep = () => {
    clearTimeout(patience);
    if (!unanswered.has(path)) return;
    late.add(path);
    store(path);
  };
  const patience = setTimeout(keep, PATIENCE_MS);
  answer.then(() => {
    clearTimeout(patience);
    if (unanswered.get(path) !== own) return;
    unanswered.delete(path);
    if (late.delete(path)) store(path);
  }, keep);
}

/**
 * The drafts that an earlier run left, each in its last state. `kept` are those that the main process
 * has. A browser that was killed may have forgotten that a draft of its own was done with.
 */
export async function withLateDrafts(kept: readonly PlacedDraft[]): Promise<PlacedDraft[]> {
  const found = storedDrafts();
  if (found.length === 0) return [...kept];
  const history =
    (await getOrvane()
      ?.vault?.writeHistory?.()
      .catch(() => [])) ?? [];
  const newest = found.filter(({ path, text, at }) => {
    const isWritten = history.some(({ ts, paths }) => ts > at && paths.includes(path));
    const isKept = kept.some((other) => other.path === path && goesOn(text, other.text));
    if (isWritten || isKept) store(path);
    else late.add(path); // it goes once its text is written
    return !isWritten && !isKept;
  });
  return [...kept.filter(({ path }) => !newest.some((draft) => draft.path === path)), ...newest];
}

/** Nothing was done to the text but to write on. */
function goesOn(before: string, after: string): boolean {
  const change = minimalTextChange(before, after);
  return !change || change.from === change.to;
}

function storedDrafts() {
  try {
    const start = placeOf('');
    const places = Object.keys(localStorage).filter((place) => place.startsWith(start));
    return places.flatMap((place) => {
      const { text, seen, at } = parseRecord(localStorage.getItem(place)) ?? {};
      const path = place.slice(start.length);
      if (typeof text === 'string' && typeof at === 'number') {
        return { path, text, seen: typeof seen === 'string' ? seen : null, at };
      }
      store(path); // damaged
      return [];
    });
  } catch {
    return []; // a store that fails costs what it had, never the start
  }
}

/** Lets the storage have what is unanswered, and nothing else. */
function store(path: string): void {
  const { draft, at } = unanswered.get(path) ?? {};
  try {
    if (draft) localStorage.setItem(placeOf(path), JSON.stringify({ ...draft, at }));
    else localStorage.removeItem(placeOf(path));
  } catch {
    // it is full, or no universe is known
  }
}

function placeOf(path: string): string {
  return scopedDynamicKey('LATE_DRAFT_PREFIX', path);
}
