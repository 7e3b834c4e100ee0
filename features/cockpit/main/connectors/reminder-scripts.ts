// What the scripting host of macOS runs. Each property is fetched for a whole list at once: one by one takes
// longer than anybody waits. Values come in as arguments, never within the text.

const MAX_REMINDERS = 15;
const MAX_EVENTS = 10;

export const OVERDUE_REMINDERS_SCRIPT = `(() => {
  const now = Date.now();
  const found = [];
  for (const list of Application('Reminders').lists()) {
    const { reminders } = list;
    const due = reminders.dueDate();
    const done = reminders.completed();
    const late = due.flatMap((date, at) => (date && !done[at] && date.getTime() < now ? [at] : []));
    if (late.length === 0) continue;
    const [ids, names, name] = [reminders.id(), reminders.name(), list.name()];
    for (const at of late) {
      found.push({ id: ids[at], name: names[at], due: due[at].toISOString(), list: name });
      if (found.length === ${MAX_REMINDERS}) return JSON.stringify(found);
    }
  }
  return JSON.stringify(found);
})()`;

/** From one midnight to the next, which is not always 24 hours. */
export const TODAY_EVENTS_SCRIPT = `(() => {
  const now = new Date();
  const [from, to] = [0, 1].map((days) => new Date(now.getFullYear(), now.getMonth(), now.getDate() + days));
  const found = [];
  for (const calendar of Application('Calendar').calendars()) {
    try {
      const { events } = calendar;
      const starts = events.startDate();
      const today = starts.flatMap((date, at) => (date && date >= from && date < to ? [at] : []));
      if (today.length === 0) continue;
      const titles = events.summary();
      let allDay = [];
      try {
        allDay = events.alldayEvent();
      } catch {}
      for (const at of today) {
        found.push({ title: titles[at], start: starts[at].toISOString(), allDay: allDay[at] === true });
        if (found.length === ${MAX_EVENTS}) return JSON.stringify(found);
      }
    } catch {} // one that cannot be read
  }
  return JSON.stringify(found);
})()`;

/** The host knows no way from an id to its reminder. */
const FIND_REMINDER = `function find(id) {
  for (const list of Application('Reminders').lists()) {
    const at = list.reminders.id().indexOf(id);
    if (at !== -1) return list.reminders[at];
  }
}`;

export const COMPLETE_REMINDER_SCRIPT = `${FIND_REMINDER}
function run([id]) {
  const reminder = find(id);
  if (!reminder) return JSON.stringify({ ok: false, error: 'not_found' });
  const name = reminder.name();
  const alreadyDone = reminder.completed();
  if (!alreadyDone) reminder.completed = true;
  return JSON.stringify({ ok: true, alreadyDone, name });
}`;

export const POSTPONE_REMINDER_SCRIPT = `${FIND_REMINDER}
function run([id, dueISO]) {
  const due = new Date(dueISO);
  if (Number.isNaN(due.getTime())) return JSON.stringify({ ok: false, error: 'bad_date' });
  const reminder = find(id);
  if (!reminder) return JSON.stringify({ ok: false, error: 'not_found' });
  if (reminder.completed()) return JSON.stringify({ ok: false, error: 'already_completed' });
  reminder.dueDate = due;
  return JSON.stringify({ ok: true, name: reminder.name(), due: reminder.dueDate().toISOString() });
}`;
