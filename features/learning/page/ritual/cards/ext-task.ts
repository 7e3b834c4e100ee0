// A reminder of the system that is put off again and again: done, tomorrow, or left alone.

import { localDateIso } from '#base/common/local-date.ts';
import { listOf, recordOf } from '#base/common/records.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import type { ExtTaskCard } from '../../../common/resurface/ritual-cards.ts';
import { daysBetweenDateKeys } from '../../../common/rules.ts';
import { trackExternalTasksInSr } from '../../external-tasks.ts';

const MIN_DEFERRED_DAYS = 3;
const QUIET_DAYS = 14;
const DEFAULT_HOUR = 9;

interface ExtTaskState {
  /** On which a card was made last. */
  day?: string;
  /** When the user left a reminder alone, by its id. */
  left?: Record<string, string>;
}

type Task = ExtTaskCard['task'];
type Candidate = Omit<Task, 'postponeToISO'>;

const readState = () => readStoredJson<ExtTaskState | null>('EXT_TASK_CARD_STATE', null) ?? {};

/** Null unless the connector is there and may write. Never rejects. */
export async function buildExtTaskCard(now = new Date()): Promise<ExtTaskCard | null> {
  try {
    const { connectors, settings } = getOrvane() ?? {};
    const known = (await settings?.read?.())?.connectors;
    if (!known?.eventkitEnabled || !known.eventkitWriteEnabled) return null;
    const today = localDateIso(now);
    const state = readState();
    if (state.day === today) return null;
    const answer = recordOf(await connectors?.eventkit?.overdueReminders?.());
    const reminders = new Map(
      listOf(answer.ok === true ? answer.reminders : [])
        .map(recordOf)
        .map(({ id, name, due, list }) => [
          String(id),
          { name: String(name ?? ''), dueISO: String(due ?? ''), list: String(list ?? '') },
        ]),
    );
    const named = [...reminders].map(([id, { name }]) => ({ id, name }));
    const candidates = trackExternalTasksInSr(named, 'eventkit', today).map((task): Candidate => {
      const { dueISO, list } = reminders.get(task.id)!;
      return { ...task, dueISO, list };
    });
    const picked = pickExtTask(candidates, today, state);
    if (!picked) return null;
    writeStoredJson('EXT_TASK_CARD_STATE', { ...state, day: today });
    const task = { ...picked, postponeToISO: postponeTarget(picked.dueISO, now) };
    return { kind: 'ext-task', empty: false, task };
  } catch (error) {
    // Until the connectors are there, they refuse: that is no failure.
    console.info('[ext-task-card] carte abandonnée :', error);
    return null;
  }
}

export function pickExtTask(
  candidates: readonly Candidate[],
  today: string,
  { left = {} }: ExtTaskState,
): Candidate | undefined {
  const isOpen = ({ id, deferredCount }: Candidate) => {
    const day = left[id];
    const rested = day === undefined || !(daysBetweenDateKeys(day, today) < QUIET_DAYS);
    return deferredCount >= MIN_DEFERRED_DAYS && rested;
  };
  return candidates
    .filter(isOpen)
    .sort((a, b) => b.deferredCount - a.deferredCount || (a.dueISO < b.dueISO ? -1 : 1))[0];
}

/** Tomorrow at the same time of day. */
export function postponeTarget(dueISO: string, now: Date): string {
  const due = new Date(dueISO);
  const isKnown = !Number.isNaN(due.getTime());
  const [hour, minute] = isKnown ? [due.getHours(), due.getMinutes()] : [DEFAULT_HOUR, 0];
  const day = now.getDate() + 1;
  return new Date(now.getFullYear(), now.getMonth(), day, hour, minute).toISOString();
}

export async function applyExtTaskChoice(
  { task }: ExtTaskCard,
  choice: 'done' | 'postpone' | 'left',
): Promise<NonNullable<ExtTaskCard['resolved']>> {
  if (choice === 'left') {
    const state = readState();
    const left = { ...state.left, [task.id]: localDateIso(new Date()) };
    writeStoredJson('EXT_TASK_CARD_STATE', { ...state, left });
    return 'left';
  }
  const eventkit = getOrvane()?.connectors?.eventkit;
  try {
    const answer = recordOf(
      await (choice === 'done'
        ? eventkit?.completeReminder?.(task.id)
        : eventkit?.postponeReminder?.(task.id, task.postponeToISO)),
    );
    if (answer.ok === true) return choice === 'done' ? 'done' : 'postponed';
    console.warn('[daily-resurface] écriture Rappels refusée :', answer.error);
  } catch (error) {
    console.warn('[ext-task-card] écriture échouée :', error);
  }
  return 'failed';
}
