// The user's reminders and events on macOS. Two changes are possible, each after a click on what it will do:
// tick a reminder off, or put it off.

import { refusal } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { loadSettings } from '#base/main/settings/settings.ts';
import type { CalendarEvent, Reminder, ReminderChange } from '#contract/channels/cockpit.ts';
import {
  COMPLETE_REMINDER_SCRIPT,
  OVERDUE_REMINDERS_SCRIPT,
  POSTPONE_REMINDER_SCRIPT,
  TODAY_EVENTS_SCRIPT,
} from './reminder-scripts.ts';
import { runScript } from './scripting-host.ts';

export function registerEventkitHandlers(): void {
  handleTyped('connectors:eventkitOverdueReminders', async () => {
    const result = await runScript(OVERDUE_REMINDERS_SCRIPT);
    return result.ok ? { ok: true, reminders: result.value as Reminder[] } : result;
  });
  handleTyped('connectors:eventkitTodayEvents', async () => {
    const result = await runScript(TODAY_EVENTS_SCRIPT);
    return result.ok ? { ok: true, events: result.value as CalendarEvent[] } : result;
  });
  handleTyped('connectors:eventkitCompleteReminder', async (_event, id) =>
    isId(id) ? change(COMPLETE_REMINDER_SCRIPT, id) : refusal('bad_id'),
  );
  handleTyped('connectors:eventkitPostponeReminder', async (_event, id, due) => {
    if (!isId(id)) return refusal('bad_id');
    if (typeof due !== 'string' || Number.isNaN(Date.parse(due))) return refusal('bad_date');
    return change(POSTPONE_REMINDER_SCRIPT, id, due);
  });
}

/** Only while the user allows it, which is asked anew each time. */
async function change(script: string, ...args: string[]): Promise<ReminderChange> {
  const { connectors } = await loadSettings();
  if (connectors.eventkitWriteEnabled !== true) return refusal('write_disabled');
  const result = await runScript(script, args);
  return result.ok ? (result.value as ReminderChange) : result;
}

function isId(value: unknown): value is string {
  return typeof value === 'string' && value.trim() !== '';
}
