// The two files by which an installed demo universe is known, read back with suspicion.

import { parseJson } from '#base/common/parse-json.ts';
import { isRecord, recordOf, type UnknownRecord } from '#base/common/records.ts';
import type { DemoLanguage, DemoReview, ResolvedDemoSeed } from '#contract/channels/universe.ts';
import { DEMO_LANGUAGES, isDeckId, isSafeDemoPath } from './content.ts';

/** Written last: an installation that stopped halfway is no demo. */
export const DEMO_MARKER_PATH = '.orvane/demo.json';
/**
 * Holds the output of resolveSeed as JSON, which parseResolvedDemoSeed checks again.
 */
export const DEMO_SEED_PATH = '.orvane/demo-seed.json';

/**
 * Serves twice in isReview: as the list of required keys and as the list of fields that must be
 * finite numbers.
 */
const REVIEW_NUMBERS = [
  ...(['ease', 'interval', 'reps', 'lapses', 'last_review', 'next_review'] as const),
] as const;

export interface DemoMarker {
  version: 1;
  language: DemoLanguage;
  contentVersion: number;
  /** ISO 8601. */
  installedAt: string;
}

/** Undefined for anything but a marker, to the last key. */
export function parseDemoMarker(text: string): DemoMarker | undefined {
  const marker = parseJson(text);
  const keys = ['version', 'language', 'contentVersion', 'installedAt'];
  // hasExactly comes first because it establishes that the value is a record, which isOfDemo then
  // takes apart.
  const isMarker =
    hasExactly(marker, keys) && isOfDemo(marker) && Number(marker.contentVersion) > 0;
  return isMarker ? (marker as unknown as DemoMarker) : undefined;
}

/** Null for anything but a seed as the installation wrote it. */
export function parseResolvedDemoSeed(text: string): ResolvedDemoSeed | null {
  const seed = parseJson(text);
  const keys = ['version', 'language', 'contentVersion', 'installedAt', 'tensions', 'deck', 'sr'];
  // Taken apart before the seed has been judged, hence recordOf. Below, isDeck must precede the
  // reviews, since isReview relies on the deck's id and cards.
  const { tensions, deck, sr } = recordOf(seed);
  const isSeed =
    hasExactly(seed, keys) &&
    isOfDemo(seed) &&
    isListOf(tensions, isTension) &&
    isDeck(deck) &&
    isListOf(sr, (entry) => isReview(entry, deck));
  return isSeed ? (seed as unknown as ResolvedDemoSeed) : null;
}

/**
 * What marker and seed have in common. The pattern demands a time after the date, and Date.parse
 * then refuses impossible values that have the right form, such as month 13.
 */
function isOfDemo({ version, language, contentVersion, installedAt }: UnknownRecord): boolean {
  return (
    version === 1 &&
    DEMO_LANGUAGES.some((known) => known === language) &&
    Number.isInteger(contentVersion) &&
    typeof installedAt === 'string' &&
    /^\d{4}-\d{2}-\d{2}T/.test(installedAt) &&
    !Number.isNaN(Date.parse(installedAt))
  );
}

/**
 * Follows the order a < b set by parseTensions. Since resolved must be false, one settled tension
 * makes the whole seed null.
 */
function isTension(value: unknown): boolean {
  if (!hasExactly(value, ['a', 'b', 'reason', 'detectedAt', 'resolved'])) return false;
  const { a, b, reason, detectedAt, resolved } = value;
  return (
    isSafeDemoPath(a) &&
    isSafeDemoPath(b) &&
    a < b &&
    typeof reason === 'string' &&
    Number.isFinite(detectedAt) &&
    resolved === false
  );
}

/**
 * An empty list of cards passes here, but then no review can, as no index is below zero.
 */
function isDeck(value: unknown): value is ResolvedDemoSeed['deck'] {
  return (
    hasExactly(value, ['id', 'title', 'cards']) &&
    isDeckId(value.id) &&
    typeof value.title === 'string' &&
    isListOf(value.cards, isCard)
  );
}

function isCard(value: unknown): boolean {
  const isText = (text: unknown) => typeof text === 'string' && text.trim() !== '';
  return (
    hasExactly(value, ['front', 'back', 'source', 'tag']) && Object.values(value).every(isText)
  );
}

/**
 * The key must have exactly three parts: "flashcard:deck:0" gives kind, deck and card with nothing
 * left over. A missing card becomes the empty string and fails the digit pattern.
 */
function isReview(value: unknown, { id, cards }: ResolvedDemoSeed['deck']): boolean {
  if (!hasExactly(value, ['key', 'record'])) return false;
  const { key, record } = value;
  const [kind, deck, card = '', ...rest] = String(key).split(':');
  const isOfCard = kind === 'flashcard' && deck === id && /^\d+$/.test(card) && rest.length === 0;
  return (
    isOfCard &&
    Number(card) < cards.length &&
    hasExactly(record, [...REVIEW_NUMBERS, 'state' satisfies keyof DemoReview]) &&
    REVIEW_NUMBERS.every((name) => Number.isFinite(record[name])) &&
    record.state === 'review'
  );
}

/**
 * The same number of keys, each of them present, means no others. This holds as long as the list
 * given has no repeats; order does not matter.
 */
function hasExactly(value: unknown, keys: readonly string[]): value is UnknownRecord {
  if (!isRecord(value)) return false;
  return (
    Object.keys(value).length === keys.length && keys.every((key) => Object.hasOwn(value, key))
  );
}

/**
 * An empty list fits.
 */
function isListOf(value: unknown, fits: (entry: unknown) => boolean): boolean {
  return Array.isArray(value) && value.every(fits);
}
