// On how many days in a row the user has learnt something.

import { localDateIso } from '#base/common/local-date.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import {
  type StreakState,
  soundStreaks,
  withActiveDay,
  withBrokenStreak,
} from '../common/progress.ts';
import { createListeners } from './listeners.ts';

export type StreakStore = ReturnType<typeof createStreakStore>;

export function createStreakStore() {
  const listeners = createListeners<StreakState>('streak');
  let state = soundStreaks(null);

  function change(next: StreakState): void {
    if (next === state) return;
    state = next;
    writeStoredJson('STREAKS', state);
    listeners.tell(state);
  }

  return {
    load(): void {
      state = soundStreaks(readStoredJson<unknown>('STREAKS', null));
    },
    save: () => void writeStoredJson('STREAKS', state),
    /** Today counts. */
    record() {
      const before = state;
      change(withActiveDay(before, localDateIso(new Date())));
      const { current, longest } = state;
      const isNewDay = state !== before;
      const broken = isNewDay && before.lastDate !== null && current === 1;
      return { current, longest, isNewDay, grew: current > before.current, broken };
    },
    get: () => state,
    reconcile(): StreakState {
      change(withBrokenStreak(state, localDateIso(new Date())));
      return state;
    },
    onChange: listeners.add,
  };
}
