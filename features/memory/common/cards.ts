// Routine cards: how a person runs something that comes again and again, in a few short steps.

import { parseRecord } from '#base/common/parse-json.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import { recordOf, textOf, type UnknownRecord } from '#base/common/records.ts';
import { CARD_REJECTED_MAX } from './profile-lines.ts';
import { confidenceOf, countOf, textsOf } from './stored-values.ts';

export const CARDS_DIR = '.orvane/cards';
/** Beside the cards: the routines that the user refused. */
export const CARD_REJECTED_FILENAME = '_rejected.json';
const CARD_SCHEMA_VERSION = 2;
export const CARD_MAX_CARDS = 12;
/** Of the title, the trigger and the steps together. */
const CARD_MAX_CHARS = 600;
const TITLE_MAX_CHARS = 120;
const TRIGGER_MAX_CHARS = 240;
export const CARD_SLUG_RE = /^[a-z0-9-]{1,64}$/;

export interface CardContent {
  title: string;
  /** When the routine runs. */
  trigger: string;
  steps: string[];
}

export interface CardFile extends CardContent {
  version: typeof CARD_SCHEMA_VERSION;
  /** Its slug. */
  card: string;
  meta: CardMeta;
}

export interface CardMeta {
  /** Milliseconds since the epoch; 0: never. */
  lastPassAt: number;
  /** From 0 to 1. */
  confidence: number;
  rejected: string[];
}

/** Null counts as no file. */
export function parseCardFile(raw: string): CardFile | null {
  const stored = parseRecord(raw) ?? {};
  const card = textOf(stored.card);
  return card.trim() ? makeCardFile(card, stored) : null;
}

/** With only what is sound in `content`, of a file or of a page. */
export function makeCardFile(card: string, content: UnknownRecord): CardFile {
  const { title, trigger, steps } = clampCardContent({
    title: textOf(content.title) || card,
    trigger: textOf(content.trigger),
    steps: textsOf(content.steps),
  });
  const { lastPassAt, confidence, rejected } = recordOf(content.meta);
  const meta = {
    lastPassAt: countOf(lastPassAt),
    confidence: confidenceOf(confidence),
    rejected: textsOf(rejected).slice(-CARD_REJECTED_MAX),
  };
  return { version: CARD_SCHEMA_VERSION, card, title, trigger, steps, meta };
}

/** Keeps as many steps as there is room for, the shortest first, rather than cut one in two. */
export function clampCardContent(content: CardContent): CardContent & { truncated: boolean } {
  const title = cutText(content.title, TITLE_MAX_CHARS);
  const trigger = cutText(content.trigger, TRIGGER_MAX_CHARS);
  let truncated = title !== content.title || trigger !== content.trigger;
  let room = CARD_MAX_CHARS - title.length - trigger.length;
  const kept = new Set<number>();
  const shortestFirst = [...content.steps.entries()].sort(([, a], [, b]) => a.length - b.length);
  for (const [index, step] of shortestFirst) {
    const cost = step.length + 1;
    if (cost > room) {
      truncated = true;
      continue;
    }
    room -= cost;
    kept.add(index);
  }
  return {
    title,
    trigger,
    steps: content.steps.filter((_step, index) => kept.has(index)),
    truncated,
  };
}
