// What the assistant remembers of the day: a few short sentences, for hours and not for ever.

import type { HotKind, HotRecordInput } from '#contract/channels/semantic.ts';
import { plainText } from '../common/plain-text.ts';

/** A working day, but not a night: the next morning starts clean. */
export const HOT_TTL_MS = 12 * 60 * 60_000;
export const HOT_MAX_ENTRIES = 60;
export const HOT_MAX_CHARS = 24_000;
const HOT_ENTRY_MAX_CHARS = 400;
/** Of an entry: else a long question would leave no room for its answer. */
const HOT_HEAD_CHARS = 0.4 * HOT_ENTRY_MAX_CHARS;

export interface HotEntry {
  id: string;
  kind: HotKind;
  text: string;
  /** In milliseconds since the epoch. */
  at: number;
}

export interface HotStore {
  version: 1;
  /** Which model made the vectors. */
  model: string;
  dim: number;
  /** In the order of their arrival. */
  entries: HotEntry[];
  /** Checksum of the vectors. */
  sum?: number;
}

/** In the language of the prompts to which they go back. */
const LABELS: Readonly<Record<HotKind, readonly [head: string, body: string]>> = {
  exchange: ['Question', 'Réponse'],
  note: ['Note touchée', 'Extrait'],
  tension: ['Tension', 'Verdict'],
};

/** A path that no note can have. */
export function hotPath(id: string): string {
  return `hot://${id}`;
}

export function makeHotId(at: number, turn: number): string {
  return at.toString(36) + turn.toString(36).padStart(2, '0');
}

export function hotKindOf(kind: unknown): HotKind {
  return kind === 'note' || kind === 'tension' ? kind : 'exchange';
}

/** Empty when there is nothing to remember. */
export function composeHotText(kind: HotKind, { text, fields = {} }: HotRecordInput): string {
  if (text) return plainText(text, HOT_ENTRY_MAX_CHARS);
  const { question = '', answer = '', title = '', body = '' } = fields;
  const [first, second] = kind === 'exchange' ? [question, answer] : [title, body];
  const head = plainText(first, HOT_HEAD_CHARS);
  const rest = plainText(second, HOT_ENTRY_MAX_CHARS - head.length);
  const [headLabel, restLabel] = LABELS[kind];
  const parts = [head && `${headLabel} : ${head}`, rest && `${restLabel} : ${rest}`];
  return plainText(parts.filter(Boolean).join(' — '), HOT_ENTRY_MAX_CHARS);
}

export function hotCharCount(entries: readonly HotEntry[]): number {
  return entries.reduce((sum, { text }) => sum + text.length, 0);
}

/** Places of the entries that stay: the old ones go, then the first ones until the rest has room. */
export function survivingPlaces(entries: readonly HotEntry[], now: number): number[] {
  const places = [...entries.keys()].filter((place) => now - entries[place]!.at <= HOT_TTL_MS);
  const chars = () => hotCharCount(places.map((place) => entries[place]!));
  while (places.length > HOT_MAX_ENTRIES || chars() > HOT_MAX_CHARS) places.shift();
  return places;
}

export function isHotStore(value: unknown, model: string, dim: number): value is HotStore {
  const store = value as HotStore | null;
  return (
    store?.version === 1 &&
    store.model === model &&
    store.dim === dim &&
    Array.isArray(store.entries) &&
    store.entries.every(
      (entry) =>
        typeof entry?.id === 'string' &&
        entry.id !== '' &&
        typeof entry.text === 'string' &&
        Number.isFinite(entry.at),
    )
  );
}
