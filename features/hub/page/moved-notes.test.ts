/*
 * Checks, against a fixed clock, how notes are counted by day and ordered by time.
 */
import { expect, test } from 'vitest';
import { latestNotes, movedByDay } from './moved-notes.ts';

const now = new Date(2026, 2, 10, 9);
/**
 * Local time, in seconds as `mtime` is.
 */
const at = (day: number, hour: number) => new Date(2026, 2, day, hour).getTime() / 1000;

test('a note counts on the day on which it last moved', () => {
  const notes = [
    { id: 'today', mtime: at(10, 8) },
    { id: 'late yesterday', mtime: at(9, 23) },
    { id: 'too old', mtime: at(1, 12) },
  ];
  // The three days begin at midnight on the 8th, so the 1st falls out.
  expect(movedByDay(notes, 3, now)).toEqual([0, 1, 1]);
  expect(latestNotes(notes, 2).map(({ id }) => id)).toEqual(['today', 'late yesterday']);
});
