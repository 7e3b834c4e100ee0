// Days as people see them, and days in Greenwich. A day that people look at, name or wait for is local.
// Where days only have to follow each other evenly or agree between machines (figures, prices, dates in
// notes and files that were always written so), they are those of Greenwich.

/** "2026-03-05", where the user is and not in Greenwich. */
export function localDateIso(date: Date): string {
  const [month, day] = [date.getMonth() + 1, date.getDate()].map((n) => String(n).padStart(2, '0'));
  return `${date.getFullYear()}-${month}-${day}`;
}

/** "2026-03-05", in Greenwich; today without a time. */
export function utcDateIso(date: Date | number = Date.now()): string {
  return new Date(date).toISOString().slice(0, 10);
}
