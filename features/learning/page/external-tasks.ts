// Overdue reminders of the system: each new day on which one is still open counts as a lapse.

import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { SR_GRADES } from '../common/schedule.ts';
import { createSrScheduler, readReviews } from './schedule.ts';

export interface TrackedTask {
  id: string;
  title: string;
  /** Days on which it was put off. */
  deferredCount: number;
}

export function extTaskSrKey(source: string, id: string): string {
  return `ext-task:${source}:${id}`;
}

/** The most deferred first. `today` is the user's own day. */
export function trackExternalTasksInSr(
  tasks: readonly { id: string; name: string }[],
  source: string,
  today: string,
): TrackedTask[] {
  if (tasks.length === 0) return [];
  const counted = { ...readStoredJson<Record<string, string>>('EXT_TASKS_SR_TRACKING', {}) };
  const reviews = createSrScheduler({ state: {} });
  reviews.load();
  for (const { id } of tasks) {
    const key = extTaskSrKey(source, id);
    if (counted[key] === today) continue;
    void reviews.update(key, SR_GRADES.forgot);
    counted[key] = today;
  }
  writeStoredJson('EXT_TASKS_SR_TRACKING', counted);
  const records = readReviews();
  return tasks
    .map(({ id, name }) => ({
      id,
      title: name,
      deferredCount: records[extTaskSrKey(source, id)]?.lapses ?? 0,
    }))
    .filter(({ deferredCount }) => deferredCount > 0)
    .sort((a, b) => b.deferredCount - a.deferredCount);
}
