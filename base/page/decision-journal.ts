// Keeps the decisions of the application, the newest of each task, for all universes together.

import type { DecisionRecord } from '../common/decisions.ts';
import { isRecord, type UnknownRecord } from '../common/records.ts';
import { readStoredJson, writeStoredJson } from './storage/index.ts';

const MOST_RECORDS = 2000;
const MOST_OF_A_TASK = 400;

/** Oldest first. */
export function readDecisionJournal(): DecisionRecord[] {
  const stored = readStoredJson<unknown>('DECISION_JOURNAL', []);
  const isDecision = (entry: unknown): entry is DecisionRecord => isRecord(entry);
  return Array.isArray(stored) ? stored.filter(isDecision) : [];
}

/** Never fails: a journal that cannot be written must not break what decided. */
export function logDecision(record: DecisionRecord): void {
  writeStoredJson('DECISION_JOURNAL', trimmed([...readDecisionJournal(), record]));
}

/** Says what became of a decision, once: false when it is unknown or settled already. */
export function settleDecision(
  id: string,
  verdict: string,
  { meta, now = Date.now() }: { meta?: UnknownRecord; now?: number } = {},
): boolean {
  return changeRecord(id, (record) =>
    record.verdict === null
      ? { ...record, ...withMeta(record, meta), verdict, verdictTs: now }
      : undefined,
  );
}

/** Adds details to a decision; false when it is unknown. */
export function annotateDecision(id: string, meta: UnknownRecord): boolean {
  return changeRecord(id, (record) => ({ ...record, ...withMeta(record, meta) }));
}

function changeRecord(
  id: string,
  change: (record: DecisionRecord) => DecisionRecord | undefined,
): boolean {
  const journal = readDecisionJournal();
  const index = journal.findIndex((record) => record.id === id);
  const changed = index === -1 ? undefined : change(journal[index]!);
  if (changed === undefined) return false;
  writeStoredJson('DECISION_JOURNAL', journal.with(index, changed));
  return true;
}

function withMeta(record: DecisionRecord, meta: UnknownRecord | undefined) {
  return meta && { meta: { ...record.meta, ...meta } };
}

function trimmed(journal: readonly DecisionRecord[]): DecisionRecord[] {
  const counts = new Map<string, number>();
  const kept = journal.toReversed().filter(({ task }) => {
    const count = (counts.get(task) ?? 0) + 1;
    counts.set(task, count);
    return count <= MOST_OF_A_TASK;
  });
  return kept.slice(0, MOST_RECORDS).reverse();
}
