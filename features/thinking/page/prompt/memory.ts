// What the prompt modal remembers in each universe: texts that were run, texts that were begun, and the
// tools used last.

import { recordOf } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import type { PromptItem } from './item.ts';

export interface PromptHistoryEntry {
  text: string;
  ts: number;
  kind: PromptItem['kind'];
  sourceId: string;
  name: string;
}

interface PromptDraft {
  text: string;
  ts: number;
}

type ItemName = Pick<PromptItem, 'kind' | 'sourceId'>;

const MOST_ENTRIES = 8;
const SHORTEST_TEXT = 4;
const DRAFT_LIFETIME_MS = 7 * 24 * 3600 * 1000;

export function readPromptHistory(): PromptHistoryEntry[] {
  return readList('PROMPT_MODAL_HISTORY');
}

/** The same text again takes the place of the earlier one. */
export function addToPromptHistory(text: string, { kind, sourceId, name }: PromptItem): void {
  const wanted = text.trim();
  if (wanted.length < SHORTEST_TEXT) return;
  const others = readPromptHistory().filter((entry) => entry.text.trim() !== wanted);
  const entry: PromptHistoryEntry = { text, ts: Date.now(), kind, sourceId, name };
  writeStoredJson('PROMPT_MODAL_HISTORY', [entry, ...others].slice(0, MOST_ENTRIES));
}

export function rememberPromptItem({ kind, sourceId }: ItemName): void {
  const recents = readList<{ kind: string; id: string; ts: number }>('PROMPT_MODAL_RECENTS');
  const others = recents.filter((entry) => entry.kind !== kind || entry.id !== sourceId);
  const entry = { kind, id: sourceId, ts: Date.now() };
  writeStoredJson('PROMPT_MODAL_RECENTS', [entry, ...others].slice(0, MOST_ENTRIES));
}

export function readPromptDraft(item: ItemName): string {
  return livingDrafts().get(draftKey(item))?.text ?? '';
}

/** A blank text forgets the draft, as time does with all others. */
export function savePromptDraft(item: ItemName, text: string): void {
  const drafts = livingDrafts();
  if (text.trim()) drafts.set(draftKey(item), { text, ts: Date.now() });
  else drafts.delete(draftKey(item));
  writeStoredJson('PROMPT_MODAL_DRAFTS', Object.fromEntries(drafts));
}

function livingDrafts(): Map<string, PromptDraft> {
  const stored = recordOf(readStoredJson<unknown>('PROMPT_MODAL_DRAFTS', null));
  const drafts = Object.entries(stored) as [string, PromptDraft | null][];
  const oldest = Date.now() - DRAFT_LIFETIME_MS;
  return new Map(
    drafts.filter(
      (entry): entry is [string, PromptDraft] =>
        typeof entry[1]?.ts === 'number' &&
        typeof entry[1].text === 'string' &&
        entry[1].ts > oldest,
    ),
  );
}

function draftKey({ kind, sourceId }: ItemName): string {
  return `${kind}:${sourceId}`;
}

function readList<Entry>(key: 'PROMPT_MODAL_HISTORY' | 'PROMPT_MODAL_RECENTS'): Entry[] {
  const stored = readStoredJson<unknown>(key, []);
  return Array.isArray(stored) ? stored.slice(0, MOST_ENTRIES) : [];
}
