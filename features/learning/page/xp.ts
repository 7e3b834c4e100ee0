// The points that the user has earned, and their level.

import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { type Award, soundXpState, withAward } from '../common/progress.ts';
import { xpForLevel } from '../common/rules.ts';
import { createListeners } from './listeners.ts';

export type XpStore = ReturnType<typeof createXpStore>;

export function createXpStore() {
  const listeners = createListeners<ReturnType<typeof soundXpState>>('xp');
  let state = soundXpState(null);
  return {
    load(): void {
      state = soundXpState(readStoredJson<unknown>('XP', null));
    },
    save: () => void writeStoredJson('XP', state),
    award(reason: string, { amount, note }: Omit<Award, 'reason'> = {}) {
      const before = state;
      state = withAward(before, { reason, amount, note }, Date.now());
      if (state !== before) {
        writeStoredJson('XP', state);
        listeners.tell(state);
      }
      const { total, level, levelXp, nextLevelXp } = state;
      const leveledUp = level > before.level;
      return { added: total - before.total, total, level, leveledUp, levelXp, nextLevelXp };
    },
    get: () => state,
    xpForLevel,
    onChange: listeners.add,
  };
}
