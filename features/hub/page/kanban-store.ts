// A small list of tasks in four columns, kept beside the notes and not among them.

import { isRecord, listOf } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';

export const KANBAN_COLUMNS = ['todo', 'doing', 'review', 'done'] as const;

export type KanbanColumn = (typeof KANBAN_COLUMNS)[number];

export interface KanbanCard {
  id: string;
  col: KanbanColumn;
  label: string;
  /** Milliseconds since the epoch. */
  ts: number;
}

export function readKanbanCards(): KanbanCard[] {
  return listOf(readStoredJson<unknown>('HUB_KANBAN', [])).filter(isCard);
}

export function addKanbanCard(column: string, label: string): void {
  if (!isColumn(column)) return;
  const ts = Date.now();
  const id = `kb_${ts}_${Math.random().toString(36).slice(2, 7).padEnd(5, '0')}`;
  writeStoredJson('HUB_KANBAN', [...readKanbanCards(), { id, col: column, label, ts }]);
}

/** To the next column; out of the last one it is gone. */
export function advanceKanbanCard(id: string): void {
  const cards = readKanbanCards();
  const card = cards.find((card) => card.id === id);
  if (!card) return;
  const next = KANBAN_COLUMNS[KANBAN_COLUMNS.indexOf(card.col) + 1];
  const changed = next
    ? cards.map((other) => (other === card ? { ...card, col: next } : other))
    : cards.filter((other) => other !== card);
  writeStoredJson('HUB_KANBAN', changed);
}

function isCard(value: unknown): value is KanbanCard {
  if (!isRecord(value)) return false;
  return typeof value.id === 'string' && typeof value.label === 'string' && isColumn(value.col);
}

function isColumn(value: unknown): value is KanbanColumn {
  return (KANBAN_COLUMNS as readonly unknown[]).includes(value);
}
