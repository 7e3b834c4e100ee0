// Days as the user sees them.

/** "2026-03-05", where the user is and not in Greenwich. */
export function localDateIso(date: Date): string {
  const [month, day] = [date.getMonth() + 1, date.getDate()].map((n) => String(n).padStart(2, '0'));
  return `${date.getFullYear()}-${month}-${day}`;
}
