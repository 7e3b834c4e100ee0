// Three things to do today, made from what moves in the vault, and what the user adds themselves.

import { fnv1a32 } from '#base/common/fnv1a.ts';
import { localDateIso } from '#base/common/local-date.ts';
import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { isNumber, isRecord, listOf, recordOf } from '#base/common/records.ts';

export interface DailyObjective {
  id: string;
  text: string;
  why: string;
  /** In lower case: a note whose path holds one of them has done it. */
  keywords: string[];
  done: boolean;
  /** Milliseconds since the epoch, while it is done. */
  doneAt?: number;
  /** The note whose change ticked it. */
  doneNote?: string;
  /** What the user wrote themselves. */
  origin?: 'manual';
  captureKind?: string;
  amount?: number;
}

export interface DailyObjectives {
  /** A day of the user's, "2026-03-05". */
  date: string;
  generatedAt: number;
  /** Empty for a day that began with an entry of the user's. */
  signalsHashShort: string;
  objectives: DailyObjective[];
}

export interface ManualEntry {
  text: string;
  kind: string;
  amount?: number;
}

const MOST_OBJECTIVES = 3;
const TEXT_CHARS = 200;
const MOST_KEYWORDS = 8;
const KEYWORD_CHARS = 50;
const OWN_FOLDER = 'tasks/daily/';
const LONG_TERM_PATH = 'tasks/objectives.md';

/** Of the moment one calendar day back. */
export function yesterdayKey(now: Date): string {
  return dayFrom(now, -1);
}

/**
 * Under which day today's objectives stand. `madeAt` tells when those of a day were made. Earlier
 * versions kept them under the day in Greenwich: those that they made today stay where they are.
 */
export function objectivesDay(now: Date, madeAt: (day: string) => number | undefined): string {
  const today = localDateIso(now);
  if (madeAt(today) !== undefined) return today;
  const former = [dayFrom(now, -1), dayFrom(now, 1)].find((day) => {
    const time = madeAt(day);
    return time !== undefined && localDateIso(new Date(time)) === today;
  });
  return former ?? today;
}

export function fnv1aHex(text: string): string {
  return fnv1a32(text).toString(16).padStart(8, '0');
}

/** Throws when the model's answer holds no objectives. */
export function parseObjectivesAnswer(answer: string, date: string): DailyObjective[] {
  const text = answer.trim();
  const start = text.indexOf('{');
  let parsed: unknown;
  try {
    parsed = JSON.parse(text.slice(Math.max(0, start), text.lastIndexOf('}') + 1));
  } catch {
    throw new Error('LLM response is not valid JSON');
  }
  const { objectives } = recordOf(parsed);
  if (!Array.isArray(objectives)) throw new Error('LLM response missing .objectives array');
  return objectives.slice(0, MOST_OBJECTIVES).map((item, index) => {
    const { text, why, keywords } = recordOf(item);
    return {
      id: fnv1aHex(`${date}:${index}:${textOf(text)}`),
      text: cutText(textOf(text), TEXT_CHARS),
      why: cutText(textOf(why), TEXT_CHARS),
      keywords: listOf(keywords)
        .slice(0, MOST_KEYWORDS)
        .map((keyword) => cutText(textOf(keyword), KEYWORD_CHARS).toLowerCase()),
      done: false,
    };
  });
}

/** What was stored, without what makes no sense; null when nothing of use was. */
export function soundObjectives(stored: unknown, date: string): DailyObjectives | null {
  if (!isRecord(stored) || !Array.isArray(stored.objectives)) return null;
  const objectives = stored.objectives.flatMap((item) => {
    const { id, text, why, keywords, done, ...rest } = recordOf(item);
    if (typeof id !== 'string' || typeof text !== 'string') return [];
    const words = listOf(keywords).filter((word) => typeof word === 'string');
    const known = { id, text, why: textOf(why), keywords: words, done: done === true };
    return [{ ...rest, ...known } as DailyObjective];
  });
  return {
    date,
    generatedAt: isNumber(stored.generatedAt) ? stored.generatedAt : 0,
    signalsHashShort: textOf(stored.signalsHashShort),
    objectives,
  };
}

export function manualObjective(
  { text, kind, amount }: ManualEntry,
  { date, objectives }: Pick<DailyObjectives, 'date' | 'objectives'>,
): DailyObjective {
  return {
    id: fnv1aHex(`${date}:manual:${objectives.length}:${text}`),
    text: cutText(text.trim(), TEXT_CHARS),
    why: '',
    keywords: [],
    done: false,
    origin: 'manual',
    captureKind: kind,
    ...(amount && { amount }),
  };
}

export function setDone(objective: DailyObjective, done: boolean, now: number): DailyObjective {
  const { doneAt: _at, doneNote: _note, ...rest } = objective;
  return { ...rest, done, ...(done && { doneAt: now }) };
}

/**
 * The record with what somebody ticked in its note since that showed `former`: else the note is only
 * behind. The same record when there is nothing of it.
 */
export function withTicks(
  record: DailyObjectives,
  ticks: ReadonlyMap<string, boolean>,
  former: readonly DailyObjective[],
  now: number,
): DailyObjectives {
  let isSame = true;
  const objectives = record.objectives.map((objective) => {
    const done = ticks.get(oneLine(objective.text));
    const before = former.find(({ id }) => id === objective.id);
    if (done === undefined || done === objective.done || done === before?.done) return objective;
    isSame = false;
    return setDone(objective, done, now);
  });
  return isSame ? record : { ...record, objectives };
}

/** The objectives that these notes have done, each with the first of them that did. */
export function completionsBy(
  objectives: readonly DailyObjective[],
  changed: readonly string[],
): Map<DailyObjective, string> {
  const paths = changed.filter((path) => !path.startsWith(OWN_FOLDER) && path !== LONG_TERM_PATH);
  const done = new Map<DailyObjective, string>();
  for (const objective of objectives) {
    if (objective.done) continue;
    const path = paths.find((path) =>
      objective.keywords.some((word) => word !== '' && path.toLowerCase().includes(word)),
    );
    if (path !== undefined) done.set(objective, path);
  }
  return done;
}

function dayFrom(now: Date, days: number): string {
  const day = new Date(now);
  day.setDate(day.getDate() + days);
  return localDateIso(day);
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? oneLine(value) : '';
}
